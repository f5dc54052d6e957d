import { info } from '../../../../project/common/dialogs/project-dialogs.ts';
import { getProjectStore } from '../../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { Button } from '../../../../ui/browser/action/button.tsx';
import { InputField } from '../../../../ui/browser/property/fields.tsx';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { choosePaths } from './choose-file.ts';
import { fieldOf } from './field-props.ts';

/** A path from the project's folder, typed or chosen. */
const pathEditor = (kind: 'file' | 'folder') => (props: PropertyEditorProps) => {
    const { objects, propertyInfo, onChange, readOnly } = props;
    const browse = async () => {
        const store = getProjectStore(objects[0]!);
        if (!store.filePath) return info('Project not saved.', `To be able to select ${kind} you need to save the project first.`);
        const [path] = await choosePaths(store, kind, { filters: kind === 'file' ? propertyInfo.fileFilters : undefined });
        if (path === undefined) return;
        onChange(kind === 'file' ? store.getFilePathRelativeToProjectPath(path) : store.getFolderPathRelativeToProjectPath(path));
    };
    return (
        <span className="input-group">
            <InputField {...fieldOf(props)} onChange={onChange} />
            <Button title={`Select ${kind}`} disabled={readOnly} onClick={() => void browse()}>
                …
            </Button>
        </span>
    );
};
registerPropertyEditor(PropertyType.RelativeFile, pathEditor('file'));
registerPropertyEditor(PropertyType.RelativeFolder, pathEditor('folder'));
