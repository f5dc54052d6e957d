/*
 * Opens a page with one widget stored in an older form, writes the loaded widget back to plain
 * data, and compares that with the present form. So each case goes through the load hooks that
 * documents go through, and a case needs to name just the keys it is about.
 */
import { expect, test } from 'vitest';
import { openPage } from '../../pages/common/testing/open-page.ts';
import { objectToJS } from '../../project/common/file/object-writer.ts';
import { watchLoadHooks } from '../../project/common/testing/watch-load-hooks.ts';
import './register-widgets.ts';

const keysLeft = watchLoadHooks();

test.each([
    [{ type: 'Text', text: 'Hi' }, { type: 'TextDashboardWidget', data: '"Hi"' }],
    [{ type: 'Text', text: 'Say "Hi"' }, { data: '"Say \\"Hi\\""' }],
    [{ type: 'Text', text: 'two\\nlines' }, { data: '"two\\nlines"' }],
    [{ type: 'Text', text: 'C:\\temp\\x' }, { data: '"C:\\\\temp\\\\x"' }],
    [{ type: 'ButtonWidget', text: 'Go', data: 'label' }, { type: 'ButtonDashboardWidget', data: 'label' }],
    [{ type: 'Progress', width: 30, height: 100 }, { type: 'ProgressDashboardWidget', min: '0', max: '100', orientation: 'vertical' }],
    [{ type: 'SliderDashboardWidget', min: '5', max: '9' }, { step: '1', viewMin: '5', viewMax: '9' }],
    [{ type: 'Container' }, { type: 'Container', layout: 'static' }],
    [{ type: 'LayoutView', layout: 'Reading' }, { type: 'UserWidgetWidget', userWidgetPageName: 'Reading' }],
    [{ type: 'GaugeWidget', minRange: 0, maxRange: 5 }, { minRange: '0', maxRange: '5' }],
    [{ type: 'TabulatorWidget', layout: 'fitData' }, { options: { layout: 'fitData', headerVisible: true, movableColumns: true, autoColumns: true } }],
    [
        { type: 'LineChartWidget', data: 'measuredVoltage', maxPoints: 7 },
        { maxPoints: '7', xValue: 'Date.now()', xAxisRangeOption: 'floating', showGrid: true, lines: [{ label: '"Measured voltage"', value: 'measuredVoltage', visible: 'true' }] }
    ]
])('an old widget %j is brought up to date', (json, expected) => {
    // The keys of a case come last and win over the common ones. That is how the progress bar gets
    // 30 by 100, from which its vertical orientation follows.
    const { page } = openPage({ components: [{ objID: 'old', left: 0, top: 0, width: 10, height: 10, ...json }] });
    const stored = objectToJS(page.components[0]!);
    // Further keys are allowed here, so a text left behind would go unnoticed without the next
    // check.
    expect(stored).toMatchObject(expected);
    expect(stored).not.toHaveProperty('text');
    expect(keysLeft).toEqual([]);
});
