/*
 * Follows project JSON from its older forms, through loading, to what the loaded objects answer.
 * Most tests share one helper that puts the JSON into a new store and reads the project back; the
 * conversion table and the colour order are tested on plain values without a store. A list from
 * the load hook watcher is created once, before the tests run, and the tests of general and build
 * settings end by expecting it to be empty. Two tests also save a project, so that they cover the
 * written text as well as the objects in memory.
 */
import { describe, expect, test, vi } from 'vitest';
import type { JsonObject } from '../model/class-info.ts';
import { isPropertyDisabled } from '../model/property-flags.ts';
import { ProjectStore } from '../store/project-store.ts';
import { watchLoadHooks } from '../testing/watch-load-hooks.ts';
import { buildColors } from './build-colors.ts';
import { convertOldProject } from './project-conversions.ts';
import { getJSON, loadProject } from '../store/project-text.ts';
import { RuntimeType } from './project-types.ts';
import type { Project } from './project.ts';
import type { General } from './settings/general.ts';
import { getProjectStore } from '../store/get-project-store.ts';

function open(json: JsonObject): Project {
    const store = ProjectStore.create({ type: 'project-editor' });
    // The spread comes last and is one level deep: a test that passes `settings` replaces the
    // default `general` and `build` together, which is why several calls below write `build: {}`
    // again.
    store.setProject(loadProject(store, { settings: { general: {}, build: {} }, ...json }), undefined);
    return store.project!;
}

const keysLeft = watchLoadHooks();

const openGeneral = (general: JsonObject) => open({ settings: { general, build: {} } }).settings.general;

describe('old forms of a project', () => {
    // Expected styles carry a `childStyles` list even when it is empty. `more` is spread last, so
    // a row can replace that list with one that has entries.
    const style = (name: string, more = {}) => ({ name, childStyles: [], ...more });
    // Each row holds a title, the old JSON and what it must become. In the second row the two
    // `mode` variables have different lists, so the first yields the enum `Mode` and the second
    // `Mode0`, with members numbered from 0; `Other` is not a list and stays as the name of an
    // enum. In the row on inheritance `b` moves below `a` and keeps its own child `e`, while `c`,
    // whose parent doesn't exist, and `d`, which names itself, stay at the top with `useStyle`.
    const forms: [string, JsonObject, JsonObject][] = [
        [
            'LVGL without themes',
            { settings: { general: { projectType: 'lvgl' } }, styles: [], texts: {} },
            {
                settings: { general: { projectType: 'lvgl' } },
                themesVersion: 1,
                themes: [{ name: 'Default' }],
                colors: [],
                lvglGroups: { groups: [] }
            }
        ],
        [
            'data, and lists of items in variables',
            { data: [{ name: 'mode', enumItems: '["a", "b"]' }, { name: 'mode', enumItems: '["c"]' }, { name: 'x', enumItems: 'Other' }] },
            {
                variables: {
                    globalVariables: [
                        { name: 'mode', enum: 'Mode' },
                        { name: 'mode', enum: 'Mode0' },
                        { name: 'x', enum: 'Other' }
                    ],
                    structures: [],
                    enums: [
                        { name: 'Mode', members: [{ name: 'a', value: 0 }, { name: 'b', value: 1 }] },
                        { name: 'Mode0', members: [{ name: 'c', value: 0 }] }
                    ]
                }
            }
        ],
        [
            'a gui with pages of both kinds',
            {
                gui: {
                    objID: 'not that of the project',
                    pages: [{ name: 'A' }, { name: 'B', isUsedAsCustomWidget: true }, { name: 'C', isUsedAsUserWidget: true }]
                }
            },
            { userPages: [{ name: 'A' }], userWidgets: [{ name: 'B', isUsedAsCustomWidget: true }, { name: 'C', isUsedAsUserWidget: true }] }
        ],
        [
            'styles that inherit, some of them from nothing or from each other',
            {
                styles: [
                    { name: 'b', inheritFrom: 'a', childStyles: [{ name: 'e' }] },
                    { name: 'a' },
                    { name: 'c', inheritFrom: 'x' },
                    { name: 'd', inheritFrom: 'd' }
                ]
            },
            { styles: [style('a', { childStyles: [style('b', { childStyles: [{ name: 'e' }] })] }), style('c', { useStyle: 'x' }), style('d', { useStyle: 'd' })] }
        ],
        [
            'one style sheet for all, with a rule that no style can take',
            {
                settings: { general: { css: '/* a */ .a, b { color: red; background: url("x;y") } .a span { top: 0 } @media print { a { } }' } },
                styles: [{ name: 'a', css: 'left: 0;' }]
            },
            {
                settings: { general: { css: '@media print { a { } }' } },
                styles: [
                    style('a', { css: 'left: 0;\ncolor: red;\nbackground: url("x;y");\n\nspan { top: 0;\n }' }),
                    style('b', { css: 'color: red;\nbackground: url("x;y");\n' })
                ]
            }
        ]
    ];
    test.each(forms)('%s', (_, old, expected) => {
        // The conversion changes its argument in place, so the result is looked up in `old`
        // itself.
        convertOldProject(old);
        expect(old).toEqual(expected);
        // Converting what is up to date changes nothing.
        const again = structuredClone(old);
        convertOldProject(again);
        expect(again).toEqual(expected);
    });

    test('a style sheet that cannot be read stays in the file', () => {
        // Keeps error output for the broken sheet out of the test log; whether anything is logged
        // is not checked.
        vi.spyOn(console, 'error').mockImplementation(() => {});
        const json = { settings: { general: { css: 'a { color' } } };
        // Compares the saved text, not just the loaded object: the unclosed rule has to come back
        // character for character.
        expect(JSON.parse(getJSON(getProjectStore(open(json)))).settings.general.css).toBe('a { color');
    });
});

test('general settings name what older files leave open', () => {
    // The second object of a row names just the fields to compare, so a row says nothing about the
    // rest. A lone `masterProject` makes the type `resource`, LVGL `8.3` is raised to `8.4.0` and
    // `9.0` to `9.2.2`, and in the last row the older `colorFormat` wins over the
    // `bitmapColorFormat` beside it.
    const forms: [JsonObject, JsonObject][] = [
        [
            {},
            {
                projectType: 'firmware',
                projectVersion: 'v3',
                displayWidth: 480,
                displayHeight: 272,
                colorBpp: '16',
                bitmapColorFormat: 'BGR',
                commandsProtocol: 'SCPI',
                hiddenWidgetLines: 'dimmed',
                dimmedLinesOpacity: '20'
            }
        ],
        [{ masterProject: 'm' }, { projectType: 'resource', displayWidth: undefined }],
        [{ namespace: 'n' }, { projectType: 'firmware-module' }],
        [{ projectVersion: 'v1' }, { projectType: 'firmware', projectVersion: 'v1' }],
        [{ projectType: 'master', flowSupport: true }, { projectType: 'firmware', bitmapColorFormat: 'RGB' }],
        [{ projectType: 'lvgl', lvglVersion: '8.3' }, { lvglVersion: '8.4.0', bitmapColorFormat: 'BGR' }],
        [{ projectType: 'lvgl', lvglVersion: '9.0' }, { lvglVersion: '9.2.2' }],
        [{ colorFormat: 'RGB', bitmapColorFormat: 'BGR', scpiDocFolder: 'd' }, { bitmapColorFormat: 'RGB', commandsDocFolder: 'd' }]
    ];
    for (const [json, expected] of forms) {
        const general = openGeneral(json);
        // `Object.entries` keeps keys whose value is undefined, so the row with `displayWidth:
        // undefined` really checks that no width was filled in. The second argument of `expect`
        // puts the field's name into a failure.
        for (const [name, value] of Object.entries(expected)) expect(general[name as keyof typeof general], name).toBe(value);
    }
    expect(keysLeft).toEqual([]);
});

test('build settings take over where fonts were kept', () => {
    const { build } = open({ settings: { general: {}, build: { fontsAreStoredInFilesystem: true, fontsFilesystemPath: 'A:' } } }).settings;
    // The old flag affects fonts alone: images get the default `source`, and the old path moves to
    // `fileSystemPath`.
    expect([build.fontExportMode, build.imageExportMode, build.fileSystemPath]).toEqual(['binary', 'source', 'A:']);
    // Switching back to `source` shows that the old flag is gone after the first load. If it were
    // saved again, the load hook would set the mode to `binary` once more.
    getProjectStore(build).updateObject(build, { fontExportMode: 'source' });
    const again = open(JSON.parse(getJSON(getProjectStore(build))));
    expect(again.settings.build.fontExportMode).toBe('source');
    expect(keysLeft).toEqual([]);
});

test('what project types answer', () => {
    // `kinds` lists the flags that must be true, in alphabetical order because the names found are
    // sorted before they are joined. Flow support changes the runtime of `firmware` and
    // `qel-gui-lite` from WASM to NONE when it is off; the other rows expect the same runtime
    // either way.
    const rows: [type: string, id: number, withFlows: RuntimeType, withoutFlows: RuntimeType, native: string, kinds: string][] = [
        ['firmware', 1, RuntimeType.WASM, RuntimeType.NONE, 'date', 'isFirmware'],
        ['firmware-module', 2, RuntimeType.NONE, RuntimeType.NONE, 'date', 'isFirmware isFirmwareModule'],
        ['resource', 3, RuntimeType.NONE, RuntimeType.NONE, '', 'isFirmware isResource'],
        ['applet', 4, RuntimeType.REMOTE, RuntimeType.REMOTE, '', 'isApplet isFirmware'],
        ['dashboard', 5, RuntimeType.WASM, RuntimeType.WASM, '', 'isDashboard'],
        ['lvgl', 6, RuntimeType.WASM, RuntimeType.WASM, 'enum:Mode', 'isLVGL'],
        ['zidi', 7, RuntimeType.NONE, RuntimeType.NONE, '', 'isZIDI'],
        ['qel-gui-lite', 8, RuntimeType.WASM, RuntimeType.NONE, 'date', 'isFirmware isQelFlowLite isQelGuiLite'],
        ['undefined', -1, RuntimeType.NONE, RuntimeType.NONE, '', '']
    ];
    for (const [projectType, id, withFlows, withoutFlows, native, kinds] of rows) {
        // Opens a separate project for each value of `flowSupport`, since the traits are derived
        // from the settings of the project that was loaded.
        const traitsWith = (flowSupport: boolean) => open({ settings: { general: { projectType, flowSupport }, build: {} } }).projectTypeTraits;
        const traits = traitsWith(true);
        // Looks at the own enumerable properties of the traits, so a new flag that is true makes a
        // row fail until `kinds` names it. `hasDisplaySizeProperty` is left out because it tells
        // of a setting and not of a kind of project.
        const names = Object.entries(traits).filter(([name, value]) => value === true && name !== 'hasDisplaySizeProperty');
        // The type is part of the compared array so that a failure shows which row it belongs to.
        expect([projectType, traits.id, names.map(([name]) => name).sort().join(' ')]).toEqual([projectType, id, kinds]);
        expect([traits.runtimeType, traitsWith(false).runtimeType]).toEqual([withFlows, withoutFlows]);
        expect(traits.isVariableTypeSupportedAsNative(native)).toBe(native !== '');
    }
    // The table shows that LVGL takes an enum as native; this adds that it refuses `date`, which
    // firmware accepts.
    expect(open({ settings: { general: { projectType: 'lvgl' }, build: {} } }).projectTypeTraits.isVariableTypeSupportedAsNative('date')).toBe(false);
});

test('settings that do not apply to a project are disabled', () => {
    // Returns the disabled names in the order in which they were passed, so the expected arrays
    // below must follow the order of `names`.
    const disabledIn = (json: JsonObject, ...names: string[]) => {
        const general = openGeneral(json);
        return names.filter(name =>
            isPropertyDisabled(general, (general.constructor as typeof General).classInfo.properties.find(info => info.name === name)!)
        );
    };
    const names = ['masterProject', 'displayWidth', 'lvglVersion', 'colorBpp', 'dimmedLinesOpacity', 'title', 'projectVersion'];
    // The two projects complement each other: each of the seven names is disabled in at least one
    // of them, and `lvglVersion` is the one disabled in both.
    expect(disabledIn({ projectType: 'dashboard' }, ...names)).toEqual(['masterProject', 'displayWidth', 'lvglVersion', 'colorBpp', 'projectVersion']);
    expect(disabledIn({ projectType: 'firmware', projectVersion: 'v2' }, ...names)).toEqual(['lvglVersion', 'dimmedLinesOpacity', 'title']);
});

test('a reference can lead into any list of the project', () => {
    const keys = { name: 'Keys' };
    const { name } = open({ lvglGroups: { groups: [keys, { name: 'Twice' }, { name: 'Twice' }] } })._assets.maps;
    // The two groups called `Twice` are missing from the answer: a name that several objects share
    // is not offered. `toEqual` ignores classes, so loaded objects can be compared with the plain
    // `keys`.
    expect(name.getAllObjectsOfType('lvglGroups/groups')).toEqual([{ name: 'Keys', object: keys }]);
    // A lookup gives a list of matches, and undefined instead of an empty list when nothing has
    // the name.
    expect([name.find('lvglGroups/groups', 'Keys'), name.find('scpi/enums', 'Keys')]).toEqual([[keys], undefined]);
});

test('colours are built at their ids, and the others fill the gaps', () => {
    const [a, b, c, far] = [{ id: 2 }, {}, {}, { id: 3 }];
    // `a` has id 2 and lands at index 2; `b` and `c` have no id and take the free places 0 and 1
    // in their order.
    expect(buildColors([a, b, c])).toEqual([b, c, a]);
    // Id 3 needs four places, and no colour without an id is there to fill 0 to 2, so the same
    // colour is repeated in them.
    expect(buildColors([far])).toEqual([far, far, far, far]);
});
