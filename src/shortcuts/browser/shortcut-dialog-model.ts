/*
 * Holds the state and rules of the shortcut dialog apart from its view. The model edits an
 * observable clone, while the record in the inputs stays the reference for what has changed. Edits
 * go through the model's actions; after the first press of OK most of them also start a new
 * validation. A submit validates, strips the button fields if there is no button, and hands a
 * plain copy to the callback.
 */
import { action, computed, makeObservable, observable, observableRef, toJS } from 'mobx';
import { isReserverdKeybinding, isUnfinishedKeybinding } from '../../base/common/keybindings.ts';
import { makeValidator, type Validation } from '../../base/common/make-validator.ts';
import { objectClone } from '../../base/common/objects.ts';
import { type ImmediateValidator, validators } from '../../base/common/validators.ts';
import { mirror } from '../../platform/browser/messages/main-process.ts';
import { menuMirror } from '../../platform/common/windows/menu-mirror.ts';
import { BUTTON_FIELDS, CHANGEABLE_FIELDS, getOwnChanges } from '../common/extension-shortcuts.ts';
import { type ActionType, type IShortcut, isExtensionGroup } from '../common/shortcut.ts';
import { DEFAULT_TOOLBAR_BUTTON_COLOR } from '../common/toolbar-button-colors.ts';
import { findDefinition } from './extension-of-shortcut.ts';
import type { IGroupsStore, IShortcutsStore } from './stores.ts';

export interface ShortcutDialogInputs {
    shortcutsStore: IShortcutsStore;
    groupsStore?: IGroupsStore | undefined;
    shortcut: IShortcut;
    callback: (shortcut: IShortcut) => unknown;
    codeError?: string | undefined;
    codeErrorLineNumber?: number | undefined;
    codeErrorColumnNumber?: number | undefined;
    hideCodeEditor?: boolean | undefined;
}

/**
 * The keybinding check reads the reserved keys from this mirror each time it runs.
 */
const menu = mirror(menuMirror);

/** A shortcut while it is edited. */
export class ShortcutDialogModel {
    /** The edited copy. */
    readonly shortcut: IShortcut;
    /** An error that a run of the code has met, until the code is edited. */
    codeError: string | undefined;
    readonly isExtensionShortcut: boolean;
    readonly #inputs: ShortcutDialogInputs;
    readonly #validation: Validation;
    /**
     * Stays false until the first submit, so a new, still empty shortcut shows no errors while the
     * user fills it in.
     */
    #isChecked = false;

    constructor(inputs: ShortcutDialogInputs) {
        this.#inputs = inputs;
        // Edits must not reach the caller's record: isCodeChanged, the name check and the search
        // for the definition compare with it or start from it.
        this.shortcut = observable(objectClone(inputs.shortcut));
        this.codeError = inputs.codeError;
        this.isExtensionShortcut = isExtensionGroup(inputs.shortcut.groupName);
        this.#validation = makeValidator(createChecks(inputs));
        makeObservable(this, {
            codeError: observableRef,
            isChangedFromDefinition: computed,
            change: action,
            changeCode: action,
            changeActionType: action,
            showInToolbar: action,
            resetToDefinition: action
        });
    }

    get errors(): Readonly<Record<string, readonly string[]>> {
        return this.#validation.errors;
    }

    get isCodeChanged(): boolean {
        return this.shortcut.action.data !== this.#inputs.shortcut.action.data;
    }

    /**
     * Validation errors come first, then the error of the run, if there is one.
     */
    get codeErrors(): string[] {
        return [...(this.errors.action ?? []), ...(this.codeError ? [this.codeError] : [])];
    }

    /** Once OK was pressed, every change shows at once whether it helps. */
    change(changes: Partial<IShortcut>): void {
        Object.assign(this.shortcut, changes);
        if (this.#isChecked) void this.#validation.checkValidity(this.shortcut);
    }

    changeCode(data: string): void {
        // The error belongs to the code that was run, so the first edit drops it.
        this.codeError = undefined;
        this.change({ action: { ...this.shortcut.action, data } });
    }

    changeActionType(type: ActionType): void {
        this.shortcut.action.type = type;
    }

    /** A shortcut that had no button gets the usual one. */
    showInToolbar(showInToolbar: boolean): void {
        // A position of null or 0 becomes 1, while 3 stays 3. The color is replaced only if it is
        // null or undefined.
        const { toolbarButtonPosition, toolbarButtonColor } = this.shortcut;
        this.change({
            showInToolbar,
            toolbarButtonPosition: toolbarButtonPosition || 1,
            toolbarButtonColor: toolbarButtonColor ?? DEFAULT_TOOLBAR_BUTTON_COLOR
        });
    }

    get isChangedFromDefinition(): boolean {
        // The definition is looked up with the record from the inputs, so edits cannot change
        // which one is found.
        const definition = this.isExtensionShortcut ? findDefinition(this.#inputs.shortcut) : undefined;
        if (!definition) return false;
        const changes = getOwnChanges(this.shortcut, definition);
        // Without a button its fields do not count: a different color alone offers no reset while
        // the button is hidden.
        if (!this.shortcut.showInToolbar) for (const name of BUTTON_FIELDS) delete changes[name];
        return Object.keys(changes).length > 0;
    }

    resetToDefinition(): void {
        const definition = findDefinition(this.#inputs.shortcut);
        // Only the changeable fields are taken from the definition; the others, such as the id,
        // keep what the edited copy has unless they are listed there.
        if (definition) this.change(Object.fromEntries(CHANGEABLE_FIELDS.map(name => [name, definition[name]])));
    }

    /** Hands the edited record over if nothing is wrong with it. */
    async submit(): Promise<boolean> {
        // Set before the wait, so that edits made during the validation are checked too.
        this.#isChecked = true;
        if (!(await this.#validation.checkValidity(this.shortcut))) return false;
        // The fields are deleted from a plain copy. The model keeps them, so the button rows still
        // have their values if the callback fails.
        const edited = toJS(this.shortcut);
        if (!edited.showInToolbar) for (const name of BUTTON_FIELDS) delete edited[name];
        await this.#inputs.callback(edited);
        return true;
    }
}

function createChecks({ shortcutsStore, groupsStore, shortcut, hideCodeEditor }: ShortcutDialogInputs): Record<string, ImmediateValidator[]> {
    // A name that was not changed passes even if another shortcut has it, so a record with a
    // duplicate name can still be edited. With "Reset" stored twice, one of them can get a new
    // key, but a third shortcut cannot be renamed to "Reset".
    const isNameFree: ImmediateValidator = ({ name }) => {
        const others = [...shortcutsStore.shortcuts.values()].filter(({ id }) => id !== shortcut.id);
        return name !== shortcut.name && others.some(other => other.name === name) ? 'Shortcut with the same name already exists.' : null;
    };
    // A check applies only where its row is shown, since an error without a row would block OK
    // unseen. The group is required only if there is a groupsStore that does not set
    // isGroupEnabled.
    return {
        name: [validators.required, isNameFree],
        groupName: groupsStore && !groupsStore.isGroupEnabled ? [validators.required] : [],
        action: hideCodeEditor ? [] : [({ action }) => validators.required(action, 'data')],
        keybinding: [ifStartedHere(checkKeybinding)],
        toolbarButtonPosition: [ifStartedHere((values, name) => (values.showInToolbar ? checkPosition(values, name) : null))]
    };
}

/** MicroPython runs on the instrument: such a shortcut has neither a key nor a button, and shows no fields for them. */
const ifStartedHere =
    (check: ImmediateValidator): ImmediateValidator =>
    (values, name) => (values.action.type === 'micropython' ? null : check(values, name));

const checkKeybinding: ImmediateValidator = ({ keybinding }) => {
    // A shortcut needs no key, so an empty keybinding is valid.
    if (!keybinding) return null;
    if (isUnfinishedKeybinding(keybinding)) return 'Keybinding is not completed.';
    return isReserverdKeybinding(keybinding, menu.reservedKeybindings) ? 'This keybinding is reserved for application.' : null;
};

/** A missing position is too low as well. */
const checkPosition: ImmediateValidator = (values, name) => validators.rangeInclusive(1)({ [name]: values[name] || 0 }, name);
