/*
 * Edits a file or folder path that is stored relative to the project. Typed text is held back
 * first and reaches `onChange` only when it is committed, whereas a path chosen in the dialog goes
 * there directly. One component serves both kinds.
 */
import { info } from '../../../../project/common/dialogs/project-dialogs.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { Button } from '../../../../ui/browser/action/button.tsx';
import { InputField } from '../../../../ui/browser/property/fields.tsx';
import { keyOfSelection } from '../common-value.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { choosePaths } from './choose-file.ts';
import { fieldOf, textOf } from './field-props.ts';
import { useHeldText } from './held-text.ts';

/** A path from the project's folder, typed or chosen. Half a path would lead to no file, or to another one. */
const PathEditor = (props: PropertyEditorProps & { kind: 'file' | 'folder' }) => {
    const { kind, objects, propertyInfo, onChange, readOnly } = props;
    // A commit may come when the field is left, and by then the objects may have been deleted. The
    // text is then dropped.
    const { text, change, commit, onKeyDown } = useHeldText(textOf(props.value), text => {
        if (objects.every(isObjectExists)) onChange(text);
    });
    const browse = async () => {
        const store = getProjectStore(objects[0]!);
        // A relative path needs the place of the project file to start from, which an unsaved
        // project doesn't have.
        if (!store.filePath) return info('Project not saved.', `To be able to select ${kind} you need to save the project first.`);
        const [path] = await choosePaths(store, kind, { filters: kind === 'file' ? propertyInfo.fileFilters : undefined });
        // When nothing was chosen, the value stays as it was.
        if (path === undefined) return;
        onChange(kind === 'file' ? store.getFilePathRelativeToProjectPath(path) : store.getFolderPathRelativeToProjectPath(path));
    };
    return (
        <span className="input-group" onKeyDown={onKeyDown} onBlur={commit}>
            <InputField {...fieldOf(props)} value={text} onChange={change} />
            <Button title={`Select ${kind}`} disabled={readOnly} onClick={() => void browse()}>
                …
            </Button>
        </span>
    );
};
/**
 * The key makes React build a new editor for another selection, so text half typed for one object
 * doesn't turn up in the next.
 */
const pathEditor = (kind: 'file' | 'folder') => (props: PropertyEditorProps) => <PathEditor key={keyOfSelection(props.objects)} {...props} kind={kind} />;
registerPropertyEditor(PropertyType.RelativeFile, pathEditor('file'));
registerPropertyEditor(PropertyType.RelativeFolder, pathEditor('folder'));
