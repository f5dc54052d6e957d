/*
 * Tests what waveform charts do at their limits: an absurd number of axis lines, a flat range of
 * values, a unit stored under another name, and samples that are read more slowly than they grow.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { newAxesLines } from '../../../charts/common/new-axes-lines.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import type { WaveformDefinition } from '../../common/waveform-definition.ts';
import { openHistoryPage } from '../testing/history-page.ts';

const page = openHistoryPage();
// doMock affects only imports that run after it, so the modules under test are imported below with
// await. The fixed width spares the test from measuring text.
vi.doMock('../../../charts/browser/axes/text-width.ts', () => ({ labelWidth: () => 10 }));
const { Waveform } = await import('./waveform-item.tsx');
const { WaveformAxisModel } = await import('./waveform-axes.ts');
const { isSameDefinition, waveformValues, withWaveformValues } = await import('./waveform-dialog.tsx');
const { RemoteSamples } = await import('../../../charts/browser/lines/remote-samples.ts');
const { OpenedSamples } = await import('./opened-samples.ts');
afterAll(() => page.close());

test('a chart from elsewhere that asks for billions of lines has no more than can be told apart', () => {
    // A billion divisions each way would mean billions of ticks if they were taken literally. The
    // test needs only an upper bound, not an exact count.
    const divisions = { horizontal: 1e9, vertical: 1e9 };
    const axesLines = { ...newAxesLines(), type: 'fixed', majorSubdivision: divisions, minorSubdivision: divisions };
    const message = JSON.stringify({ viewOptions: { axesLines } });
    const item = new Waveform(activityLogStore, { id: '1', sid: null, oid: '1', date: new Date(0), type: 'instrument/file-download', message, deleted: false });
    expect(item.createChartsController('preview').xAxisController.ticks.length).toBeLessThan(200_000);
    item.dispose();
});

/**
 * The unit is deliberately given as volt, while the dialog offers it as voltage.
 */
const DEFINITION: WaveformDefinition = { samplingRate: 1, format: 1, unitName: 'volt', offset: 0, scale: 1 };

test.each([[0, 10, -0.5, 10.5], [2, 2, 2, 2]])('values from %d to %d have an axis from %d to %d', (min, max, from, to) => {
    const { minValue, maxValue } = new WaveformAxisModel({ range: { min, max }, yDivision: undefined, waveformDefinition: DEFINITION });
    expect([minValue, maxValue]).toEqual([from, to]);
});

test('a definition that the user confirms names its unit as it is offered, and keeps what he can not see', () => {
    // The label and the cached values have no field in the dialog, so they must come through from
    // the stored definition.
    const stored = { ...DEFINITION, label: 'U', cachedMinValue: 1, cachedMaxValue: 3 };
    const confirmed = withWaveformValues(stored, waveformValues(stored));
    expect(confirmed).toEqual({ ...stored, unitName: 'voltage' });
    // The stored definition differs from its own dialog values just by the unit's name, so
    // confirming it once stores it. After that the two agree.
    expect([stored, confirmed].map(definition => isSameDefinition(definition, waveformValues(definition)))).toEqual([false, true]);
});

test('a chart that grows faster than its samples are read shows the newest that have come', async () => {
    // Every call of open leaves its resolver here, so the test decides in which order the answers
    // come, and the length of the list is the number of requests.
    const come: ((length: number) => void)[] = [];
    vi.spyOn(RemoteSamples, 'open').mockImplementation(() => new Promise(resolve => come.push(length => resolve({ length } as never))));
    let length = 0;
    const samples = new OpenedSamples(() => ({ kind: 'growing', address: String(length), description: { format: 1, offset: 0, scale: 1 } }));
    // The loop assigns the outer variable that the place is made from. Lengths 1 and 2 are asked
    // for; at 3 and 4 two requests are already open, so the samples only note that they are
    // behind.
    for (length of [1, 2, 3, 4]) expect(samples.value).toBeUndefined();
    // The newest is asked for as soon as one of two answers is there.
    for (const [answer, asked, shown] of [[2, 3, 2], [1, 3, 2], [3, 3, 4]] as const) {
        // Answer 2 is shown and sets off the third request, which is for length 4. Answer 1 is
        // older than what is shown and changes nothing. Answer 3 then brings length 4.
        come[answer - 1]!(answer === 3 ? 4 : answer);
        // A timer runs after all pending promise callbacks, so the answer has been dealt with by
        // then.
        await new Promise(resolve => setTimeout(resolve));
        expect([come.length, samples.value?.length]).toEqual([asked, shown]);
    }
});
