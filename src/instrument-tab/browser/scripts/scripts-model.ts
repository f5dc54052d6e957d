import { action, computed, makeObservable, observable, observableRef, when } from 'mobx';
import { validators } from '../../../base/common/validators.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { getActionTypeLabel } from '../../../shortcuts/common/shortcut.ts';
import { DEFAULT_TOOLBAR_BUTTON_COLOR } from '../../../shortcuts/common/toolbar-button-colors.ts';
import type { CodeEditorHandle } from '../../../ui/browser/code-editor/code-editor.tsx';
import { askToReplace } from '../../../ui/browser/dialog/ask-to-replace.ts';
import { confirmPromise } from '../../../ui/browser/dialog/message-box.tsx';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { error, success } from '../../../ui/browser/toast/toast.tsx';
import type { ScriptEditor } from '../commands/insert-into-script.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import type { UndoModel } from '../undo/undo-manager.ts';
import { executeShortcut } from './execute-shortcut.ts';

/** Why a script failed, and where. */
export interface ScriptFailure {
    scriptId: string;
    message: string;
    lineNumber: number | undefined;
    columnNumber: number | undefined;
}

/** The code of an instrument's shortcuts, and the change of one that isn't saved yet. */
export class ScriptsModel implements UndoModel, ScriptEditor {
    private lastFailure: ScriptFailure | undefined = undefined;
    terminalVisible = false;
    codeEditor: CodeEditorHandle | null = null;
    readonly #appStore: InstrumentAppStore;
    /** What was typed; nothing while it is what is stored. */
    private newCode: string | undefined = undefined;
    /** What was stored when the change began. */
    codeBefore = '';
    /** Who saves and runs at once means what he has saved. */
    #saving: Promise<void> | undefined;

    constructor(appStore: InstrumentAppStore) {
        this.#appStore = appStore;
        makeObservable<this, 'newCode' | 'lastFailure'>(this, {
            lastFailure: observableRef,
            terminalVisible: observable,
            newCode: observable,
            selectedScript: computed,
            setCode: action,
            showFailure: action,
            dismissError: action,
            toggleTerminal: action
        });
    }

    get selectedScript(): IShortcut | undefined {
        const { shortcutsStore, navigationStore } = this.#appStore;
        return shortcutsStore.shortcuts.get(navigationStore.selectedScriptId ?? '');
    }

    /** Of the selected script. */
    get failure(): ScriptFailure | undefined {
        return this.lastFailure?.scriptId === this.selectedScript?.id ? this.lastFailure : undefined;
    }

    get scriptType() {
        return this.selectedScript?.action.type;
    }

    get code(): string {
        return this.newCode ?? this.selectedScript?.action.data ?? '';
    }

    /** No script can be emptied here: that would be a slip. */
    get modified(): boolean {
        return Boolean(this.newCode) && this.newCode !== this.selectedScript?.action.data;
    }

    get canUndo(): boolean {
        // The editor doesn't tell when this changes; every change of its text does.
        return this.newCode !== undefined && (this.codeEditor?.canUndo ?? false);
    }

    get canRedo(): boolean {
        return this.newCode !== undefined && (this.codeEditor?.canRedo ?? false);
    }

    get canUpload(): boolean {
        const { instrument } = this.#appStore;
        return this.scriptType === 'micropython' && instrument.isConnected && instrument.getFileDownloadProperty() !== undefined;
    }

    /** Instruments run no MicroPython from here. */
    get canRun(): boolean {
        return this.scriptType !== undefined && this.scriptType !== 'micropython' && this.#appStore.instrument.isConnected;
    }

    /** The tab's undo then works on the editor, and asks before the change is lost. */
    setCode(text: string | undefined): void {
        const { undoManager } = this.#appStore;
        if (this.newCode === undefined) this.codeBefore = this.selectedScript?.action.data ?? '';
        this.newCode = text;
        if (this.modified) undoManager.model = this;
        else if (undoManager.model === this) undoManager.model = undefined;
    }

    /** Goes on with a change that a window has left. */
    restore(code: string, codeBefore: string): void {
        this.setCode(code);
        this.codeBefore = codeBefore;
    }

    undo(): void {
        this.codeEditor?.undo();
    }

    redo(): void {
        this.codeEditor?.redo();
    }

    insertText(text: string): void {
        this.codeEditor?.insertText(text);
    }

    commit(): Promise<void> {
        return (this.#saving = this.#save());
    }

    async #save(): Promise<void> {
        const { selectedScript, newCode } = this;
        if (!selectedScript || newCode === undefined) return;
        await askToReplace('script', { before: this.codeBefore, now: selectedScript.action.data, text: newCode });
        await this.#changeCode(selectedScript, newCode);
        await this.#whenChanged(selectedScript, newCode);
        if (this.newCode === newCode) this.setCode(undefined);
        else this.codeBefore = newCode;
    }

    rollback(): void {
        this.setCode(undefined);
    }

    /** A text that was edited since stays as it is, with the cursor where it was: its lines may be others. */
    showFailure(failure: ScriptFailure): void {
        const isEdited = this.modified && failure.scriptId === this.selectedScript?.id;
        this.lastFailure = isEdited ? { ...failure, lineNumber: undefined, columnNumber: undefined } : failure;
    }

    dismissError(): void {
        this.lastFailure = undefined;
    }

    toggleTerminal = (): void => {
        this.terminalVisible = !this.terminalVisible;
    };

    async addScript(): Promise<void> {
        const { shortcutsStore } = this.#appStore;
        const types = shortcutsStore.isScpiInstrument ? ['scpi-commands', 'javascript', 'micropython'] : ['commands', 'javascript'];
        const answer = await showGenericDialog({
            dialogDefinition: {
                title: 'Add Script',
                fields: [
                    { name: 'name', type: 'string', validators: [validators.required, validators.unique({}, shortcutsStore.shortcuts.values())] },
                    { name: 'type', type: 'enum', enumItems: types.map(id => ({ id, label: getActionTypeLabel(id) })), validators: [validators.required] }
                ]
            },
            values: { name: '', type: types[0] }
        }).catch(() => undefined);
        if (!answer) return;
        const { name, type } = answer.values;
        await this.#create(name, type, '');
    }

    async deleteScript(): Promise<void> {
        const { selectedScript } = this;
        if (!selectedScript || !(await confirmPromise('Are you sure?'))) return;
        this.rollback();
        await this.#appStore.shortcutsStore.deleteShortcut(selectedScript);
    }

    /** Of a script with changes, what is stored runs. */
    async run(): Promise<void> {
        await this.#saving?.catch(() => {});
        const { selectedScript } = this;
        if (selectedScript) await executeShortcut(this.#appStore, selectedScript);
    }

    /** Of a script with changes, these are sent too. */
    async upload(): Promise<void> {
        const { selectedScript, code } = this;
        const { instrument } = this.#appStore;
        const instructions = instrument.defaultFileUploadInstructions;
        if (!selectedScript || !instructions) return;
        const file = { sourceData: code, sourceFileType: 'text/x-python', destinationFileName: `${selectedScript.name}.py`, destinationFolderPath: '/Scripts' };
        instrument.connection.upload(
            { ...instructions, ...file },
            () => success('Script uploaded.'),
            reason => error(`Failed to upload script: ${reason}`)
        );
    }

    /** Takes code from elsewhere: as an edit of the script that is open, otherwise at once. */
    async importCode(name: string, type: 'micropython' | 'javascript', code: string): Promise<void> {
        const { shortcutsStore, navigationStore } = this.#appStore;
        const known = [...shortcutsStore.shortcuts.values()].find(shortcut => shortcut.name === name);
        if (!known) return this.#create(name, type, code);
        if (known.id === this.selectedScript?.id) {
            this.setCode(code);
            return;
        }
        await this.#changeCode(known, code);
        await navigationStore.changeSelectedScriptId(known.id);
    }

    /** What is stored is seen here a moment later: until then the editor would show the old text, and begin anew with nothing to undo. */
    #whenChanged({ id, action }: IShortcut, data: string): Promise<void> {
        return when(() => {
            const stored = this.#appStore.shortcutsStore.shortcuts.get(id)?.action.data;
            return stored === data || stored !== action.data;
        });
    }

    #changeCode({ id, action }: IShortcut, data: string): Promise<void> {
        return this.#appStore.shortcutsStore.updateShortcut({ id, action: { ...action, data } });
    }

    async #create(name: string, type: IShortcut['action']['type'], data: string): Promise<void> {
        const { shortcutsStore, navigationStore } = this.#appStore;
        const id = await shortcutsStore.addShortcut({
            id: '',
            name,
            action: { type, data },
            keybinding: '',
            groupName: '',
            showInToolbar: false,
            toolbarButtonPosition: 0,
            toolbarButtonColor: DEFAULT_TOOLBAR_BUTTON_COLOR,
            requiresConfirmation: false
        });
        await navigationStore.changeSelectedScriptId(id);
    }
}
