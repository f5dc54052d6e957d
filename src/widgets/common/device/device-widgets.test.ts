/*
 * Tests how device widgets are loaded, migrated, checked and written for the device. Most cases
 * open a small project in memory through `openPage`, act on its page and compare the stored form,
 * the messages or the fields written. `openWidget` supplies a v3 project with flows unless a test
 * says otherwise, and `writeRecord` turns the output of a widget into readable text. The import of
 * `register-widgets.ts` is there for its effect: without it the type names in the JSON would have
 * no classes.
 */
import { expect, test } from 'vitest';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { migrateProjectType, migrateProjectVersion } from '../../../pages/common/migration/project-migration.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { watchLoadHooks } from '../../../project/common/testing/watch-load-hooks.ts';
import { fromErrorCorrectionWord, toErrorCorrectionWord } from '../qr-symbol.ts';
import '../register-widgets.ts';

/**
 * Shared by the tests of this module and set up before any widget is loaded. The table of old
 * widgets expects it to stay empty after each load.
 */
const keysLeft = watchLoadHooks();

/**
 * Both spreads come last, so a test can replace the size of the widget or switch off flows. The ID
 * `widget` is what later calls of `find` look for.
 */
function openWidget(json: object, general: object = {}) {
    const component = { objID: 'widget', left: 0, top: 0, width: 10, height: 10, ...json };
    return openPage({ components: [component] }, { projectType: 'firmware', general: { projectVersion: 'v3', flowSupport: true, ...general } });
}

// Each row pairs a widget as stored with what it must contain after loading. The rows cover quotes
// that need escaping, escapes that must survive, a `text` that gives way to an existing `data`,
// styles stored as plain names, and defaults that are filled in. The square progress of 30 by 30
// is expected to be vertical.
test.each([
    [{ type: 'Text', text: 'Hello' }, { data: '"Hello"' }],
    [{ type: 'TextWidget', text: 'Say "Hi"' }, { data: '"Say \\"Hi\\""' }],
    [{ type: 'TextWidget', text: 'dropped', data: 'kept' }, { data: 'kept' }],
    [{ type: 'MultilineTextWidget', text: 'two\\nlines' }, { data: '"two\\nlines"' }],
    [{ type: 'ButtonWidget', text: 'Go', disabledStyle: 'grey' }, { data: '"Go"', disabledStyle: { useStyle: 'grey' } }],
    [{ type: 'DisplayDataWidget' }, { refreshRate: '0', style: { useStyle: 'default' } }],
    [{ type: 'Progress', width: 30, height: 30 }, { type: 'Progress', min: '0', max: '100', orientation: 'vertical' }]
])('an old widget %j of a project with flows', (json, expected) => {
    // Compares what would be saved, not the live object, so the row also covers writing.
    const stored = objectToJS(openWidget(json).page.components[0]!);
    expect(stored).toMatchObject(expected);
    // `toMatchObject` ignores additional keys, so a `text` left behind has to be ruled out
    // separately.
    expect(stored).not.toHaveProperty('text');
    expect(keysLeft).toEqual([]);
});

test('the widgets of a project that gets flows show what they did before', () => {
    const components = [
        { type: 'TextWidget', text: 'Say "Hi"' },
        { type: 'ButtonWidget', text: 'Go', data: 'label' },
        { type: 'BarGraphWidget', min: 'low' }
    ];
    // Opened without flow support, so that loading leaves `text` alone and only the migration
    // below can move it.
    const { project, page } = openPage({ components }, { projectType: 'firmware', globalVariables: [] });
    migrateProjectType(project, undefined, true);
    const stored = page.components.map(objectToJS);
    // The text widget has its text turned into an expression. The button already has `data`, so it
    // keeps that and its `text` side by side. The bar graph gets the missing `max` and a refresh
    // rate, while its own `min` stays.
    expect(stored).toMatchObject([{ data: '"Say \\"Hi\\""' }, { text: 'Go', data: 'label' }, { min: 'low', max: '100', refreshRate: '250' }]);
    expect(stored[0]).not.toHaveProperty('text');
});

test('rectangles keep their colours in another version of the project', () => {
    const rectangle = (style: object, invertColors?: boolean) => ({ type: 'RectangleWidget', style, invertColors });
    // Three cases: a colour of its own, nothing but a named style, and a colour of its own with
    // inversion switched on.
    const components = [rectangle({ color: '#112233' }), rectangle({ useStyle: 'default' }), rectangle({ color: '#445566' }, true)];
    const { project, page, store } = openPage({ components }, { projectType: 'firmware', general: { projectVersion: 'v2' } });
    // Read anew at each call, because the migrations and the undo change the same components in
    // place.
    const looks = () => page.components.map(component => objectToJS(component)).map(({ style: { color, backgroundColor, useStyle }, invertColors }) => [color, backgroundColor, useStyle, invertColors]);
    const before = looks();
    migrateProjectVersion(project, 'v3');
    // The first rectangle has its colour moved to the background, #112233 included unchanged. The
    // second has no colour to move and switches to the inverse style. The third was inverted
    // already and stays as it was.
    expect(looks()).toEqual([[undefined, '#112233', before[0]![2], undefined], [undefined, undefined, 'default_inverse', undefined], before[2]]);
    // One undo must restore all three, which holds only while the whole migration is a single
    // step.
    store.undoManager.undo();
    expect(looks()).toEqual(before);
    // Sets the version without migrating, so that the same rectangles can then go the other way,
    // from v3 to v2. There every one of them ends up inverted.
    store.updateObject(project.settings.general, { projectVersion: 'v3' });
    migrateProjectVersion(project, 'v2');
    expect(looks().map(([, , , invertColors]) => invertColors)).toEqual([true, true, true]);
});

test('without flows a text stays as it is', () => {
    expect(objectToJS(openWidget({ type: 'TextWidget', text: 'Say "Hi"' }, { flowSupport: false }).page.components[0]!)).toMatchObject({ text: 'Say "Hi"' });
});

test.each(['firmware', 'qel-gui-lite'])('an editor of a %s project shows the texts of widgets', projectType => {
    const { page } = openPage({ components: [{ type: 'TextWidget', data: '"Hello"', left: 0, top: 0, width: 10, height: 10 }] }, { projectType, flowSupport: true });
    // The empty flow context is enough because a quoted text can be evaluated without looking
    // anything up in it.
    expect(getTextValue({} as FlowContext, page.components[0] as Widget, 'data')).toBe('Hello');
});

test.each([
    ['AppViewWidget', 'data', 'Cycle detected: the page shows itself'],
    ['UserWidgetWidget', 'data', 'Cycle detected in user widget page']
])('a page that a %s shows inside itself is reported', async (type, key, message) => {
    const components = [{ objID: 'widget', type, left: 0, top: 0, width: 10, height: 10, [key]: 'shown' }];
    // The variable `shown` starts out as "Main", the page that holds the widget, and that closes
    // the circle.
    const { check } = openPage({ components }, { projectType: 'firmware', flowSupport: true, globalVariables: [{ name: 'shown', type: 'string', defaultValue: '"Main"' }] });
    expect(await check()).toContain(message);
});

/** What a widget writes behind the common part of its record. Indexes are the names of the properties that they stand for. */
function writeRecord(widget: Widget): string {
    const written: string[] = [];
    // Makes one fake method for each width, which notes the width and the value. A field of the
    // wrong size or in the wrong place therefore changes the resulting string.
    const record = (kind: string) => (value: unknown) => void written.push(`${kind}:${String(value)}`);
    const writer = {
        writeInt8: record('i8'),
        writeUint8: record('u8'),
        writeInt16: record('i16'),
        writeUint16: record('u16'),
        writeUint32: record('u32'),
        writeString: record('text'),
        // Runs the callback at once, so a text behind an offset appears at its own place in the
        // sequence.
        writeObjectOffset: (write: () => void) => write()
    } as unknown as ImageWriter;
    // Gives 9 when no property is named, the name itself when the property is set, and 0 when it
    // is empty. With `selectedButton` set to n the field reads i16:selectedButton, without it
    // i16:0.
    const indexOf = (object: any, name?: string) => (name === undefined ? 9 : object[name] ? name : 0);
    // Every method asked of `assets` is this same function. The records thus show which property
    // an index belongs to, but not which method supplied it.
    const assets = new Proxy({}, { get: () => indexOf }) as unknown as BuildAssets;
    widget.buildFlowWidgetSpecific(assets, writer);
    return written.join(' ');
}

/**
 * Merged over the v3 settings in `openWidget`; rows without it run with flows.
 */
const ofVersion2 = { projectVersion: 'v2', flowSupport: false };

// Pairs of rows for one widget show how the record depends on the project: the refresh rate of
// `DisplayDataWidget` is there in v3 and gone in v2. Margins are given unequal numbers to pin
// their order: top 1, right 2, bottom 3 and left 4 are written as 4, 1, 2, 3. The empty string for
// `YTGraphWidget` means that it writes nothing of its own.
test.each<[object, string, object?]>([
    [{ type: 'DisplayDataWidget', displayOption: 3, refreshRate: '5' }, 'i16:refreshRate u8:3'],
    [{ type: 'DisplayDataWidget', displayOption: 3 }, 'u8:3', ofVersion2],
    [{ type: 'TextWidget', data: 'x', ignoreLuminocity: true }, 'u32:0 u8:1'],
    [{ type: 'TextWidget', text: '20 \\u00B0C' }, 'text:20 °C u8:0', ofVersion2],
    [{ type: 'MultilineTextWidget', firstLineIndent: 7 }, 'u32:0 i16:7 i16:0'],
    [{ type: 'RectangleWidget' }, 'u8:1'],
    [{ type: 'RectangleWidget', ignoreLuminocity: true }, 'u8:2', ofVersion2],
    [{ type: 'BitmapWidget', bitmap: 'Logo' }, 'i16:bitmap'],
    [{ type: 'ButtonWidget', enabled: 'on' }, 'u32:0 i16:enabled i16:disabledStyle'],
    [{ type: 'ToggleButtonWidget', text1: 'a', text2: 'b' }, 'text:a text:b i16:checkedStyle'],
    [{ type: 'ButtonGroupWidget', selectedButton: 'n' }, 'i16:selectedStyle i16:selectedButton'],
    [{ type: 'ButtonGroupWidget', selectedButton: 'n' }, 'i16:selectedStyle i16:0', ofVersion2],
    [{ type: 'YTGraphWidget' }, ''],
    [{ type: 'UpDownWidget', upButtonText: '', min: '1', max: '2' }, 'text:< text: i16:buttonsStyle i16:min i16:max'],
    [
        { type: 'ListGraphWidget', dwellData: 'd', y1Data: 'a', cursorData: 'c' },
        'i16:dwellData i16:y1Data i16:y1Style i16:0 i16:y2Style i16:cursorData i16:cursorStyle'
    ],
    [{ type: 'ProgressWidget', min: '1', max: '2' }, 'i16:min i16:max u8:1 u8:0'],
    [{ type: 'ScrollBarWidget', leftButtonText: '-' }, 'i16:thumbStyle i16:buttonsStyle text:- text:>'],
    [{ type: 'GaugeEmbeddedWidget', min: '0', max: '1' }, 'i16:min i16:max i16:0 i16:0 i16:barStyle i16:valueStyle i16:ticksStyle i16:thresholdStyle'],
    [{ type: 'InputEmbeddedWidget', inputType: 'text', password: true, min: '0', unit: 'V' }, 'u16:257 i16:min i16:0 i16:0 i16:0 u16:9'],
    [{ type: 'InputEmbeddedWidget', inputType: 'number', precision: '1', unit: 'V' }, 'u16:2 i16:0 i16:0 i16:precision i16:unit u16:9'],
    [{ type: 'RollerWidget', text: 't' }, 'i16:0 i16:0 i16:text i16:selectedValueStyle i16:unselectedValueStyle u16:9'],
    [{ type: 'SliderWidget', max: '9' }, 'i16:0 i16:max'],
    [{ type: 'DropDownList', options: 'o' }, 'i16:options'],
    [{ type: 'QRCodeWidget', errorCorrection: 'low' }, 'u16:65280'],
    [{ type: 'QRCodeWidget', errorCorrection: 'high' }, 'u16:64515'],
    [
        { type: 'LineChartEmbeddedWidget', title: 't', yAxisRangeOption: 'fixed', yAxisRangeFrom: 0, margin: { top: 1, right: 2, bottom: 3, left: 4 } },
        'i16:title i16:showTitle i16:0 i16:showXAxis i16:showYAxis i16:showGrid i16:0 i16:0 i16:0 i16:4 i16:1 i16:2 i16:3 i16:marker i16:titleStyle i16:legendStyle i16:xAxisStyle i16:yAxisStyle i16:markerStyle u16:9'
    ],
    [{ type: 'BarGraphWidget', line1Data: 'a', min: '1', max: '2' }, 'i16:textStyle i16:line1Data i16:line1Style i16:0 i16:line2Style i16:min i16:max i16:refreshRate u8:20'],
    [{ type: 'BarGraphWidget', orientation: 'left-right', displayValue: true }, 'i16:textStyle i16:0 i16:line1Style i16:0 i16:line2Style u8:1', ofVersion2]
])('the record of %j is %s', (json, expected, general) => {
    expect(writeRecord(openWidget(json, general).find<Widget>('widget'))).toBe(expected);
});

test('images from before the error correction was written mean "medium", whatever follows there', () => {
    // Only the first value was made by `toErrorCorrectionWord`; a plain number and a missing word
    // both have to fall back.
    expect([toErrorCorrectionWord('low'), 30, undefined].map(fromErrorCorrectionWord)).toEqual(['low', 'medium', 'medium']);
});

test('checks tell which characters of a fixed text its font lacks', async () => {
    // A literal with two characters lacking, a translated text, the name of a variable, and a
    // literal that the font covers completely.
    const components = ['"Grüß Gott"', 'T"bye"', 'greeting', '"Gott"'].map(data => ({ type: 'TextWidget', data, width: 10, height: 10, style: { font: 'Small' } }));
    // The list box has its fixed texts inside an array. The second widget checks its button texts
    // against `buttonsStyle`, not `style`.
    const others = [{ type: 'DropDownListWidget', options: '["Bo", "Tě"]' }, { type: 'UpDownWidget', data: 'greeting', downButtonText: 'ť', upButtonText: 'B', buttonsStyle: { font: 'Small' } }];
    // Ten code units cover B, G, T, o, t, h, d, r and the space, with `t` and the others enough
    // for "Gott" but not for ü, ß, ě or ť.
    const glyphs = [...'BGTot hdr'].map(character => ({ encoding: character.charCodeAt(0), x: 0, y: 0, width: 0, height: 0, dx: 5 }));
    // The English translation is covered, the Czech one lacks ě, so a warning proves that all
    // languages are looked at.
    const texts = { languages: [{ languageID: 'en' }, { languageID: 'cs' }], resources: [{ resourceID: 'bye', translations: [{ languageID: 'en', text: 'Bo' }, { languageID: 'cs', text: 'Běh' }] }] };
    // Contains ü, which must not be reported: the content of a variable can change and isn't a
    // fixed text.
    const globalVariables = [{ name: 'greeting', type: 'string', defaultValue: '"ü"' }];
    const { check } = openPage({ components: [...components, ...others.map(widget => ({ width: 10, height: 10, style: { font: 'Small' }, ...widget }))] }, { projectType: 'firmware', general: { projectVersion: 'v3', flowSupport: true }, fonts: [{ name: 'Small', bpp: 1, glyphs }], texts, globalVariables });
    // The filter drops messages on other subjects. Four warnings remain, in the order of the
    // widgets, with ü and ß joined in one; `greeting` and "Gott" add none.
    expect((await check()).filter(text => text.startsWith('The font'))).toEqual(['"ü", "ß"', '"ě"', '"ě"', '"ť"'].map(characters => `The font "Small" has no ${characters}`));
});
