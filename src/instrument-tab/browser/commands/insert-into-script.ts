import type { ActionType } from '../../../shortcuts/common/shortcut.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { PAGE_IDS } from '../navigation/navigation-store.ts';

/** The editor of the scripts page, as far as the commands catalog needs it. */
export interface ScriptEditor {
    /** Of the selected script; nothing when none is selected. */
    readonly scriptType: ActionType | undefined;
    /** Inserts at the cursor, as a step of the editor's undo. */
    insertText(text: string): void;
}

/** Whether a command can be copied into the script that the user is looking at. */
export const isScriptShown = ({ navigationStore, scriptsModel }: InstrumentAppStore): boolean =>
    navigationStore.mainNavigationSelectedItem?.id === PAGE_IDS.scripts && scriptsModel.scriptType !== undefined;

export const insertScpiCommandIntoCode = (appStore: InstrumentAppStore, command: string): void =>
    insert(appStore, command, text => `connection.command(${text});`);

/** The user replaces "<name>" by that of a variable. */
export const insertScpiQueryIntoCode = (appStore: InstrumentAppStore, query: string): void =>
    insert(appStore, query, text => `var <name> = await connection.query(${text});`);

function insert({ scriptsModel }: InstrumentAppStore, text: string, toJavaScript: (literal: string) => string): void {
    const type = scriptsModel.scriptType;
    if (type === 'javascript') scriptsModel.insertText(toJavaScript(JSON.stringify(text)));
    else if (type === 'scpi-commands' || type === 'commands') scriptsModel.insertText(text);
}
