/*
 * Carries out what the user can do with an instrument's lists: add, remove, import from a file,
 * and exchange with a channel of the instrument. Each action first asks what it needs in a dialog
 * and ends without a change when the user cancels. New lists, whether empty, imported or received,
 * go through `create`, which stores them in one transaction and then selects them. Tables from a
 * file or an instrument pass through `keepTable` before that, which asks for a name. Failures of
 * the transfer itself are told here as toasts; others reach the caller.
 */
import { envelopeFields, nameFields } from '../../../instrument-lists/browser/editor/edit-properties.ts';
import { type BaseList, createTableListFromData } from '../../../instrument-lists/browser/model/instrument-list.ts';
import { createEmptyListData, getTableListData } from '../../../instrument-lists/browser/model/list-contents.ts';
import type { ListType, TableData } from '../../../instrument-lists/common/list-data.ts';
import { parseListFile } from '../../../instrument-lists/common/list-file.ts';
import { listsStore } from '../../../instrument-lists/common/lists-store.ts';
import { changeMessageFields } from '../../../history/browser/model/history-rows.ts';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import type { RecordOf } from '../../../platform/common/database/property-types.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { confirmPromise, error as showError } from '../../../ui/browser/dialog/message-box.tsx';
import { showOpenDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import type { DialogField, FieldValues } from '../../../ui/browser/generic-dialog/dialog-fields.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { error, success } from '../../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';

const files = mainProcess.client(filesService);

/** Nothing when the user cancels. */
const ask = async (title: string, fields: DialogField[], values: FieldValues): Promise<FieldValues | undefined> =>
    (await showGenericDialog({ dialogDefinition: { title, fields }, values }).catch(() => undefined))?.values;

/** Stores a new list of the instrument, and shows it. Without a date it would count as older than any file there. */
async function create({ instrument, navigationStore }: InstrumentAppStore, label: string, list: RecordOf<typeof listsStore.declaration.properties>): Promise<void> {
    // `modifiedAt` and `oid` come after the spread, so they replace whatever the given list holds:
    // it gets the present time and belongs to this instrument.
    const id = await transaction(label, writer => writer.create(listsStore, { ...list, modifiedAt: new Date(), oid: instrument.id }));
    // Selected only after the transaction has answered the id, so the selection never names a list
    // that failed to be stored.
    await navigationStore.changeSelectedListId(id);
}

export async function addList(appStore: InstrumentAppStore): Promise<void> {
    const { instrument } = appStore;
    const maxPoints = instrument.listsMaxPointsProperty;
    const fields = [
        { name: 'type', type: 'enum' as const, enumItems: ['table', 'envelope'] },
        ...nameFields(appStore),
        ...envelopeFields(maxPoints, ({ type }) => type === 'envelope')
    ];
    // The type starts as 'table', and the number of samples at the most the instrument takes.
    const answer = await ask('Add List', fields, { type: 'table', name: '', description: '', duration: 1, numSamples: maxPoints });
    if (!answer) return;
    // The defaults step in where the answer has no such value: a duration of 1, and the
    // instrument's maximum for the samples. They apply to undefined only, so a 0 would be kept.
    const { type, name, description, duration = 1, numSamples = maxPoints } = answer as FieldValues & { type: ListType };
    const data = createEmptyListData(type, { duration, numSamples }, instrument);
    await create(appStore, 'Add instrument list', { type, name, description, data: { ...data } });
}

export async function removeList({ undoManager }: InstrumentAppStore, { id }: BaseList): Promise<void> {
    if (!(await confirmPromise('Are you sure?'))) return;
    // Nothing of it is left to save.
    if (undoManager.object?.id === id) undoManager.rollback();
    // Comes after the rollback, which is made only if the undo manager holds this very list.
    // Changes to another list stay as they are.
    await transaction('Remove instrument list', writer => writer.delete(listsStore, { id }));
}

/** Asks for the name of a table that came from elsewhere, and stores it. Answers the name. */
async function keepTable(appStore: InstrumentAppStore, title: string, label: string, data: TableData): Promise<string | undefined> {
    // The name is asked before anything is stored, so cancelling here drops the table without a
    // trace in the database.
    const answer = await ask(title, nameFields(appStore), { name: '', description: '' });
    if (!answer) return undefined;
    const { name, description } = answer;
    // The typed name and description stand after the spread and so win over those of the list made
    // from the data.
    await create(appStore, label, { ...createTableListFromData(data).toJS(), name, description });
    return name;
}

export async function importList(appStore: InstrumentAppStore): Promise<void> {
    const filters = [
        { name: 'CSV Files', extensions: ['csv', 'list'] },
        ALL_FILES
    ];
    const { filePaths } = await showOpenDialog({ filters });
    // Cancelling leaves no path, which ends the import without a message. Of several paths the
    // first one is used.
    if (filePaths[0] === undefined) return;
    // A file that can't be read is treated like an empty one. Both leave `data` undefined and lead
    // to the same message as a text that yields no table.
    const text = await files.readText(filePaths[0]).catch(() => '');
    const data = text.trim() ? parseListFile(text) : undefined;
    if (data) await keepTable(appStore, 'Import List', 'Import instrument list', data);
    else await showError('Failed to load CSV file.');
}

/** The channel that was chosen last in this window, counted from 1. */
let lastChannel = 1;

/** Answers it counted from 0. */
async function selectChannel(label: string): Promise<number | undefined> {
    // A validator answers null for a good value and a message otherwise, so 1 passes while 0 and
    // -1 are refused.
    const isChannel = ({ channel }: FieldValues) => (channel > 0 ? null : 'Invalid value');
    const answer = await ask('Select Channel', [{ name: 'channel', displayName: label, type: 'integer', validators: [isChannel] }], { channel: lastChannel });
    if (!answer) return undefined;
    // Kept as the user typed it, before the transfer is tried, so it is offered again even if that
    // fails. Getting and sending share it. An entered 3 is remembered as 3 and answered as 2.
    lastChannel = answer['channel'];
    return lastChannel - 1;
}

export async function getListFromInstrument(appStore: InstrumentAppStore): Promise<void> {
    const channel = await selectChannel('Get list from channel:');
    if (channel === undefined) return;
    // A failed transfer is told in a toast, and `void` makes the result undefined, so the check
    // below ends the action.
    const received = await appStore.instrument.connection.transferList({ operation: 'get', channelIndex: channel }).catch(reason => void error(`Failed to get list: ${reason.message}`));
    if (!received) return;
    const listName = await keepTable(appStore, 'Get List', 'Get instrument list', received.listData);
    // The name is known only after the user has kept the list, so it is added to the log entry of
    // the transfer afterwards. When the user cancels, that entry stays without this change.
    if (listName !== undefined) await changeMessageFields(activityLogStore, received.logId, { fields: { listName } });
}

export async function sendListToInstrument({ instrument }: InstrumentAppStore, list: BaseList): Promise<void> {
    const channel = await selectChannel('Send list to channel:');
    if (channel === undefined) return;
    try {
        const { listsDwellDigitsProperty: dwell, listsVoltageDigitsProperty: voltage, listsCurrentDigitsProperty: current } = instrument;
        // Inside the `try`, so steps that can't be worked out are reported like a failed transfer,
        // and nothing is sent.
        const listData = getTableListData(list, instrument);
        await instrument.connection.transferList({ operation: 'send', channelIndex: channel, listName: list.name, listData, digits: { dwell, voltage, current } });
        success('List sent.');
    } catch (reason) {
        error(`Failed to send list: ${(reason as Error).message}`);
    }
}
