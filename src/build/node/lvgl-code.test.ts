/*
 * Builds LVGL projects with the real build command and checks the C code that comes out, mostly by
 * letting compilers read it against the LVGL headers of a version. `build` writes a project into a
 * shared temporary folder, runs the command and returns the generated files as text; `compile`
 * returns what the compilers say, where an empty string means that they accept the code. Console
 * output is caught in `lines`, which tests read for messages. The last tests start from the
 * project templates and go without `build`, because the files described there are what they check.
 */
import { spawnSync } from 'node:child_process';
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import '../../actions/common/actions-part.ts';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { CF_RGB565A8, CF_TRUE_COLOR_ALPHA } from '../../lvgl/common/constants/enumerations.ts';
import { findCompilers, getHeaderOptions, runCompiler } from '../../lvgl/node/testing/lvgl-header.ts';
import { LVGL_VERSIONS, type LvglVersion } from '../../project/common/project/settings/lvgl-version.ts';
import '../../widgets/common/widgets-part.ts';
import { convertHere } from '../../assets/node/fonts/convert-lvgl-font.ts';
import { provideLvglConverter } from '../../assets/common/fonts/lvgl/convert.ts';
import { buildCommands } from './cli.ts';
import { describeAllWidgets, getBitmapFormats } from './testing/all-widgets.ts';

const EXAMPLE = join(import.meta.dirname, '../../../resources/projects/examples/LVGL/Thermostat');

/**
 * Makes the markers that the build replaces with generated code. The backslash keeps `${` as text
 * in the template literal.
 */
const sections = (...names: string[]) => names.map(name => `//\${brivon ${name}}\n`).join('\n');
/**
 * A minimal set of templates that spreads the sections over files, so that a declaration missing
 * from the headers shows up when `screens.c` or `styles.c` is compiled.
 */
const FILES = {
    'ui.h': '#pragma once\n#include "lvgl.h"\n#include "engine.h"\n',
    'screens.h': `#pragma once\n${sections('LVGL_STYLES_DECL', 'LVGL_SCREENS_DECL', 'LVGL_IMAGES_DECL', 'LVGL_FONTS_DECL', 'FLOW_ENUMS', 'LVGL_VARS_DECL', 'LVGL_ACTIONS_DECL')}`,
    'screens.c': `#include "ui.h"\n#include "screens.h"\n${sections('LVGL_SCREENS_DEF', 'LVGL_IMAGES_DEF', 'LVGL_NATIVE_VARS_TABLE_DEF', 'LVGL_ACTIONS_ARRAY_DEF')}`,
    'styles.c': sections('LVGL_STYLES_DEF')
};

provideLvglConverter(convertHere);

let folder: string;
/**
 * Emptied before each run of the command, not after, so a test can still read the messages when
 * its build is over or has failed.
 */
const lines: string[] = [];
beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'lvgl-'));
    vi.spyOn(console, 'log').mockImplementation(line => void lines.push(String(line)));
});
afterAll(() => rm(folder, { recursive: true }));

/**
 * Changes the project that it is given. Tests therefore pass a freshly made one.
 */
async function build(project: any): Promise<Record<string, string>> {
    lines.length = 0;
    // The test's own build settings, such as `imageExportMode`, survive the spread; these four are
    // the same for everyone.
    project.settings.build = { ...project.settings.build, generateSourceCodeForQelFramework: false, destinationFolder: 'out', files: Object.entries(FILES).map(([fileName, template]) => ({ fileName, template })) };
    await writeFile(join(folder, 'a.qel-project'), JSON.stringify(project));
    await buildCommands[0]!.run(join(folder, 'a.qel-project'));
    // Messages of the checks begin with "check: error:" and don't count here, so a build that the
    // checks complain about still passes.
    expect(lines.filter(line => line.startsWith('error'))).toEqual([]);
    const read = async (name: string) => [name, await readFile(join(folder, 'out', name), 'utf8')];
    const files: Record<string, string> = Object.fromEntries(await Promise.all(Object.keys(FILES).map(read)));
    // Files such as `ui_font_digits.c` have no template: the build adds them by itself, so they
    // are found by name.
    for (const name of await readdir(join(folder, 'out'))) if (/^ui_.*c$/.test(name)) files[name] = await readFile(join(folder, 'out', name), 'utf8');
    // `ui.h` includes this file in any case; it stays empty when the project has no flows.
    await writeFile(join(folder, 'out/engine.h'), project.settings.general.flowSupport ? '#include "qel-flow.h"\n' : '');
    return files;
}

const compilers = findCompilers();

/** What compilers say about the files. */
function compile(version: LvglVersion, cwd: string, files: readonly string[], language = ['-std=c99', '-pedantic']): string {
    const flowEngine = join(import.meta.dirname, '../../device-engine');
    // Only the syntax and types are checked and nothing is linked, so functions that are declared
    // but defined nowhere do no harm. `-Werror` isn't needed, as any warning makes the result
    // differ from an empty string.
    const options = [...language, '-Wall', '-Wextra', '-I.', `-I${flowEngine}`, ...getHeaderOptions(version), '-DLV_USE_LOTTIE=1', '-fsyntax-only', ...files];
    return compilers.map(compiler => runCompiler(compiler, options, cwd).stderr).join('');
}

/**
 * Parsed anew for each test, because both the test and `build` write into the object.
 */
const readExample = async () => JSON.parse(await readFile(join(EXAMPLE, 'Thermostat.qel-project'), 'utf8'));

test.each(LVGL_VERSIONS)('the code for the screens of the example compiles: LVGL %s', async lvglVersion => {
    await cp(EXAMPLE, folder, { recursive: true });
    const project = await readExample();
    project.settings.general.lvglVersion = lvglVersion;
    await build(project);
    expect(compile(lvglVersion, join(folder, 'out'), ['screens.c', 'styles.c'])).toBe('');
});

test.each(LVGL_VERSIONS.flatMap(version => [true, false].map(hasFlows => [version, hasFlows] as const)))('all widgets: LVGL %s, with flows: %s', async (version, hasFlows) => {
    const files = Object.keys(await build(describeAllWidgets(hasFlows, version))).filter(name => name.endsWith('.c'));
    // `screens.c` and `styles.c`, and one file for each bitmap format that the version knows.
    expect(files.length).toBe(2 + getBitmapFormats(version).length);
    expect(compile(version, join(folder, 'out'), files)).toBe('');
});

test.each(LVGL_VERSIONS)('a light in a user widget needs nothing that only others bring: LVGL %s', async version => {
    const project = describeAllWidgets(false, version);
    // Leaves pages with widgets of one type. 'Led' keeps `LVGLLedWidget`, and 'UserWidget' keeps
    // `LVGLUserWidgetWidget`.
    const keep = (pages: object[], kind: string) =>
        pages.map(page => ({ ...page, components: (page as { components: { type: string }[] }).components.filter(({ type }) => type === `LVGL${kind}Widget`) }));
    // The light is now the only widget besides its user widget, so a declaration that the code
    // usually gets thanks to some other widget would be missed by the compiler.
    await build({ ...project, userPages: keep(project.userPages, 'UserWidget'), userWidgets: keep(project.userWidgets, 'Led') });
    expect(compile(version, join(folder, 'out'), ['screens.c'])).toBe('');
});

test('an action without flows finds in its variable what the user has just chosen', async () => {
    const project = describeAllWidgets(false, '9.2.2');
    const [main] = project.userPages;
    const chosen = { checkedState: 'isOn', checkedStateType: 'expression', eventHandlers: [{ eventName: 'VALUE_CHANGED', handlerType: 'action', action: project.actions[0]!.name }] };
    const files = await build({ ...project, lvglGroups: { groups: [] }, userWidgets: [], userPages: [{ ...main!, components: [{ type: 'LVGLSwitchWidget', ...chosen }] }] });
    // LVGL calls handlers in the order in which they were added. The one for all events has to
    // come first, so that the variable is up to date when the action runs. The lookahead picks the
    // names that are followed by another argument.
    expect(files['screens.c']!.match(/LV_EVENT_(ALL|VALUE_CHANGED)(?=, )/g)).toEqual(['LV_EVENT_ALL', 'LV_EVENT_VALUE_CHANGED']);
});

test.each([['8.4.0', 'LV_BTNMATRIX_CTRL_'], ['9.2.2', 'LV_BUTTONMATRIX_CTRL_']])('the code calls buttons and arrows by the names that LVGL %s has for them', async (lvglVersion, control) => {
    // The new line takes no entry in the control map, and the width of 9 comes out as 7. The
    // matrix with just a plain button gets no map, so a single one is expected.
    const [plain, special] = [{ text: 'A', width: 1 }, { text: 'B', width: 9, ctrlHidden: true, ctrlCustom1: true }];
    const children = [[plain], [plain, { newLine: true }, special]].map(buttons => ({ type: 'LVGLButtonMatrixWidget', buttons }));
    const files = await build({
        settings: { general: { projectType: 'lvgl', flowSupport: false, lvglVersion }, build: {} },
        userPages: [{ name: 'Main', components: [{ type: 'LVGLScreenWidget', children: [...children, { type: 'LVGLDropdownWidget', direction: 'top' }] }], connectionLines: [] }]
    });
    expect(files['screens.c']!.match(/(?<=ctrl_map\[\] = ).*|(?<=set_symbol\(obj, ).*/g)).toEqual([`{ 1, 7 | ${control}HIDDEN | ${control}CUSTOM_1 };`, 'LV_SYMBOL_UP);']);
});

test('fonts that would have one name in C are told', async () => {
    const project = describeAllWidgets(false, '9.2.2');
    // Characters that C doesn't allow in a name become "_" and the rest lower case: "ö" and "ß"
    // end up like the two hyphens, so both names give `gr__e__normal_`.
    project.fonts.push({ ...project.fonts[0]!, name: 'Gr--e "normal"' });
    await build(project);
    expect(lines.join()).toContain(`The fonts 'Größe "NORMAL"' and 'Gr--e "normal"' are both called "ui_font_gr__e__normal_" in C, where the first one stands for both`);
});

test('a widget that the build fails at is named', async () => {
    const project = describeAllWidgets(false, '9.2.2');
    const dropdown = project.userPages[0]!.components.find(widget => (widget as { type: string }).type === 'LVGLDropdownWidget')!;
    Object.assign(dropdown, { direction: 'AROUND' });
    // The failure is expected, also that of the check for error lines in `build` itself; what
    // counts is the message left in `lines`.
    await build(project).catch(() => undefined);
    expect(lines.join('\n')).toMatch(/^error: userPages\/0\/components\/0\/children\/\d+: This widget can't be written in C/m);
});

const PIXEL = `data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==`;

// The last column lists the settings of `lv_conf.h` that the generated code must insist on, in the
// order of their `#error` lines.
test.each([
    ['9.2.2', 'binary', {}, { zoom: 512 }, ['LV_BIN_DECODER_RAM_LOAD: set it to 1']],
    ['9.2.2', 'binary', {}, {}, []],
    ['9.2.2', 'source', {}, { angle: 450 }, []],
    ['8.4.0', 'source', { bpp: CF_RGB565A8 }, {}, ['LV_COLOR_DEPTH: set it to 16']],
    ['8.4.0', 'binary', { lvglBinaryOutputFormat: 1 }, { zoom: 512 }, ['LV_COLOR_16_SWAP: set it to 0', 'LV_COLOR_DEPTH: set it to 16']]
])('what images need is told: LVGL %s, %s, %j, %j', async (lvglVersion, imageExportMode, bitmap, image, expected) => {
    // In LVGL a zoom of 256 is the original size and angles are in tenths of a degree, so the
    // cases with 512 double the image and the one with 450 turns it by 45 degrees.
    const components = [{ type: 'LVGLScreenWidget', children: [{ type: 'LVGLImageWidget', image: 'dot', zoom: 256, angle: 0, ...image }] }];
    const files = await build({
        settings: { general: { projectType: 'lvgl', flowSupport: false, lvglVersion }, build: { imageExportMode } },
        userPages: [{ name: 'Main', components, connectionLines: [] }],
        bitmaps: [{ name: 'dot', image: PIXEL, bpp: CF_TRUE_COLOR_ALPHA, ...bitmap }]
    });
    expect([...files['screens.c']!.matchAll(/#error "The screens need (.*) in lv_conf.h"/g)].map(([, setting]) => setting)).toEqual(expected);
    // Version 8 can't do it at all: the checks say so, also where no window shows them.
    const isImpossible = lvglVersion === '8.4.0' && 'zoom' in image;
    expect(lines.some(line => line.startsWith('check: error:') && line.includes("can't turn or scale images"))).toBe(isImpossible);
    // Holds for the impossible case too: what the checks find is reported apart from the build's
    // own errors.
    expect(lines).toContain('info: No error and no warning detected');
    expect(lines.some(line => line.includes('The checks find 1 error'))).toBe(isImpossible);
});

const OSWALD = join(import.meta.dirname, '../../../resources/projects/templates/Oswald-Medium.ttf');
const describeFont = (size: number, lvglRanges: string) => ({ name: 'Digits', renderingEngine: 'LVGL', source: { filePath: OSWALD, size }, bpp: 4, lvglRanges, glyphs: [] });
const screens = { userPages: [{ name: 'Main', components: [{ type: 'LVGLScreenWidget' }], connectionLines: [] }] };

test.each(['8.4.0', '9.5.0'] as const)('a font whose letters stand closer together in pairs compiles: LVGL %s', async lvglVersion => {
    const font = { ...describeFont(20, '32-126'), alwaysBuild: true };
    const files = await build({ settings: { general: { projectType: 'lvgl', flowSupport: false, lvglVersion }, build: {} }, ...screens, fonts: [font] });
    // Makes sure that the font has pairs at all; without them the compiler would not see the code
    // in question.
    expect(files['ui_font_digits.c']).toContain('kern_classes');
    expect(compile(lvglVersion, join(folder, 'out'), ['ui_font_digits.c'])).toBe('');
});

// The range is the single letter 77, "M", so it is the size of a glyph that decides and not the
// number of them.
test.each([[400, ['LV_FONT_FMT_TXT_LARGE: set it to 1']], [40, []]])('a font file of %i pixels that is too large for LVGL as it is says so in the code', async (size, expected) => {
    const files = await build({
        settings: { general: { projectType: 'lvgl', flowSupport: false, lvglVersion: '9.2.2' }, build: { fontExportMode: 'binary' } },
        ...screens,
        fonts: [describeFont(size, '77')]
    });
    expect([...files['screens.c']!.matchAll(/#error "The screens need (.*) in lv_conf.h"/g)].map(([, setting]) => setting)).toEqual(expected);
});

const NEW_PROJECTS = ['LVGL', 'LVGL with QEL Flow'].flatMap(template => LVGL_VERSIONS.map(version => [template, version] as const));

test.each(NEW_PROJECTS)('a new project becomes code that is complete: "%s", LVGL %s', async (template, lvglVersion) => {
    // All cases build into the same folder, and the files to compile are found by listing it.
    // Those of the previous template or version would be compiled along.
    await rm(join(folder, 'src'), { recursive: true, force: true });
    // Templates exist for 8.3 and 9.0 here: 8.4.0 starts from the first, any other version from
    // the second, and the exact version is set afterwards.
    const file = join(import.meta.dirname, `../../../resources/projects/templates/v0.23.0/${template}-${lvglVersion === '8.4.0' ? '8.3' : '9.0'}.qel-project`);
    const project = JSON.parse(await readFile(file, 'utf8'));
    project.settings.general.lvglVersion = lvglVersion;
    await writeFile(join(folder, 'new.qel-project'), JSON.stringify(project));
    lines.length = 0;
    expect([await buildCommands[0]!.run(join(folder, 'new.qel-project')), lines.filter(line => line.startsWith('error'))]).toEqual([0, []]);
    const out = join(folder, 'src/ui');
    const files = await readdir(out);
    expect(compile(lvglVersion, out, files.filter(name => name.endsWith('.c')))).toBe('');
    const engine = files.filter(name => name.endsWith('.cpp'));
    // The language options replace the C99 ones. A template without flows may bring no C++ files,
    // and a compiler without input would complain.
    if (engine.length > 0) expect(compile(lvglVersion, out, engine, ['-std=c++17', '-fno-exceptions', '-fno-rtti'])).toBe('');
});

test('a screen that nobody has made yet is not shown', async () => {
    const { settings } = JSON.parse(await readFile(join(import.meta.dirname, '../../../resources/projects/templates/v0.23.0/LVGL-9.0.qel-project'), 'utf8'));
    const { template } = settings.build.files.find(({ fileName }: { fileName: string }) => fileName === 'ui.c');
    // Replaces `ui.h` with just enough to run the template of `ui.c`. `second` is never created
    // and stays null, and `lv_scr_load` reads through its pointer, so loading it would crash the
    // program.
    const around = `#include <stddef.h>
        typedef int lv_obj_t;
        enum ScreensEnum { _SCREEN_ID_FIRST = 1 };
        static struct { lv_obj_t *first, *second; } objects;
        static void create_screens(void) { static lv_obj_t first; objects.first = &first; }
        static void tick_screen(int screen) { (void)screen; }
        static int shown;
        static void lv_scr_load(lv_obj_t *screen) { shown += *screen + 1; }`;
    const program = `${template.replace('#include "ui.h"', around)}
        int main(void) { ui_init(); load_screen((enum ScreensEnum)2); ui_tick(); return shown; }`;
    await writeFile(join(folder, 'load.c'), program);
    expect(runCompiler(compilers[0]!, ['load.c', '-o', 'load'], folder).stderr).toBe('');
    // `first` is 0, so loading it adds 1 to `shown`. An exit status of 1 means that it was loaded
    // once and that the request for screen 2 loaded nothing.
    expect(spawnSync(join(folder, 'load')).status).toBe(1);
});
