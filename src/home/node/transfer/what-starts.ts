import type Database from 'better-sqlite3';
import type { activityLogStore } from '../../../history/common/activity-log-store.ts';
import type { historySessionsStore } from '../../../history/common/history-sessions-store.ts';
import type { listsStore } from '../../../instrument-lists/common/lists-store.ts';
import type { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import type { itemsStore, notebookItemSourcesStore, notebooksStore } from '../../../notebooks/common/notebook-stores.ts';
import type { groupsStore } from '../../../shortcuts/common/groups-store.ts';
import type { shortcutsStore } from '../../../shortcuts/common/shortcuts-store.ts';

/*
 * All that a database can hold, and what it may start. Files come from anybody: nothing in them makes the application run, connect, load or
 * listen before the user has agreed. A new column doesn't compile until it stands here.
 */

type Start =
    /** A value that others read. */
    | 'nothing'
    /** Is drawn by views. They load nothing from elsewhere, and pass over what a window stood still with (`GuardShown`). */
    | 'shown'
    /** Runs when the user presses a key or a button, and asks before the first time, as long as the shortcut has a `source`. */
    | 'asks'
    /** Acts by itself. This SQL takes its place until the user agrees. */
    | { until: string };

type ColumnsOf<Store extends { declaration: { properties: object } }> = Record<keyof Store['declaration']['properties'], Start>;

interface Tables {
    instrument: ColumnsOf<typeof instrumentStore>;
    'instrument/lists': ColumnsOf<typeof listsStore>;
    'history/sessions': ColumnsOf<typeof historySessionsStore>;
    activityLog: ColumnsOf<typeof activityLogStore>;
    'shortcuts/groups': ColumnsOf<typeof groupsStore>;
    'shortcuts/shortcuts': ColumnsOf<typeof shortcutsStore>;
    'notebook/notebooks': ColumnsOf<typeof notebooksStore>;
    'notebook/sources': ColumnsOf<typeof notebookItemSourcesStore>;
    'notebook/items': ColumnsOf<typeof itemsStore>;
}

/** SQL that knows the name of the file. */
const FILE = 'nameOfFile()';

const STARTS: Tables = {
    instrument: {
        id: 'nothing',
        uuid: 'nothing',
        instrumentExtensionId: 'nothing',
        label: 'nothing',
        idn: 'nothing',
        // Where to, once the user connects it.
        lastConnection: 'nothing',
        autoConnect: { until: '0' },
        lastFileUploadInstructions: 'nothing',
        selectedShortcutGroups: 'nothing',
        recordHistory: 'nothing',
        custom: 'nothing',
        commandsProtocol: 'nothing',
        commandLineEnding: 'nothing',
        deleted: 'nothing'
    },
    'instrument/lists': { id: 'nothing', oid: 'nothing', name: 'nothing', description: 'nothing', modifiedAt: 'nothing', type: 'nothing', data: 'shown', deleted: 'nothing' },
    'history/sessions': { id: 'nothing', uuid: 'nothing', name: 'nothing', folder: 'nothing', isActive: 'nothing', deleted: 'nothing' },
    activityLog: {
        id: 'nothing',
        date: 'nothing',
        sid: 'nothing',
        oid: 'nothing',
        type: 'shown',
        message: 'shown',
        data: 'shown',
        deleted: 'nothing',
        temporary: 'nothing'
    },
    'shortcuts/groups': { id: 'nothing', name: 'nothing', deleted: 'nothing' },
    'shortcuts/shortcuts': {
        id: 'nothing',
        name: 'nothing',
        action: 'asks',
        keybinding: 'asks',
        groupName: 'nothing',
        showInToolbar: 'nothing',
        toolbarButtonPosition: 'nothing',
        toolbarButtonColor: 'nothing',
        requiresConfirmation: 'nothing',
        originalId: 'nothing',
        source: { until: FILE },
        deleted: 'nothing'
    },
    'notebook/notebooks': { id: 'nothing', name: 'nothing', deleted: 'nothing' },
    'notebook/sources': { id: 'nothing', instrumentName: 'nothing', instrumentExtensionId: 'nothing' },
    'notebook/items': { id: 'nothing', date: 'nothing', sid: 'nothing', oid: 'nothing', type: 'shown', message: 'shown', data: 'shown', deleted: 'nothing' }
};

/** What rows of a file hold in place of what would act by itself: SQL by column. It needs `nameFile`. */
export const untilAgreed = (table: string): Record<string, string> =>
    Object.fromEntries(Object.entries(STARTS[table as keyof Tables] as Record<string, Start>).flatMap(([column, start]) => (typeof start === 'string' ? [] : [[column, start.until]])));

/** The user is told this name when something of the file asks whether it may run. */
export const nameFile = (connection: Database.Database, name: string): void => void connection.function('nameOfFile', () => name);

/** All that a file holds waits for the user from now on. */
export function letAllWait(file: Database.Database): void {
    nameFile(file, file.name);
    for (const table of Object.keys(STARTS)) {
        const changes = Object.entries(untilAgreed(table)).map(([column, value]) => `${column} = ${value}`);
        if (changes.length > 0) file.exec(`UPDATE "${table}" SET ${changes.join()}`);
    }
}
