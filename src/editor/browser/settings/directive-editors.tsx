import { showSelectProjectExtensionDialog } from '../../../extensions/browser/select-project-extension-dialog.tsx';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ExtensionDirective, ImportDirective } from '../../../project/common/project/settings/directives.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { InputField } from '../../../ui/browser/property/fields.tsx';
import { getTabs } from '../../../ui/browser/tabs/window-tabs.ts';
import { EDIT_PREFIX } from '../project-tab/project-editor-tab.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { fieldOf } from '../grid/editors/field-props.ts';

/* What the settings name of other files: projects that are imported, and extensions. */

registerNamedPropertyEditor('import-directive-actions', ({ objects }) => {
    const { projectFilePath } = objects[0] as ImportDirective;
    const open = () => getTabs().openTabById(EDIT_PREFIX + getProjectStore(objects[0]!).getAbsoluteFilePath(projectFilePath!), true);
    return <Button onClick={() => void open()}>Open</Button>;
});

registerNamedPropertyEditor('extension-chooser', props => {
    const { objects, readOnly, label, onChange } = props;
    const choose = async () => {
        const named = getProject(objects[0]!).settings.general.extensions.flatMap(({ extensionName }) => extensionName ?? []);
        onChange(await showSelectProjectExtensionDialog(named));
    };
    const { isInstalled } = objects[0] as ExtensionDirective;
    return (
        <span className="input-group">
            <InputField {...fieldOf(props)} label={label} invalid={props.invalid || !isInstalled} readOnly />
            <Button title="Select extension" disabled={readOnly} onClick={() => void choose()}>
                …
            </Button>
        </span>
    );
});
