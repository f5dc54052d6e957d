/*
 * Checks what the list shows for files in various states of transfer, and which actions it offers.
 * Each case goes from a type and a message through a row of the history to an item, which is
 * rendered to static markup and reduced to plain text and button titles. The page has to be open
 * before the modules of the history are loaded, which is why those come by dynamic import.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, expect, test } from 'vitest';
import { activityLogStore } from '../../common/activity-log-store.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { openHistoryPage } from '../testing/history-page.ts';
import type { FileHistoryItem } from './file-item.tsx';

const page = openHistoryPage();
const items = await import('../model/history-items.ts');
// Loaded for its effect: it registers the types of files with history-items. The import of the
// same module above is of a type only and loads nothing.
await import('./file-item.tsx');

afterAll(() => page.close());

function create(type: string, message: object): FileHistoryItem {
    // The message is stored as JSON text, as in a real row. Months count from zero, so the date is
    // 31 May 2024.
    const row = { id: '1', sid: null, oid: '1', date: new Date(2024, 4, 31), type: `instrument/${type}`, message: JSON.stringify(message), deleted: false };
    return items.createHistoryItem(activityLogStore, row) as FileHistoryItem;
}

/**
 * An empty object can stand in for the store, because static rendering runs neither click handlers
 * nor effects.
 */
const draw = (item: FileHistoryItem) => renderToStaticMarkup(item.getListItemElement({} as HistoryAppStore, 'chat'));

/** What an item tells beside its date, and what can be done with it. */
function read(item: FileHistoryItem): { text: string; actions: string[] } {
    const markup = draw(item).replace(/<div class="item-head">.*?<\/div>/, '');
    const actions = [...markup.matchAll(/<button[^>]*title="([^"]*)"/g)].map(([, title]) => title!);
    // The order matters: buttons and untranslated spans go first, together with their content;
    // closing divs become bars before the other tags vanish, or the borders between blocks would
    // be lost. Runs of bars from nested divs then shrink to one, and the last is cut off.
    const text = markup
        .replace(/<button.*?<\/button>|<span[^>]*translate="no">.*?<\/span>/g, '')
        .replace(/<\/div>/g, '|')
        .replace(/<[^>]*>/g, '')
        .replace(/\|+/g, '|')
        .replace(/\|$/, '');
    return { text, actions };
}

const png = { ext: 'png', mime: 'image/png' };
const NOTES = ['Add note', 'Add audio note'];

// A bar stands where a div closes, so "Failed!Too long" has none: the error's div only opens
// there. The speed of 1000 gives 1000 × 8 / 1024 = 7.8 Kb/s, and a missing one counts as 0. The
// sizes come from dataLength, as the rows carry no data.
test.each([
    ['file-download', { state: 'progress', dataLength: 4200, expectedDataLength: 10_000, transferSpeed: 1000 }, 'Receiving file ...|42% (4200 of 10000) 7.8 Kb/s', []],
    ['file-download', { state: 'progress', dataLength: 4200 }, 'Receiving file ...|4200 bytes', []],
    ['file-upload', { state: 'progress', dataLength: 1, expectedDataLength: 2 }, 'Sending file ...|50% (1 of 2) 0 b/s', ['Abort file transfer']],
    ['file-upload', {}, 'Sending file ...', []],
    ['file-download', { state: 'error', error: 'Too long' }, 'Failed!Too long', []],
    ['file-download', { state: 'timeout' }, 'Timeout!', []],
    ['file-download', { state: 'success', dataLength: 2048, fileType: png }, 'image/png, 2 KB', ['Save file', 'Copy to clipboard', ...NOTES]],
    // The browser would run it: it is no picture here.
    ['file-attachment', { state: 'success', dataLength: 5, fileType: { ext: 'svg', mime: 'image/svg+xml' } }, 'image/svg+xml, 5 B', ['Save file', ...NOTES]],
    ['file-attachment', { state: 'success', dataLength: 5, fileType: { mime: 'image/x, image/svg+xml' } }, 'image/x, image/svg+xml, 5 B', ['Save file', ...NOTES]],
    ['file-download', { state: 'success', dataLength: 5 }, 'unknown, 5 B', []],
    ['received', { state: 'success', dataLength: 5, fileType: 'CSV' }, 'text/csv, 5 B', ['Save file', 'Copy to clipboard', ...NOTES]],
    [
        'file-upload',
        { state: 'success', dataLength: 5, fileType: 'text/x-python', sourceFilePath: '/home/me/a.py', destinationFilePath: '/Scripts/a.py' },
        '/home/me/a.py/Scripts/a.py|text/x-python, 5 B',
        ['Save file', 'Copy to clipboard', ...NOTES]
    ],
    ['file-upload', { state: 'success', dataLength: 5, fileType: 'text/x-python', destinationFilePath: '/Scripts/a.py' }, 'text/x-python, 5 B', ['Save file', 'Copy to clipboard', ...NOTES]],
    [
        'file-download',
        { state: 'success', dataLength: 5, fileType: { mime: 'application/octet-stream' }, description: 'CH1\nSampling rate: 2500000 S, Preamble:1,2,3' },
        'application/octet-stream, 5 B|CH1\nSampling rate: 2.5 MS/s|Preamble:1, 2, 3',
        ['Save file', ...NOTES]
    ]
])('%s with %j', (type, message, text, actions) => expect(read(create(type, message))).toEqual({ text, actions }));
