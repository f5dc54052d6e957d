/*
 * Registers two named property editors for extension directives as soon as the module is loaded.
 * One shows the extension's name and lets the user choose another in a dialog; the other offers to
 * install an extension that is named but not installed. Both look at the first of the edited
 * objects.
 */
import { observer } from 'mobx-react-lite';
import { showSelectProjectExtensionDialog } from '../../../extensions/browser/select-project-extension-dialog.tsx';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ExtensionDirective } from '../../../project/common/project/settings/directives.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { InputField } from '../../../ui/browser/property/fields.tsx';
import { findInstallable, installMissingExtensions } from '../frame/install-extensions.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { fieldOf } from '../grid/editors/field-props.ts';
import { findEditorSession } from '../session/editor-session.ts';

registerNamedPropertyEditor('extension-chooser', props => {
    const { objects, readOnly, label, onChange } = props;
    const choose = async () => {
        // A directive without a name gives an empty list, which flatMap drops, so the dialog gets
        // only names that are set.
        const named = getProject(objects[0]!).settings.general.extensions.flatMap(({ extensionName }) => extensionName ?? []);
        onChange(await showSelectProjectExtensionDialog(named));
    };
    const { isInstalled } = objects[0] as ExtensionDirective;
    // The field itself can't be typed into at any time; a name changes only through the dialog. An
    // extension that isn't installed marks the field as invalid even if the value is otherwise
    // fine.
    return (
        <span className="input-group">
            <InputField {...fieldOf(props)} label={label} invalid={props.invalid || !isInstalled} readOnly />
            <Button title="Select extension" disabled={readOnly} onClick={() => void choose()}>
                …
            </Button>
        </span>
    );
});

const InstallExtension = observer(function InstallExtension({ objects }: PropertyEditorProps) {
    const directive = objects[0] as ExtensionDirective;
    // One button can't speak for several directives, so it shows for a single one only.
    if (objects.length > 1 || directive.isInstalled) return null;
    const name = directive.extensionName!;
    // A name that can't be found leaves the button visible but disabled, with the reason as its
    // title.
    const isKnown = findInstallable(name) !== undefined;
    const install = () => void installMissingExtensions(findEditorSession(getProjectStore(directive))!, [name]);
    return (
        <Button color="primary" size="small" disabled={!isKnown} title={isKnown ? undefined : 'Unknown extension'} onClick={install}>
            Install
        </Button>
    );
});
registerNamedPropertyEditor('extension-install', InstallExtension);
