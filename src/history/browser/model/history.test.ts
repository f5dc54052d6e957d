/*
 * Checks what the history, trash, calendar, search and session models show against rows written to
 * a real database. One page serves all tests; it is opened first, then the mocks are set, then the
 * models are loaded, and that order has to stay. A test writes rows through the activity log or a
 * transaction, lets the notices reach the models, and compares their state with what was written
 * or with SQL on the connection. The tables are emptied before each test and the histories
 * terminated after it, but the page and the session model live on through all of them.
 */
import { afterAll, afterEach, beforeEach, expect, onTestFailed, onTestFinished, test, vi } from 'vitest';
import { redo, transaction, undo } from '../../../platform/common/database/transaction.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { historySessionsStore } from '../../common/history-sessions-store.ts';
import { openHistoryPage } from '../testing/history-page.ts';
import type { DeletedItemsHistory } from './deleted-items-history.ts';
import type { History } from './history.ts';
import type { HistoryItem } from './history-item.ts';
import type { HistoryAppStore } from './history-owner.ts';

const page = openHistoryPage();
const confirmForGood = vi.fn(async () => true);
// Unlike vi.mock, doMock isn't hoisted: it holds for imports that run after it. So the models come
// in by await import below, and at the top of the file just their types are imported, which leave
// no code behind. A plain import of a model up there would load the real dialogs.
vi.doMock('../../../ui/browser/dialog/message-box.tsx', () => ({ confirmForGood }));
// Errors go to the console, so that a removal that fails inside a model leaves a trace in the test
// output.
vi.doMock('../../../ui/browser/toast/toast.tsx', () => ({ info: vi.fn(), update: vi.fn(), dismiss: vi.fn(), error: console.error }));
const model = {
    ...(await import('./history.ts')),
    ...(await import('./deleted-items-history.ts')),
    ...(await import('./filters.ts')),
    ...(await import('./history-owner.ts')),
    ...(await import('./history-sessions.ts')),
    ...(await import('./history-rows.ts')),
    ...(await import('./select-up-to.ts'))
};
// The session model is created as its module loads, and its two collections fill later. Without
// this wait the first test could run before the stored sessions are watched.
await model.historySessions.ready;
const open: History[] = [];

afterEach(() => {
    // splice(0) empties the list as it hands the histories over, so none is terminated a second
    // time after the next test.
    for (const history of open.splice(0)) history.onTerminate();
});

beforeEach(() => {
    page.database.connection.exec('DELETE FROM activityLog; DELETE FROM "history/sessions"');
});

afterAll(() => page.close());

/**
 * Months count from 0, so this is noon on 31 May, local time. Noon leaves hours on both sides: the
 * few seconds that tests add stay within the same day, in whatever time zone they run.
 */
const start = new Date(2024, 4, 31, 12).getTime();

/** Writes a row for each text, with their dates so many milliseconds after the start. */
const write = (texts: (string | number)[], { oid = '1', type = 'instrument/request', step = 1, from = start } = {}) =>
    texts.map((text, i) => page.activityLog.log({ oid, type, message: `${text}`, date: new Date(from + i * step) }));

/**
 * Both ends are included: numbers(121, 130) has ten entries.
 */
const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/**
 * Filters and item picker are the real ones; the view is a plain object whose flags a test sets
 * and whose spies it reads. By default the reader is at the end and follows. An empty oids takes
 * in the rows of all instruments, as the calendar test relies on when it counts a row of oid 7.
 */
function createOwner({ oid = '1', oids }: { oid?: string; oids?: string[] } = {}) {
    const view = { history: { moveToTop: vi.fn(), moveToBottom: vi.fn(), showHistoryItem: vi.fn(), isNearEnd: true, isFollowing: true, itemsInView: [] as HistoryItem[] } };
    const navigationStore = { mainHistoryView: view, navigateToHistory() {}, navigateToDeletedHistoryItems() {}, navigateToSessionsList() {} };
    const owner = Object.assign(new model.HistoryItemPicker(), {
        oids,
        instrument: { ...model.placeholderInstrument, id: oid },
        filters: new model.Filters(),
        navigationStore,
        instrumentLists: [],
        findListIdByName: () => undefined
    });
    // The cast accepts an object that lacks members of the type. A model that starts to use
    // another member of its owner compiles, and fails here at run time.
    return { owner: owner as HistoryAppStore, view: view.history };
}

async function openHistory(options: { oid?: string; oids?: string[] } = {}) {
    const { owner, view } = createOwner(options);
    const history = new model.History(owner, { blockSize: 10 });
    // Registered before the wait, so that it is terminated even if it never gets to show anything.
    open.push(history);
    // waitFor tries every 50 ms by default; with 1 ms each opening costs hardly more than its
    // reads.
    await vi.waitFor(() => expect(history.navigator.isShowing).toBe(true), { interval: 1 });
    await settled();
    return { owner, view, history };
}

async function openTrash(owner: HistoryAppStore): Promise<DeletedItemsHistory> {
    const trash = new model.DeletedItemsHistory(owner, { blockSize: 10 });
    open.push(trash);
    await vi.waitFor(() => expect(trash.navigator.isShowing).toBe(true), { interval: 1 });
    await settled();
    return trash;
}

const settled = () => page.settled();
/**
 * There is no condition on deleted, so rows that lie in the trash count too.
 */
const count = () => page.database.connection.prepare('SELECT count(*) FROM activityLog').pluck().get();
const texts = (history: History) => history.items.map(({ message }) => message).join(' ');

test('opens on the newest rows and pages through all others, those of one millisecond too', async () => {
    // With a step of 0 all 130 rows have the same date. Paging by date alone would skip or repeat
    // some of them; the id has to decide between equals.
    write(numbers(1, 130), { step: 0 });
    write(['other'], { oid: '2' });
    const { history, view } = await openHistory();
    expect(texts(history)).toBe(numbers(121, 130).join(' '));
    expect(view.moveToBottom).toHaveBeenCalled();
    expect(history.navigator).toMatchObject({ hasOlder: true, hasNewer: false });

    view.isNearEnd = false;
    // Ten rows and 12 blocks of 10 would make 130, but the list keeps 100. While the reader is
    // away from the end, the newer side makes room: 101 to 130 are dropped and hasNewer turns
    // true. Three newer blocks then bring them back at the cost of 1 to 30.
    for (let i = 0; i < 12; i++) await history.navigator.loadOlder();
    expect(texts(history)).toBe(numbers(1, 100).join(' '));
    expect(history.navigator).toMatchObject({ hasOlder: false, hasNewer: true });
    for (let i = 0; i < 3; i++) await history.navigator.loadNewer();
    expect(texts(history)).toBe(numbers(31, 130).join(' '));
    expect(history.navigator).toMatchObject({ hasOlder: true, hasNewer: false });

    await history.navigator.loadOlder();
    // What one of them drops at an end, the other must not continue from.
    await Promise.all([history.navigator.loadOlder(), history.navigator.loadNewer()]);
    // The list held 21 to 120 before the two calls. The older block adds 11 to 20 and drops 111 to
    // 120, so the newer block, read to follow 120, doesn't join on to 110 any more. Were it added
    // all the same, ten rows would be missing in the middle.
    expect(texts(history)).toBe(numbers(11, 110).join(' '));
});

test('live rows take their place, and never leave a gap', async () => {
    const [, second] = write([1, 3], { step: 2 });
    const { history, view } = await openHistory();
    write(['late'], { from: start + 9 });
    write([2], { from: start + 1 });
    // This has the same millisecond as row 3. It was written later and so has the higher id, which
    // puts it after 3.
    write([4], { from: start + 2 });
    write(['other'], { oid: '2' });
    await settled();
    expect(texts(history)).toBe('1 2 3 4 late');
    expect(view.showHistoryItem).not.toHaveBeenCalled();

    await transaction('Delete', writer => writer.delete(activityLogStore, { id: second!, oid: '1' }));
    await settled();
    expect(texts(history)).toBe('1 2 4 late');
    await undo();
    await settled();
    expect(texts(history)).toBe('1 2 3 4 late');

    write(numbers(101, 120), { from: start + 100 });
    await history.calendar.selectDay(new Date(start));
    // The day is shown from its beginning, so rows up to 120 are still unread at the newer end.
    // The row written next must stay out until they are loaded: placed after the last one shown,
    // it would hide the gap between them.
    expect(history.navigator.hasNewer).toBe(true);
    const shown = texts(history);
    write(['now'], { from: Date.now() });
    await settled();
    expect(texts(history)).toBe(shown);
    for (let i = 0; i < 3; i++) await history.navigator.loadNewer();
    expect(texts(history)).toMatch(/ 120 now$/);
});

test('a reader at the end follows a long stream, and one who reads its beginning keeps his place', async () => {
    const { history, view } = await openHistory();
    const stream = (from: number, to: number) =>
        page.activityLog.logAll(numbers(from, to).map(number => ({ oid: '1', type: 'instrument/answer', message: `${number}` })));
    // Six batches of 2000, the last one starting at 10,001. Each is awaited by its last number, so
    // the history has to keep up with one before the next is sent.
    for (let from = 1; from < 12_000; from += 2000) {
        await stream(from, from + 1999);
        await vi.waitFor(() => expect(history.items.at(-1)!.message).toBe(`${from + 1999}`));
    }
    await history.navigator.loadOlder();
    expect(history.navigator).toMatchObject({ hasOlder: true, hasNewer: false });

    const first = history.items[0];
    // From here on it is the newer side that has to give way. hasNewer turns true when the list
    // has no room for more of the stream, and toBe asks for the very same first item, not just an
    // equal one.
    view.isNearEnd = false;
    await stream(12_001, 18_000);
    await vi.waitFor(() => expect(history.navigator.hasNewer).toBe(true));
    expect(history.items[0]).toBe(first);
});

test('after a page stood still, one who follows sees the newest rows, and one who reads keeps his place among what is left', async () => {
    // The fourth id, that of row 4. It is deleted while the page stands still, which is why the
    // reader's list goes from 3 to 5 below.
    const [, , , gone] = write(numbers(1, 30));
    const following = await openHistory();
    const reading = await openHistory();
    await reading.history.calendar.selectDay(new Date(start));
    Object.assign(reading.view, { isFollowing: false, itemsInView: reading.history.items.slice(0, 3) });
    const leaving = await openHistory();
    leaving.view.itemsInView = leaving.history.items.slice(0, 3);
    // He scrolls away while the newest rows are read.
    let asked = 0;
    // The first question gets true, all later ones false: he still follows when the history
    // decides what to read, and doesn't when the rows have come.
    Object.defineProperty(leaving.view, 'isFollowing', { get: () => asked++ === 0 });

    const goOn = page.standStill();
    // Four characters repeated 3,000,000 times make 12,000,000, enough to pass the 10,000,000
    // unread that the next line waits for. What is written after that comes on top of a page that
    // is already far behind.
    write(['long'.repeat(3_000_000)], { from: start + 100 });
    await vi.waitFor(() => expect(page.unread).toBeGreaterThan(10_000_000));
    page.activityLog.logDelete({ id: gone!, oid: '1' });
    write(numbers(101, 120), { from: start + 200 });
    goOn();
    await vi.waitFor(() => expect(texts(following.history)).toBe(numbers(111, 120).join(' ')));
    await vi.waitFor(() => expect(texts(reading.history)).toMatch(/^1 2 3 5 /));
    // He had 21, 22 and 23 in view. 17 to 26 is a block of ten around 22, with five rows before it
    // and four after, instead of the newest rows that he followed when it began.
    await vi.waitFor(() => expect(texts(leaving.history)).toMatch(/^17 .* 26$/));
    await vi.waitFor(() => expect(following.history.calendar.getActivityCount(new Date(start))).toBe(count()));
});

test('a new row is shown to whoever has made it, wherever he reads, and whether or not its notice has come first', async () => {
    write(numbers(1, 30));
    const { history, view } = await openHistory();
    for (const isNoticeFirst of [true, false]) {
        await history.calendar.selectDay(new Date(start));
        const [id] = write(['now'], { from: Date.now() });
        // In the second round reveal is called before the notice of the row has been waited for,
        // so it must cope with an id that the history may not have heard of yet.
        if (isNoticeFirst) await settled();
        expect(history.loadedItems.find(id!)).toBeUndefined();
        history.reveal(id!);
        // The spy keeps the calls of both rounds. Asking for the last one, with the id of this
        // round, keeps the first round from passing for the second.
        await vi.waitFor(() => expect(view.showHistoryItem).toHaveBeenLastCalledWith(expect.objectContaining({ id })));
    }
});

test('a reader of the past stays there when he deletes all that is loaded', async () => {
    write(numbers(1, 100));
    const { history, view } = await openHistory();
    // The row at index 50 has the text 51, so the block that is loaded and then deleted is 51 to
    // 60. What fills the place is five rows from either side, 46 to 50 and 61 to 65, and items[5]
    // is 61, the first one after the hole.
    await history.calendar.selectDay(new Date(start + 50));
    history.selection.selectItems(history.items.slice());
    await history.deleteSelectedHistoryItems();
    await vi.waitFor(() => expect(texts(history)).toBe([...numbers(46, 50), ...numbers(61, 65)].join(' ')));
    expect(view.showHistoryItem).toHaveBeenCalledWith(history.items[5]);
});

test('a selection reaches as far as the user takes it, though the list has room for less', async () => {
    const ids = write(numbers(1, 2500));
    const { history } = await openHistory();
    // Both ends are kept as objects, though the jump to the first day may well drop the last one
    // from the list. Selecting has to work from an end that isn't loaded.
    const [last] = history.items.slice(-1);
    await history.calendar.selectDay(new Date(start));
    const [first] = history.items;
    const select = async (...ends: HistoryItem[]) => {
        history.selection.selectItems([ends[0]!]);
        await model.selectUpTo(history, ends[1]!);
        return history.selection.items.map(({ id }) => id);
    };
    // The order is that of selecting, from where the user began to where he went: newest first on
    // the way up, oldest first on the way down.
    expect(await select(last!, first!)).toEqual(ids.toReversed());
    expect(await select(first!, last!)).toEqual(ids);
    expect(history.items.every(({ selected }) => selected)).toBe(true);
});

test('of selections that take a while the last one counts, without what is hidden or gone by then', async () => {
    const ids = write(numbers(1, 1500), { step: 2 });
    // One millisecond later than the requests, which are two apart, so requests and notes
    // alternate.
    write(numbers(1, 1500), { step: 2, from: start + 1, type: 'activity-log/note' });
    const { owner, history } = await openHistory();
    // The last three are a note, a request and a note, so this end is itself a note. It gets
    // hidden and deleted while the selecting goes on, yet still marks where the range stops.
    const end = history.items.at(-3)!;
    history.selection.selectItems([end]);
    await history.calendar.selectDay(new Date(start));
    // Neither is awaited, so the second begins while the first is still reading. items[0] is the
    // first request and items[2] the second, with a note between them.
    const selecting = [history.items[0]!, history.items[2]!].map(item => model.selectUpTo(history, item));
    // The next key goes on from there.
    expect(history.selection.current).toBe(history.items[2]);
    owner.filters.set('notes', false);
    await transaction('Delete', writer => writer.delete(activityLogStore, { id: end.id, oid: '1' }));
    await Promise.all(selecting);
    await settled();
    // The range runs from the second request to the note before the last request. Without the
    // first and last request 1498 ids are left, and no notes. Had the earlier call won, the first
    // request would be there too.
    expect(history.selection.items.map(({ id }) => id)).toEqual(ids.slice(1, -1).toReversed());
});

test('filters and sessions hold for what is read and for what comes', async () => {
    const media = JSON.stringify({ mediaNote: { mimeType: 'audio/webm', data: '' } });
    const { owner, history } = await openHistory();
    const rows = [['instrument/request', 'A'], ['activity-log/note', 'B'], ['instrument/chart', media], ['instrument/chart', '{}'], ['own/type', 'C']];
    const writeAll = () => rows.forEach(([type, message]) => write([message!], { type: type!, from: Date.now() }));
    writeAll();
    await settled();
    expect(history.items).toHaveLength(5);
    expect(history.filterStats).toMatchObject({ scpi: 1, notes: 1, charts: 2, lists: 0 });

    history.selection.selectItems(history.items.slice());
    owner.filters.setAll(false);
    owner.filters.set('media', true);
    owner.filters.set('notes', true);
    await settled();
    expect(history.items.map(({ message }) => message)).toEqual(['B', media]);
    // Five items were selected, and the three that the filters hide have left the selection.
    // Otherwise the user could delete rows that he doesn't see.
    expect(history.selection.items).toEqual(history.items);
    writeAll();
    await settled();
    expect(history.items.map(({ message }) => message)).toEqual(['B', media, 'B', media]);
    // The counts take in hidden rows as well: two of the four new ones that count here aren't
    // shown, but the numbers beside the filters go up for them.
    expect(history.filterStats).toMatchObject({ scpi: 2, notes: 2, charts: 4 });
    owner.filters.setAll(true);

    await model.historySessions.createNewSession('Monday');
    await settled();
    // Nobody has picked a session, so the history shows the active one, and that has no rows yet.
    expect(history.items).toHaveLength(0);
    write(['in session'], { from: Date.now() });
    await settled();
    const monday = model.historySessions.activeSession;
    expect(monday.name).toBe('Monday');
    await model.historySessions.activateSession('free');
    // Picking a session changes what this window shows, not where new rows go. With no session
    // active, the row written next belongs to none and stays out of Monday.
    model.historySessions.selectSession(monday);
    write(['outside'], { from: Date.now() });
    await settled();
    expect(texts(history)).toBe('in session');
    model.historySessions.selectSession(undefined);
    await settled();
    // Twelve rows exist by now: twice the five, one in the session and one outside. A change of
    // session reads afresh, and that brings one block of 10.
    expect(history.items).toHaveLength(10);
});

test('the calendar marks the newest day as soon as its rows are there, however many others are', async () => {
    write(numbers(1, 40));
    write(numbers(1, 10), { from: new Date(2024, 6, 1).getTime() });
    const { history } = await openHistory();
    // A block of 50 takes all rows at once, 40 of May and 10 of July. The newest day has to be
    // marked although four fifths of what is loaded belong to another one.
    history.options.blockSize = 50;
    await history.calendar.update();
    expect(history.items).toHaveLength(50);
    expect(history.calendar.isSelectedDay(new Date(2024, 6, 1))).toBe(true);
});

test('the calendar counts days and jumps to them', async () => {
    // The first two are two minutes apart but on either side of local midnight. Counting by UTC
    // would put them on one day in most time zones.
    const days = [new Date(2024, 0, 5, 23, 59), new Date(2024, 0, 6, 0, 1), new Date(2024, 2, 31, 12)];
    for (const day of days) write(numbers(1, 12), { from: day.getTime() });
    const { history, view } = await openHistory({ oids: [] });
    const { calendar } = history;
    expect([...calendar.counters]).toEqual([['2024-01-05', 12], ['2024-01-06', 12], ['2024-03-31', 12]]);
    expect(calendar.minDate).toEqual(new Date(2024, 0, 5));

    const midnight = new Date(2024, 0, 6);
    await calendar.selectDay(midnight);
    expect(view.moveToTop).toHaveBeenCalledOnce();
    // The day has 12 rows and a block takes 10. None may come from the evening before, though
    // those rows are just two minutes older.
    expect(history.items.map(({ date }) => date.getDate())).toEqual(Array(10).fill(6));
    expect(calendar.isSelectedDay(midnight)).toBe(true);
    write(['new'], { from: days[0]!.getTime(), oid: '7' });
    await settled();
    expect(calendar.getActivityCount(days[0]!)).toBe(13);

    // A day of which there is less than of those after it.
    write([1, 2], { from: new Date(2024, 0, 3, 12).getTime() });
    // The block holds the 2 rows of this day and 8 of the 5th. The day that was asked for is
    // marked, not the one with more rows.
    await calendar.selectDay(new Date(2024, 0, 3));
    expect(calendar.isSelectedDay(new Date(2024, 0, 3))).toBe(true);

    const tomorrow = Date.now() + 86_400_000;
    write(['after midnight'], { from: tomorrow });
    await settled();
    expect(calendar.maxDate.getTime()).toBe(tomorrow);
});

test.each([
    ['counted', (history: History) => history.recount()],
    ['read', (history: History) => history.calendar.update()]
])('the counts are right when it is quiet again after rows came while others were %s', async (_, ask) => {
    const { history } = await openHistory();
    for (let i = 0; i < 20; i++) {
        // Asked for at 0, 5, 10 and 15, and not awaited: the answer may or may not include rows
        // whose notices arrive around the same time. Adding such a row to an answer that has it
        // already would give more than 20, skipping it fewer.
        if (i % 5 === 0) void ask(history);
        write([i], { from: start + i });
        await new Promise(setImmediate);
    }
    await vi.waitFor(() => expect([history.filterStats.scpi, history.calendar.getActivityCount(new Date(start))]).toEqual([20, 20]));
});

test('a row that comes later is added to the counts, which takes no new one', async () => {
    const { history } = await openHistory();
    const recount = vi.spyOn(history, 'recount');
    // Just the timeouts are faked. setImmediate has to stay real, as the loop below uses it to let
    // messages through between two steps of the clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    write([1]);
    while (history.filterStats.scpi === 0) {
        vi.advanceTimersByTime(1);
        await new Promise(setImmediate);
    }
    // Any recount that was put off by up to two seconds would run now.
    vi.advanceTimersByTime(2000);
    expect(recount).not.toHaveBeenCalled();
});

test('search finds every row with the text, and shows a hit among its neighbours', async () => {
    write(numbers(1, 40).map(i => (i % 10 ? `VOLT ${i}` : `Curr ${i}`)), { step: 0 });
    const { history, view } = await openHistory();
    const { search } = history;
    search.search('vol');
    // The first search is overtaken before it can finish, and its hits must not show up. The odd
    // letter case shows that case doesn't matter.
    search.search('cUrR');
    await vi.waitFor(() => expect(search).toMatchObject({ searchActive: true, searchInProgress: false }));
    expect(search.searchResults.map(({ logEntry }) => logEntry.message)).toEqual(['Curr 10', 'Curr 20', 'Curr 30', 'Curr 40']);

    const hit = search.searchResults[1]!;
    await search.selectSearchResult(hit);
    // Ids are consecutive here, so the differences to the hit tell the place of each row: five
    // before it, four after it, a block of ten with the hit at index 5.
    expect(history.items.map(({ id }) => Number(id) - Number(hit.id))).toEqual(numbers(-5, 4));
    expect(history.items.filter(({ selected }) => selected).map(({ id }) => id)).toEqual([hit.id]);
    expect(view.showHistoryItem).toHaveBeenCalledWith(history.items[5]);
    expect(history.calendar.isSelectedDay(new Date(start))).toBe(false);

    // Hits go and come with their rows.
    const hits = () => search.searchResults.map(({ logEntry }) => logEntry.message);
    await transaction('Delete', writer => writer.delete(activityLogStore, { id: hit.id, oid: '1' }));
    await vi.waitFor(() => expect(hits()).toEqual(['Curr 10', 'Curr 30', 'Curr 40']));
    expect(search.selectedSearchResult).toBeUndefined();
    await undo();
    write(['new curr'], { from: start + 9 });
    await vi.waitFor(() => expect(hits()).toEqual(['Curr 10', 'Curr 20', 'Curr 30', 'Curr 40', 'new curr']));
    // Row 18 is in view, two before the hit. The next hit is looked for from what the reader sees,
    // which makes it Curr 20 and not the first of the list.
    view.itemsInView = [{ id: String(Number(hit.id) - 2), date: new Date(start) } as HistoryItem];
    await search.selectNeighbour(1);
    expect(search.selectedSearchResult!.id).toBe(hit.id);
    // VOLT 3 has the text too, but lies before row 18. Row 30 is a Curr, so the next hit forward
    // is VOLT 31.
    search.search('volt 3');
    await search.selectNeighbour(1);
    expect(search.selectedSearchResult!.logEntry.message).toBe('VOLT 31');

    search.search('');
    await vi.waitFor(() => expect(search).toMatchObject({ searchActive: false, selectedSearchResult: undefined }));
});

test('deleted rows go to the trash, from which they return or vanish, in every window', async () => {
    write(numbers(1, 30));
    const { owner, history } = await openHistory();
    const trash = await openTrash(owner);
    const elsewhere = await openTrash(createOwner({ oids: [] }).owner);
    const counts = () => [trash.deletedCount, elsewhere.deletedCount];

    // All but the first of the ten loaded rows, which makes 22 to 30. The one left and a block of
    // ten older rows give the 11 below.
    history.selection.selectItems(history.items.slice(1));
    await history.deleteSelectedHistoryItems();
    await vi.waitFor(() => expect(counts()).toEqual([9, 9]));
    // The history fills up with older rows.
    await vi.waitFor(() => expect(history.items).toHaveLength(11));
    await undo();
    await vi.waitFor(() => expect(counts()).toEqual([0, 0]));
    await redo();
    await vi.waitFor(() => expect(trash.items).toHaveLength(9));

    trash.selection.selectItems(trash.items.slice(0, 2));
    await trash.restoreSelectedHistoryItems();
    await vi.waitFor(() => expect(counts()).toEqual([7, 7]));
    expect(texts(history)).toMatch(/21 22 23$/);

    write(['other'], { oid: '2' }).forEach(id => page.database.transaction('Delete', writer => writer.delete(activityLogStore, { id })));
    await vi.waitFor(() => expect(counts()).toEqual([7, 8]));
    confirmForGood.mockResolvedValueOnce(false);
    await trash.emptyTrash();
    // The first answer was no, so all 31 rows are still in the table, the 8 deleted ones merely
    // marked. The second answer is yes and removes the 7 of this instrument for good, leaving 24;
    // the deleted row of oid 2 stays in the other trash.
    expect(page.database.connection.prepare('SELECT count(*) FROM activityLog').pluck().get()).toBe(31);
    await trash.emptyTrash();
    await vi.waitFor(() => expect(counts()).toEqual([0, 1]));
    expect(trash.items).toHaveLength(0);
    expect(elsewhere.items.map(({ message }) => message)).toEqual(['other']);
    expect(page.database.connection.prepare('SELECT count(*) FROM activityLog').pluck().get()).toBe(24);
});

test('a restored session is active only if no other one is, and one that is removed for good takes its rows with it', async () => {
    const { historySessions } = model;
    const { history } = await openHistory();
    await historySessions.createNewSession('A');
    write(['in A'], { from: Date.now() });
    await settled();
    const session = historySessions.activeSession;
    const [lastActivity] = await historySessions.getLastActivities([session]);
    expect(lastActivity!.getTime()).toBeGreaterThan(start);
    await historySessions.deleteSession(session);
    await historySessions.createNewSession('B');
    await settled();
    // B is active by now, so A's own mark is cleared before it comes back. Without that two
    // sessions would be active at once.
    await historySessions.restoreSession(session);
    await settled();
    expect(historySessions.sessions.map(({ name, isActive }) => `${name} ${isActive}`)).toEqual(['Free mode false', 'A false', 'B true']);

    await historySessions.activateSession(session.id);
    await historySessions.deleteSession(session);
    await settled();
    // A keeps its mark while deleted, but the active session is looked for among those that aren't
    // deleted. So Free mode takes over until A is restored, and then A is active again with
    // nothing more to do.
    expect(historySessions.activeSession.name).toBe('Free mode');
    await historySessions.restoreSession(session);
    await settled();
    expect(historySessions.activeSession.name).toBe('A');

    await historySessions.activateSession('');
    await historySessions.deleteSession(session);
    await settled();
    // No session is active, so rows of all sessions are shown, those of a deleted one included.
    expect(texts(history)).toBe('in A');
    historySessions.setShowDeleted(true);
    expect(historySessions.selectedSession.name).toBe('A');
    await historySessions.deleteForeverSession(session);
    // A was the last deleted session. An empty list of them closes itself, and the selection goes
    // back to the active session.
    await vi.waitFor(() => expect(historySessions.showDeleted).toBe(false));
    await vi.waitFor(() => expect(history.items).toHaveLength(0));
    expect(await historySessionsStore.findById(session.id)).toBeUndefined();
});

test('whoever leaves the deleted sessions while one is being removed sees the active session', async () => {
    const { historySessions } = model;
    for (const name of ['A', 'B']) {
        await historySessions.createNewSession(name);
        // The active session is known from the notice, not from the call. Without the wait the
        // next line could delete another session, or Free mode, for which it does nothing.
        await settled();
        await historySessions.deleteSession(historySessions.activeSession);
        await settled();
    }
    historySessions.setShowDeleted(true);
    // Not awaited: the removal pauses for 100 ms before it starts, and the next line leaves the
    // list within that time. When it ends, it must not select the neighbour B, which is in a list
    // no longer shown.
    const removed = historySessions.deleteForeverSession(historySessions.selectedSession);
    historySessions.setShowDeleted(false);
    await removed;
    expect(historySessions.selectedSession.name).toBe('Free mode');
});

test('whoever says something while he looks at a deleted session sees what comes of it', async () => {
    const { historySessions } = model;
    await historySessions.createNewSession('A');
    await settled();
    await historySessions.deleteSession(historySessions.activeSession);
    await settled();
    const { history } = await openHistory();
    historySessions.setShowDeleted(true);
    // Asks for what comes next before it is there. The new row belongs to no session, so it can't
    // be seen until the deleted one is left.
    history.showPresent();
    write(['now']);
    await vi.waitFor(() => expect(texts(history)).toBe('now'));
});

test('what comes after the clock was set back is shown to whoever has asked for it', async () => {
    // An hour ahead, as if written before the clock was set back. What is written now sorts before
    // these rows, so the newest row is not the last one in the list.
    write(numbers(1, 5), { from: Date.now() + 3_600_000 });
    const { history, view } = await openHistory();
    write(['unasked'], { from: Date.now() });
    await vi.waitFor(() => expect(texts(history)).toBe('unasked 1 2 3 4 5'));
    expect(view.showHistoryItem).not.toHaveBeenCalled();
    history.showPresent();
    write(['asked'], { from: Date.now() });
    // The whole list of calls is compared, so it must be one call, for the row that was asked for,
    // and none for the one before it.
    await vi.waitFor(() => expect(view.showHistoryItem.mock.calls).toMatchObject([[{ message: 'asked' }]]));
});

test('items hold their bytes when a view has asked for them', async () => {
    const { history } = await openHistory();
    // 128 and 255 aren't valid UTF-8 on their own, so these bytes come back changed if they pass
    // through text anywhere on the way.
    const data = new Uint8Array([0, 1, 128, 255, 10]);
    const id = await model.log(activityLogStore, { oid: '1', type: 'activity-log/media', message: '{}', data }, { transaction: 'Add audio' });
    await vi.waitFor(() => expect(history.items).toHaveLength(1));
    const [item] = history.items;
    expect(item!.data).toBeUndefined();
    expect(new Uint8Array((await item!.loadData())!)).toEqual(data);
    expect(new Uint8Array(item!.data!)).toEqual(data);
    page.activityLog.logUpdate({ id, oid: '1', data: new Uint8Array([7]) });
    await settled();
    // The update has made the bytes held by the item out of date, so asking again must read again.
    expect(new Uint8Array((await item!.loadData())!)).toEqual(new Uint8Array([7]));

    item!.setData();
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    // One read fails. loadData reports this to the console, silenced once above, and doesn't
    // reject; the next call has to try afresh rather than return the failed attempt.
    vi.mocked(fetch).mockRejectedValueOnce(new Error('The connection was lost'));
    await item!.loadData();
    // This read is under way when the row changes. Whoever waits for it must get the 8, not the 7
    // that it may have read already.
    const loaded = item!.loadData();
    page.activityLog.logUpdate({ id, oid: '1', data: new Uint8Array([8]) });
    item!.setData();
    expect(new Uint8Array((await loaded)!)).toEqual(new Uint8Array([8]));

    // Data stored as text gives one byte for each character: ÿ is 255, where UTF-8 would make two
    // bytes, 195 and 191.
    page.database.connection.prepare("UPDATE activityLog SET data = 'aÿ' WHERE id = ?").run(id);
    expect(new Uint8Array((await model.loadData(activityLogStore, id))!)).toEqual(new Uint8Array([97, 255]));
    expect(await model.loadData(activityLogStore, '99999')).toBeNull();
});

test('whatever is done at the same time, what is shown in the end is what there is', async () => {
    page.maxReadDelay = 12;
    // To try one again, give it here.
    const seed = 1 + Math.floor(Math.random() * 2_147_483_645);
    onTestFailed(() => console.error(`The seed was ${seed}.`));
    let random = seed;
    // A Lehmer generator: the same seed gives the same draws. From 1 it goes to 48,271, and
    // next(1000) returns 271. The seed must not be 0, which would stay 0. The product remains
    // under 2^53, so no digits are lost.
    const next = (limit: number) => (random = (random * 48_271) % 2_147_483_647) % limit;
    const types = ['instrument/request', 'activity-log/note', 'own/type'];
    const writeOne = (from: number) => write([next(1000)], { from, type: types[next(3)]! });
    // 150 rows within 300 ms: some dates are bound to be taken twice or to lie close together,
    // which puts the order by id to the test.
    for (let i = 0; i < 150; i++) writeOne(start + next(300));
    const { owner, history } = await openHistory();
    const trash = await openTrash(owner);
    history.options.blockSize = trash.options.blockSize = 4;
    const { connection } = page.database;
    // The shuffle is drawn from next, since SQLite's own random() wouldn't repeat with the seed.
    // The ids are cast because the models have them as strings.
    const anyIds = (count: number) =>
        connection.prepare(`SELECT CAST(id AS TEXT) FROM activityLog WHERE deleted = 0 ORDER BY (id * ${next(997)}) % 997 LIMIT ${count}`).pluck().all() as string[];
    const actions: (() => unknown)[] = [
        () => writeOne(Date.now()),
        () => writeOne(start + next(300)),
        () => transaction('Delete', writer => anyIds(5).forEach(id => writer.delete(activityLogStore, { id }))),
        () => anyIds(2).forEach(id => page.activityLog.logDelete({ id })),
        () => (page.database.undoManager.canUndo ? undo() : undefined),
        () => (page.database.undoManager.canRedo ? redo() : undefined),
        () => history.navigator.loadOlder(),
        () => history.navigator.loadNewer(),
        () => history.calendar.selectDay(new Date(start + next(400))),
        () => history.calendar.showRecent(),
        () => owner.filters.set('scpi', next(2) === 0),
        () => history.selection.selectItems(history.items.slice(0, next(4))),
        () => history.deleteSelectedHistoryItems(),
        () => trash.selection.selectItems(trash.items.slice(0, next(4))),
        () => trash.restoreSelectedHistoryItems(),
        () => trash.navigator.loadOlder(),
        () => (next(5) ? undefined : trash.emptyTrash())
    ];
    // Compares a history with the table. The loaded items must be an unbroken stretch of the
    // matching rows, with flags that tell whether more lie on either side. With 10 rows and items
    // 3 to 6 loaded, first is 2, so there are older ones, and 2 + 4 < 10, so there are newer ones.
    const checkItems = ({ items, navigator, conditions, selection }: History) => {
        const rows = connection.prepare('SELECT CAST(id AS TEXT) AS name, type FROM activityLog WHERE deleted = ? ORDER BY date, id').all(Number(conditions.deleted)) as { name: string; type: string }[];
        const there = rows.filter(({ type }) => conditions.types?.includes(type) ?? true).map(({ name }) => name);
        const first = Math.max(0, there.indexOf(items[0]?.id ?? ''));
        // For an empty list one row is taken all the same, so that it passes just when the table
        // has no matching row either.
        expect(items.map(({ id }) => id)).toEqual(there.slice(first, first + (items.length || 1)));
        expect(navigator).toMatchObject({ hasOlder: first > 0, hasNewer: first + items.length < there.length });
        expect(items.filter(({ selected }) => selected)).toEqual(items.filter(item => selection.items.includes(item)));
        return there.length;
    };
    for (let round = 0; round < 40; round++) {
        const going: unknown[] = [];
        for (let i = 0; i < 15; i++) {
            const done = actions[next(actions.length)]!();
            // Two out of three are left running while the next begins; the third is awaited. So
            // the actions overlap in ever new ways, with some pauses between them.
            if (next(3)) going.push(done);
            else await done;
        }
        await Promise.all(going);
        // The actions are done, but their notices may still be on the way. The check is repeated
        // until both lists agree with the table, and a list that never gets there fails the test.
        await vi.waitFor(() => [history, trash].forEach(checkItems));
    }
    await vi.waitFor(() => {
        // The days of the calendar must add up to the number of matching rows, loaded or not.
        for (const each of [history, trash]) expect([...each.calendar.counters.values()].reduce((sum, count) => sum + count, 0)).toBe(checkItems(each));
        expect(trash.deletedCount).toBe(checkItems(trash));
    });
});
