/*
 * Shows the dialog in which a shortcut is added or edited. The entry function turns positional
 * arguments into named inputs, unless the store brings a dialog of its own. The dialog builds one
 * model from them, and its rows read that model and write back through its methods. Rows are
 * observers, so they follow the model without passing values around. What is shown depends on the
 * stores, the action type and whether the shortcut comes from an extension, whose group, type and
 * code cannot be edited here.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { getExtensionTitle } from '../../platform/common/extensions/extension-descriptor.ts';
import type { CodeEditorMode } from '../../ui/browser/code-editor/code-editor.tsx';
import { CodeEditorProperty } from '../../ui/browser/code-editor/code-editor-property.tsx';
import type { DialogButton } from '../../ui/browser/dialog/dialog-frame.tsx';
import { Dialog } from '../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { useCloseQuestion } from '../../ui/browser/dialog/use-close-question.ts';
import { BooleanProperty, SelectProperty } from '../../ui/browser/property/choice-properties.tsx';
import { NumberInputProperty, TextInputProperty } from '../../ui/browser/property/input-property.tsx';
import { KeybindingProperty } from '../../ui/browser/property/keybinding-property.tsx';
import { PropertyList } from '../../ui/browser/property/property-list.tsx';
import { StaticProperty } from '../../ui/browser/property/static-property.tsx';
import { type ActionType, FROM_EXTENSION_GROUP_NAME, getActionTypeLabel, type IShortcut } from '../common/shortcut.ts';
import { DEFAULT_TOOLBAR_BUTTON_COLOR, TOOLBAR_BUTTON_COLORS } from '../common/toolbar-button-colors.ts';
import { findExtension } from './extension-of-shortcut.ts';
import { type ShortcutDialogInputs, ShortcutDialogModel } from './shortcut-dialog-model.ts';
import type { IGroupsStore, ShowShortcutDialog } from './stores.ts';
import { useUnsavedCode } from './unsaved-shortcut.ts';

/** Lets the user add or edit a shortcut; the callback gets the edited record. */
export const showShortcutDialog: ShowShortcutDialog = (...inputs) => {
    // The order of this list must match the order in which callers pass the arguments, because
    // they are told apart by position alone.
    const [shortcutsStore, groupsStore, shortcut, callback, codeError, codeErrorLineNumber, codeErrorColumnNumber, hideCodeEditor] = inputs;
    // A store with its own dialog takes over completely and gets the arguments unchanged.
    if (shortcutsStore.showShortcutDialog) return shortcutsStore.showShortcutDialog(...inputs);
    const named = { shortcutsStore, groupsStore, shortcut, callback, codeError, codeErrorLineNumber, codeErrorColumnNumber, hideCodeEditor };
    showDialog(<ShortcutDialog {...named} />);
};

export const ShortcutDialog = observer(function ShortcutDialog(inputs: ShortcutDialogInputs) {
    const { shortcutsStore, groupsStore } = inputs;
    // The initializer runs once, so the model and the user's edits outlive each new render. Inputs
    // that change later do not reach the model.
    const [model] = useState(() => new ShortcutDialogModel(inputs));
    const { shortcut, errors } = model;
    const giveUp = useUnsavedCode(model);
    // Only changed code leads to the question; a new name or key alone does not. The condition is
    // a function, so it can be evaluated when the dialog is about to close and not just at render.
    const mayDismiss = useCloseQuestion(() => model.isCodeChanged, 'Discard the changes of the code?', giveUp);
    const reset: DialogButton = {
        id: 'reset',
        type: 'secondary',
        position: 'left',
        text: 'Reset to default values',
        // Resetting changes only the edited copy. Nothing reaches the callback until OK is
        // pressed.
        onClick: () => model.resetToDefinition()
    };
    // The reset button is there only while an extension shortcut differs from its definition, so
    // it goes away after a reset. OK passes on the result of submit, which is false if a check
    // failed.
    return (
        <Dialog size="large" mayDismiss={mayDismiss} onOk={() => model.submit()} additionalButtons={model.isChangedFromDefinition ? [reset] : []}>
            <PropertyList>
                <TextInputProperty name="Name" value={shortcut.name} errors={errors.name} onChange={name => model.change({ name })} />
                {shortcutsStore.renderUsedInProperty?.(shortcut)}
                {groupsStore && <GroupRow model={model} groupsStore={groupsStore} />}
                {shortcut.action.type !== 'micropython' && (
                    <KeybindingProperty
                        name="Keybinding"
                        value={shortcut.keybinding}
                        errors={errors.keybinding}
                        onChange={keybinding => model.change({ keybinding })}
                    />
                )}
                <ActionTypeRow model={model} isScpiInstrument={shortcutsStore.isScpiInstrument} />
                {!inputs.hideCodeEditor && <CodeRow model={model} {...inputs} />}
                {shortcut.action.type !== 'micropython' && <ButtonRows model={model} />}
            </PropertyList>
        </Dialog>
    );
});

interface RowProps {
    model: ShortcutDialogModel;
}

const GroupRow = observer(function GroupRow({ model, groupsStore }: RowProps & { groupsStore: IGroupsStore }) {
    const { groupName } = model.shortcut;
    // The group ties the shortcut to its extension, so it is shown as text and cannot be chosen.
    if (model.isExtensionShortcut) return <StaticProperty name="Group" value={describeExtensionGroup(groupName, groupsStore)} />;
    // The value of an option is the group's name and not its id, because shortcuts refer to their
    // group by name. The empty option stands for no group, which validation turns down where a
    // group is required.
    return (
        <SelectProperty name="Group" value={groupName} errors={model.errors.groupName} onChange={name => model.change({ groupName: name })}>
            <option value="" />
            {[...groupsStore.groups.values()].map(({ id, name }) => (
                <option key={id} value={name}>
                    {name}
                </option>
            ))}
        </SelectProperty>
    );
});

/**
 * With isGroupEnabled set, one fixed text covers all extensions. Otherwise the title of the
 * extension is shown, and the raw group name if the extension is not found.
 */
function describeExtensionGroup(groupName: string, groupsStore: IGroupsStore): string {
    if (groupsStore.isGroupEnabled) return FROM_EXTENSION_GROUP_NAME;
    const extension = findExtension({ groupName });
    return extension ? `Extension: ${getExtensionTitle(extension)}` : groupName;
}

/**
 * The offered types depend on the kind of instrument, and the current type is added if it is not
 * among them. A 'micropython' shortcut with isScpiInstrument false gets 'commands', 'javascript'
 * and 'micropython'. Without the addition the select would have no option for its value.
 */
const ActionTypeRow = observer(function ActionTypeRow({ model, isScpiInstrument }: RowProps & { isScpiInstrument: boolean }) {
    const { action } = model.shortcut;
    if (model.isExtensionShortcut) return <StaticProperty name="Action type" value={getActionTypeLabel(action.type)} />;
    // MicroPython runs on the instrument itself, to which the page of its scripts sends it.
    const offered: ActionType[] = isScpiInstrument ? ['scpi-commands', 'javascript', 'micropython'] : ['commands', 'javascript'];
    // A shortcut made for another kind of instrument keeps its type until the user chooses one.
    if (!offered.includes(action.type)) offered.push(action.type);
    // Choosing a type leaves the code as it is. It does change the editor's mode, and
    // 'micropython' hides the rows for key and button.
    return (
        <SelectProperty name="Action type" value={action.type} onChange={type => model.changeActionType(type as ActionType)}>
            {offered.map(type => (
                <option key={type} value={type}>
                    {getActionTypeLabel(type)}
                </option>
            ))}
        </SelectProperty>
    );
});

/**
 * Both kinds of commands share the 'scpi' mode. The Record type makes the compiler ask for an
 * entry when an action type is added.
 */
const MODES: Record<ActionType, CodeEditorMode> = { 'scpi-commands': 'scpi', commands: 'scpi', javascript: 'javascript', micropython: 'python' };

/**
 * The message of an error comes from the model, which drops it at the first edit, while its line
 * and column come from the dialog's inputs.
 */
const CodeRow = observer(function CodeRow({ model, codeErrorLineNumber, codeErrorColumnNumber }: RowProps & ShortcutDialogInputs) {
    const { action } = model.shortcut;
    // The code of an extension shortcut can be read but not edited; the name of the property says
    // so too.
    const readOnly = model.isExtensionShortcut;
    return (
        <CodeEditorProperty
            name={readOnly ? 'Action code (read only)' : 'Action code'}
            value={action.data}
            mode={MODES[action.type]}
            readOnly={readOnly}
            errors={model.codeErrors}
            lineNumber={codeErrorLineNumber}
            columnNumber={codeErrorColumnNumber}
            onChange={code => model.changeCode(code)}
        />
    );
});

/**
 * The rows for position and color appear only while the button is shown, which is also when the
 * position is validated.
 */
const ButtonRows = observer(function ButtonRows({ model }: RowProps) {
    const { requiresConfirmation, showInToolbar, toolbarButtonPosition, toolbarButtonColor } = model.shortcut;
    // The default color is only displayed here. It gets into the record through showInToolbar or a
    // choice by the user.
    const color = toolbarButtonColor ?? DEFAULT_TOOLBAR_BUTTON_COLOR;
    return (
        <>
            <BooleanProperty
                name="Requires confirmation"
                value={requiresConfirmation}
                onChange={requiresConfirmation => model.change({ requiresConfirmation })}
            />
            <BooleanProperty name="Show in Shortcuts bar" value={showInToolbar} onChange={isShown => model.showInToolbar(isShown)} />
            {showInToolbar && (
                <>
                    <NumberInputProperty
                        name="Button position"
                        value={String(toolbarButtonPosition ?? '')}
                        min={1}
                        errors={model.errors.toolbarButtonPosition}
                        onChange={text => model.change({ toolbarButtonPosition: readPosition(text) })}
                    />
                    <SelectProperty
                        name="Button color"
                        value={color}
                        selectStyle={{ backgroundColor: color }}
                        onChange={toolbarButtonColor => model.change({ toolbarButtonColor })}
                    >
                        {TOOLBAR_BUTTON_COLORS.map(color => (
                            <option key={color} value={color} aria-label={color} style={{ backgroundColor: color }}>
                                {'\u00a0'}
                            </option>
                        ))}
                    </SelectProperty>
                </>
            )}
        </>
    );
});

/**
 * Empty text becomes null, so the field can be cleared while typing; Number('') would give 0
 * instead. Fractions are cut off: "2.7" gives 2. Text that is not a number gives NaN, which the
 * position check treats as 0, just like null.
 */
const readPosition = (text: string): IShortcut['toolbarButtonPosition'] => (text === '' ? null : Math.trunc(Number(text)));
