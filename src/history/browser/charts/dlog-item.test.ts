/*
 * Checks that a data log which can't be drawn gives a sentence in the preview in place of a chart.
 * Each case feeds cut or foreign bytes through the real decoder, then renders the item until the
 * expected words show up.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, expect, test, vi } from 'vitest';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { decodeDlog } from '../../common/dlog/decode-dlog.ts';
import { openHistoryPage } from '../testing/history-page.ts';

const page = openHistoryPage();
const { DlogWaveform } = await import('./dlog-item.tsx');
afterAll(() => page.close());

const HEAD = 'QEL-DLOG\x02\0\0\0\x15\0\0\0';
const COLUMN = '\x05\0\x1e\x01\x01';

test.each([
    ['of another kind', 'QEL', 'no data log'],
    ['cut off in its head', HEAD, 'what was recorded'],
    ['cut off after its head', HEAD + COLUMN, 'before its first values']
])('in place of a chart, a data log that is %s says what is wrong', async (_, content, expected) => {
    class Recording extends DlogWaveform {
        /**
         * Stands in for the main process. The texts hold only ASCII characters, so each becomes
         * one byte and content.length is also the file's length.
         */
        protected override describe = async () => decodeDlog(new TextEncoder().encode(content)) ?? null;
    }
    const message = JSON.stringify({ state: 'success', dataLength: content.length });
    const item = new Recording(activityLogStore, { id: '1', sid: null, oid: '1', date: new Date(0), type: 'instrument/file-download', message, deleted: false });
    expect(item.dlog.length).toBe(0);
    await vi.waitFor(() => expect(renderToStaticMarkup(item.getPreviewElement())).toContain(expected));
    item.dispose();
});
