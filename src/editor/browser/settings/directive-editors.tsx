import { showSelectProjectExtensionDialog } from '../../../extensions/browser/select-project-extension-dialog.tsx';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ExtensionDirective } from '../../../project/common/project/settings/directives.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { InputField } from '../../../ui/browser/property/fields.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { fieldOf } from '../grid/editors/field-props.ts';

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
