import { spawnSync } from 'node:child_process';
import { cp, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PNG } from 'pngjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import '../../actions/common/actions-part.ts';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { LVGLWidget } from '../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { bitmapColorFormats8, bitmapColorFormats9 } from '../../lvgl/common/versions/bitmap-formats.ts';
import { getClassesDerivedFrom } from '../../project/common/model/class-registry.ts';
import '../../widgets/common/widgets-part.ts';
import { convertHere } from '../../assets/node/fonts/convert-lvgl-font.ts';
import { provideLvglConverter } from '../../assets/common/fonts/lvgl/convert.ts';
import { buildCommands } from './cli.ts';
import { named, NAMES } from './testing/odd-names.ts';
import { FLOW_FUNCTIONS, makeLvglHeader } from './testing/lvgl-stand-in.ts';

const EXAMPLE = join(import.meta.dirname, '../../../resources/projects/examples/LVGL/Thermostat');

const sections = (...names: string[]) => names.map(name => `//\${brivon ${name}}\n`).join('\n');
const FILES = {
    'ui.h': '#include "lvgl.h"\n',
    'screens.h': `#pragma once\n${sections('LVGL_STYLES_DECL', 'LVGL_SCREENS_DECL', 'LVGL_IMAGES_DECL', 'LVGL_FONTS_DECL', 'FLOW_ENUMS', 'LVGL_VARS_DECL', 'LVGL_ACTIONS_DECL')}`,
    'screens.c': `#include "ui.h"\n#include "screens.h"\n${sections('LVGL_SCREENS_DEF', 'LVGL_IMAGES_DEF', 'LVGL_NATIVE_VARS_TABLE_DEF', 'LVGL_ACTIONS_ARRAY_DEF')}`,
    'styles.c': sections('LVGL_STYLES_DEF')
};

provideLvglConverter(convertHere);

let folder: string;
const lines: string[] = [];
beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'lvgl-'));
    vi.spyOn(console, 'log').mockImplementation(line => void lines.push(String(line)));
});
afterAll(() => rm(folder, { recursive: true }));

async function build(project: any): Promise<Record<string, string>> {
    lines.length = 0;
    project.settings.build = { ...project.settings.build, destinationFolder: 'out', files: Object.entries(FILES).map(([fileName, template]) => ({ fileName, template })) };
    await writeFile(join(folder, 'a.qel-project'), JSON.stringify(project));
    await buildCommands[0]!.run(join(folder, 'a.qel-project'));
    expect(lines.filter(line => line.startsWith('error'))).toEqual([]);
    const read = async (name: string) => [name, await readFile(join(folder, 'out', name), 'utf8')];
    const files: Record<string, string> = Object.fromEntries(await Promise.all(Object.keys(FILES).map(read)));
    for (const name of await readdir(join(folder, 'out'))) if (/^ui_.*c$/.test(name)) files[name] = await readFile(join(folder, 'out', name), 'utf8');
    await writeFile(join(folder, 'out/lvgl.h'), `#pragma once\n${makeLvglHeader(Object.values(files).join('\n'))}\n${FLOW_FUNCTIONS}`);
    await mkdir(join(folder, 'out/lvgl/src'), { recursive: true });
    await writeFile(join(folder, 'out/lvgl/src/lvgl_private.h'), '');
    return files;
}

function compile(cwd: string, ...files: string[]): string {
    const { error, stderr } = spawnSync('cc', ['-std=gnu11', '-Wall', '-Werror', '-I.', '-c', ...files], { cwd, encoding: 'utf8' });
    if (error) throw new Error('There is no compiler: install one that answers to "cc", such as gcc', { cause: error });
    return stderr;
}

const readExample = async () => JSON.parse(await readFile(join(EXAMPLE, 'Thermostat.qel-project'), 'utf8'));

test.each(['8.4.0', '9.2.2', '9.5.0'])('the code for the screens of the example compiles: LVGL %s', async lvglVersion => {
    await cp(EXAMPLE, folder, { recursive: true });
    const project = await readExample();
    project.settings.general.lvglVersion = lvglVersion;
    await build(project);
    expect(compile(join(folder, 'out'), 'screens.c', 'styles.c')).toBe('');
});

const getFormats = (version: string) => (version.startsWith('8.') ? bitmapColorFormats8 : bitmapColorFormats9);
const PICTURE = `data:image/png;base64,${PNG.sync.write(new PNG({ width: 3, height: 2 })).toString('base64')}`;

const COLORED = { definition: { MAIN: { DEFAULT: { bg_color: 'main' } } } };

/** Each kind of widget as the palette makes it, on a screen and in a user widget that stands on it twice. */
function makeAllWidgets(flowSupport: boolean, lvglVersion: string) {
    const widgets: { type: string; objID: string; [property: string]: unknown }[] = getClassesDerivedFrom(undefined, LVGLWidget).flatMap(({ name, objectClass: { classInfo } }) => {
        const isOffered = !/^LVGL(Screen|Tab|UserWidget)Widget$/.test(name);
        return isOffered ? { localStyles: COLORED, ...structuredClone(classInfo.defaultValue), type: name, objID: name, identifier: `my ${name}`, checkedState: 'isOn', checkedStateType: 'expression' } : [];
    });
    widgets.push({ ...widgets.find(({ type }) => type === 'LVGLLabelWidget')!, objID: 'text', identifier: 'text', text: 'C:\\users "What??!" \\n', textType: 'literal' });
    const page = (name: string, components: object[], more = {}) => ({ name, left: 0, top: 0, width: 320, height: 240, components, connectionLines: [], ...more });
    const again = widgets.map(widget => ({ ...widget, objID: `inner ${widget.objID}`, identifier: undefined }));
    const instance = (objID: string) => ({ type: 'LVGLUserWidgetWidget', objID, userWidgetPageName: 'default', left: 0, top: 0, width: 10, height: 10 });
    return {
        settings: { general: { projectType: 'lvgl', projectVersion: 'v3', lvglVersion, flowSupport, displayWidth: 320, displayHeight: 240 }, build: { screensLifetimeSupport: true } },
        bitmaps: getFormats(lvglVersion).map(({ id, label }) => ({ name: label, image: PICTURE, bpp: id })),
        variables: { globalVariables: [{ name: 'isOn', type: 'boolean', defaultValue: 'false', native: true }, ...named((_, index) => ({ type: ['integer', 'string', 'enum:int'][index % 3], native: true }))], structures: [], enums: [{ name: 'int', members: named((_, specificValue) => ({ specificValue })) }] },
        actions: named((_, index) => ({ implementationType: 'native', userProperties: index > 0 ? [] : named(() => ({ type: 'integer' })) })),
        lvglGroups: { groups: named(() => ({})) },
        lvglStyles: { styles: named(() => ({ forWidgetType: 'LVGLButtonWidget', definition: COLORED })) },
        fonts: ['NORMAL', 'BOLD_ITALIC'].map(style => ({
            name: `Größe "${style}"`,
            lvglUseFreeType: true,
            lvglFreeTypeStyle: style,
            lvglFreeTypeFilePath: 'S:\\font.ttf',
            lvglFallbackFont: 'lv_font_montserrat_14'
        })),
        userPages: [page('1', [...widgets, instance('a'), instance('b')], { deleteOnScreenUnload: true }), ...NAMES.map(name => page(name, []))],
        userWidgets: [page('default', again, { isUsedAsUserWidget: true })],
        themesVersion: 1,
        colors: [{ name: 'main' }, ...named(() => ({}))],
        themes: named(() => ({ colors: ['#102030'] }))
    };
}

test.each([
    [true, '9.2.2'],
    [false, '9.2.2'],
    [true, '8.4.0'],
    [false, '8.4.0']
])('all widgets: with flows %s, LVGL %s', async (flowSupport, lvglVersion) => {
    const files = Object.keys(await build(makeAllWidgets(flowSupport, lvglVersion))).filter(name => name.endsWith('.c'));
    expect(files.length).toBe(2 + getFormats(lvglVersion).length);
    expect(compile(join(folder, 'out'), ...files)).toBe('');
});

test('fonts that would have one name in C are told', async () => {
    const project = makeAllWidgets(false, '9.2.2');
    project.fonts.push({ ...project.fonts[0]!, name: 'Gr--e "normal"' });
    await build(project);
    expect(lines.join()).toContain(`The fonts 'Größe "NORMAL"' and 'Gr--e "normal"' are both called "ui_font_gr__e__normal_" in C, where the first one stands for both`);
});

test.each(['LVGL-8.3', 'LVGL-9.0'])('a new project becomes C code that is complete: %s', async name => {
    await rm(join(folder, 'src'), { recursive: true, force: true });
    await cp(join(import.meta.dirname, `../../../resources/projects/templates/v0.23.0/${name}.qel-project`), join(folder, 'new.qel-project'));
    lines.length = 0;
    expect([await buildCommands[0]!.run(join(folder, 'new.qel-project')), lines.filter(line => line.startsWith('error'))]).toEqual([0, []]);
    const out = join(folder, 'src/ui');
    const names = await readdir(out);
    const text = await Promise.all(names.map(file => readFile(join(out, file), 'utf8')));
    await mkdir(join(out, 'lvgl'), { recursive: true });
    await writeFile(join(out, 'lvgl/lvgl.h'), `#pragma once\n${makeLvglHeader(text.join('\n'))}\n`);
    expect(compile(out, ...names.filter(file => file.endsWith('.c')))).toBe('');
});
