/*
 * Tests history items as the list gets them: made from rows by the registry, drawn to static
 * markup and stripped to their text. The later tests store rows in a real activity log and load
 * them again after each change. The two dialogs are replaced by mocks, so a test opens an editor,
 * takes the callback that the dialog was given, and calls it as the OK button would. All tests
 * share one page, one database and these mocks, so what a mock was told to answer lasts into the
 * next test.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, expect, test, vi } from 'vitest';
import { undo } from '../../../platform/common/database/transaction.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { openHistoryPage } from '../testing/history-page.ts';
import type { HistoryItem } from '../model/history-item.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import type { AnnotatedHistoryItem } from './annotated-item.tsx';
import type { NoteHistoryItem } from './note-item.tsx';

const confirmPromise = vi.fn<() => Promise<boolean>>();
/**
 * Stands for both note dialogs. Its last call holds the text that the dialog began with and the
 * callback that stores the new one.
 */
const edit = vi.fn<(note: string, keep: (note: string) => unknown) => void>();

const page = openHistoryPage();
// This is the instrument that oid '1' means in the rows below. Its name has brackets of its own,
// which tells them from those that the head adds.
page.database.connection.exec("INSERT INTO instrument(id, label) VALUES (1, '[Left] bench')");
// doMock is not hoisted and works only for modules imported later, so the items have to be
// imported dynamically, after both mocks.
vi.doMock('../../../ui/browser/dialog/message-box.tsx', () => ({ confirmPromise }));
// The dialog for a new note gets only a callback. An empty text is put before it, so that both
// dialogs are recorded in the same form.
vi.doMock('../notes/note-dialog.tsx', () => ({ showAddNoteDialog: (keep: never) => edit('', keep), showEditNoteDialog: edit }));
const items = await import('../model/history-items.ts');
// Loaded for its effect: without the registrations no row would find its class.
await import('../register-items.ts');

afterAll(() => page.close());

/**
 * Makes an item without storing it. A string becomes the message as it is, which allows messages
 * that are not JSON; everything else is serialized.
 */
const create = (type: string, message: unknown) => {
    const text = typeof message === 'string' ? message : JSON.stringify(message);
    const row = { id: '1', sid: null, oid: '1', date: new Date(2024, 4, 31), type, message: text, deleted: false };
    return items.createHistoryItem(activityLogStore, row);
};

/**
 * An empty owner is enough here: without oids no instrument is named, and without a sid no source
 * is looked up.
 */
const draw = (item: HistoryItem) => renderToStaticMarkup(item.getListItemElement({} as HistoryAppStore, 'chat'));

/** What an item tells beside its date. */
const textOf = (item: HistoryItem) =>
    draw(item)
        .replace(/<div class="item-head">.*?<\/div>/, '')
        .replace(/<span[^>]*translate="no">.*?<\/span>/g, '')
        .replace(/<[^>]*>/g, '')
        .replaceAll('&quot;', '"');

const ethernet = { type: 'ethernet', ethernetParameters: { address: '10.0.0.5', port: 5025 } };

// Some rows hold edge cases: a duration of 0 is still told, an error outweighs done: true, and
// parameters are left out when they are 0 but shown when they are an empty list. Carriage returns
// become line breaks, so that 1.5 and 2.5 don't run together.
test.each([
    ['created', '', 'Instrument created!'],
    ['connected', { connectionParameters: ethernet }, 'CONNECTED to 10.0.0.5:5025'],
    ['connected', 'Monday', 'CONNECTED'],
    ['connect-failed', '', 'CONNECT failed'],
    ['connect-failed', { connectionParameters: ethernet, error: 'refused' }, 'CONNECT to 10.0.0.5:5025 failed: refused'],
    ['connect-failed', { error: 'refused', count: 12, until: +new Date(2024, 4, 31, 9, 30) }, 'CONNECT failed: refused (12 times until 05/31/2024 9:30:00 AM)'],
    ['disconnected', { duration: 0 }, 'DISCONNECTED after 0 seconds'],
    ['disconnected', 'unplugged', 'DISCONNECTED / unplugged'],
    ['request', ' *IDN? ', ' *IDN? '],
    ['answer', ' 5.02\n', '5.02'],
    ['answer', '1.5\r2.5\r\n3.5\r', '1.5\n2.5\n3.5'],
    ['of-a-later-version', ' {"a":1} ', 'Unknown history item: {"a":1}'],
    ['script', { name: 'Ramp', type: 'SCPI', done: false, parameters: 0 }, 'NameRampTypeSCPIResult:Aborted'],
    ['script', { name: 'Ramp', type: 'SCPI', done: true, parameters: [] }, 'NameRampTypeSCPIParameters[]Result:Success'],
    ['script', { name: 'Ramp', type: 'SCPI', done: true, error: 'Stopped' }, 'NameRampTypeSCPIResult:Stopped']
])('%s with %j', (type, message, text) => expect(textOf(create(`instrument/${type}`, message))).toBe(text));

test('an item without a note can get one, also when its row says so in other words', () => {
    // JSON.stringify drops an undefined field and keeps null, so the two rows differ: one has no
    // note field, the other has one that says null.
    for (const note of [undefined, null]) expect(draw(create('activity-log/media', { mimeType: 'audio/webm', note }))).toContain('title="Add note"');
});

test('an answer is marked as an error wherever it says so', () => {
    expect(draw(create('instrument/answer', '1;**ERROR: 5'))).toContain('title="Error"');
    expect(draw(create('instrument/answer', 'ERROR'))).not.toContain('title="Error"');
});

test('only a history of several instruments names them', async () => {
    const { instrumentsReady } = await import('../../../instrument/browser/instruments.ts');
    await instrumentsReady;
    const drawFor = (owner: object) => renderToStaticMarkup(create('instrument/request', '').getListItemElement(owner as HistoryAppStore, 'chat'));
    // An empty list will do: the head asks only whether there are oids, not which.
    expect(drawFor({ oids: [] })).toContain('[[Left] bench]');
    expect(drawFor({})).not.toContain('[Left] bench');
});

// Five changes are stored: note added, note edited, recording set, note deleted, recording
// deleted. Four steps back leave only the first, the empty note. The second edit stores the same
// text and must not count, or the fourth undo would end at 'Probe 2'.
test('a note is a field of the message: each change is a step of undo, and the other fields stay', async () => {
    const id = page.activityLog.log({ oid: '1', type: 'activity-log/media', message: '{"mimeType":"audio/webm"}' });
    const load = async () => (await items.getHistoryItemById(activityLogStore, id)) as AnnotatedHistoryItem;
    /** Opens the dialog, and presses OK with this text. */
    const write = async (open: (item: AnnotatedHistoryItem) => void, text: string) => {
        // Without this, an editor that failed to open would go unnoticed, as the call before would
        // be taken for its own.
        edit.mockClear();
        open(await load());
        const [before, keep] = edit.mock.lastCall!;
        await keep(text);
        return before;
    };
    await write(item => item.onAddNote(), '');
    // An empty note is a note: the field is there, and it is edited rather than added.
    expect((await load()).messageObject).toEqual({ mimeType: 'audio/webm', note: '' });
    expect(await write(item => item.onEditNote(), 'Probe 2')).toBe('');
    expect(await write(item => item.onEditNote(), 'Probe 2')).toBe('Probe 2');
    await (await load()).setMediaNote('Add audio note', { mimeType: 'audio/webm', data: 'AAAA' });
    const { note, mediaSource } = await load();
    expect({ note, mediaSource }).toEqual({ note: 'Probe 2', mediaSource: 'data:audio/webm;base64,AAAA' });

    await (await load()).onDeleteNote();
    await (await load()).onDeleteMediaNote();
    // Deleting removes the fields altogether, so the message is again the same string as at the
    // start.
    expect((await load()).message).toBe('{"mimeType":"audio/webm"}');
    for (let i = 0; i < 4; i++) await undo();
    // Had the edit without a change been a step, there would be a note now.
    expect((await load()).note).toBe('');
    page.activityLog.logDelete({ id, oid: '1' });
    await expect(write(item => Object.assign(item, { id }).onAddNote(), 'x')).rejects.toThrow();
});

test('a note that was changed in another window is replaced only by the will of the user', async () => {
    const note = page.activityLog.log({ oid: '1', type: 'activity-log/note', message: 'first' });
    const media = page.activityLog.log({ oid: '1', type: 'activity-log/media', message: '{"note":"first"}' });
    const load = async (id: string) => (await items.getHistoryItemById(activityLogStore, id))!;
    ((await load(note)) as NoteHistoryItem).edit();
    // Taken at once, since the next editor that opens replaces the last call.
    const keepNote = edit.mock.lastCall![1];
    ((await load(media)) as AnnotatedHistoryItem).onEditNote();
    const keepOther = edit.mock.lastCall![1];
    // Both editors are open and began with 'first', so each callback now finds a text that it
    // doesn't know.
    page.activityLog.logUpdate({ id: note, oid: '1', message: 'second' });
    page.activityLog.logUpdate({ id: media, oid: '1', message: '{"note":"second"}' });
    confirmPromise.mockResolvedValue(false);
    for (const keep of [keepNote, keepOther]) await expect(keep('third')).rejects.toThrow('not stored');
    expect([(await load(note)).message, (await load(media)).note]).toEqual(['second', 'second']);
    confirmPromise.mockResolvedValue(true);
    // The same callbacks work again after a refusal: the dialog can stay open and try once more.
    for (const keep of [keepNote, keepOther]) await keep('third');
    expect([(await load(note)).message, (await load(media)).note]).toEqual(['third', 'third']);
});

test('a note that was deleted while it was edited is not taken for stored', async () => {
    const id = page.activityLog.log({ oid: '1', type: 'activity-log/note', message: '' });
    ((await items.getHistoryItemById(activityLogStore, id)) as NoteHistoryItem).edit();
    const keep = edit.mock.lastCall![1];
    await keep('Probe 3');
    expect((await items.getHistoryItemById(activityLogStore, id))!.message).toBe('Probe 3');
    page.activityLog.logDelete({ id, oid: '1' });
    // The text has changed since the editor opened, too, but the deletion is noticed first, so
    // nobody is asked about replacing.
    await expect(keep('Probe 4')).rejects.toThrow('deleted meanwhile');
});
