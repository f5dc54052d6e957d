/*
 * Checks how colour texts are read, shown and written back, how a change passes through wrappers
 * and opacity, and that theme values stay with their colours. Two projects are shared: a firmware
 * one, which knows rgb and rgba, and one opened without a type, which doesn't. The last test
 * leaves an added colour in the second.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../register-assets.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import { ColorFormat } from './color-format.ts';
import { Color } from './theme.ts';

/**
 * A function, so that the projects share no arrays. A theme's values belong to the project's
 * colours by index.
 */
const themed = () => ({
    colors: [{ objID: 'c1', name: 'accent' }],
    themes: [
        { objID: 't1', name: 'Light', colors: ['#102030'] },
        { objID: 't2', name: 'Dark', colors: ['#ffffff'] }
    ]
});
const firmware = openProject({ projectType: 'firmware', ...themed() });
const dashboard = openProject(themed());

// Columns: text, notation, colour shown, text written back. darken(#FF0000 0x40) keeps 1 - 64/255
// of 255, which is 191 or bf, and its hex level comes back as decimal 64.
test.each([
    ['#f80', 'hex_hash', '#ff8800', '#ff8800'],
    ['#FF8800', 'hex_hash', '#ff8800', '#FF8800'],
    ['0xff0000', 'hex_0x', '#ff0000', '0xff0000'],
    ['0xff000080', 'unknown', '#000000', '#000000'],
    ['Red', 'html_name', '#ff0000', 'Red'],
    ['accent', 'theme_name', '#102030', 'accent'],
    ['rgb(100%, 50%, 0%)', 'rgb', '#ff8000', 'rgb(100%, 50%, 0%)'],
    ['rgb(300, -5, 0x1ff)', 'rgb', '#ff00ff', 'rgb(255, 0, 0xff)'],
    ['rgb(1, 2)', 'unknown', '#000000', '#000000'],
    ['rgba(255, 0, 0, 50%)', 'rgba', '#800000', 'rgba(255, 0, 0, 50%)'],
    ['darken(#FF0000 0x40)', 'darken', '#bf0000', 'darken(#FF0000 64)'],
    ['lighten(darken(accent, 100%), 50%)', 'lighten', '#808080', 'lighten(darken(accent, 100%), 50%)'],
    ['darken(nosuchcolour, 10%)', 'unknown', '#000000', '#000000']
])('%s is %s: %s, and is written back as %s', (text, type, hex, written) => {
    const color = ColorFormat.parse(text, firmware);
    expect([color.formatType, color.getHexString(), String(color)]).toEqual([type, hex, written]);
});

test('names of colours come from the project whose themes apply', () => {
    const project = openProject({ projectType: 'firmware', general: { imports: [{ projectFilePath: 'lib.qel-project' }] } });
    const store = getProjectStore(project);
    const library = loadProject(store, { settings: { general: { projectType: 'firmware' }, build: {} }, ...themed() });
    // The importing project is given no colours, so accent has to come from the library. Darkening
    // by 50% halves 10, 20 and 30 hex to 08, 10 and 18.
    store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [...project.settings.general.imports] }];
    expect(['accent', 'darken(accent, 50%)'].map(text => ColorFormat.parse(text, project).getHexString())).toEqual(['#102030', '#081018']);
});

test('functions of style sheets are no colours of devices without them', () => {
    expect(ColorFormat.isValid('rgb(255, 0, 0)', dashboard)).toBe(false);
});

test('a change reaches the colour inside, as far as its wrapper lets it', () => {
    const color = ColorFormat.parse('lighten(#808080, 50%)', firmware);
    // Black is out of reach behind lighten by 50%: the inner channel would have to be -255, is
    // held at 0, and shows as 127.5, rounded to 128 or 80 hex.
    color.setRgb(0, 0, 0);
    expect([color.innerColor!.getHexString(), color.getHexString()]).toEqual(['#000000', '#808080']);
    const half = ColorFormat.parse('rgba(255,0,0,0.5)', firmware);
    half.setRgb(0, 255, 0);
    expect([String(half), half.getHexString()]).toEqual(['rgba(0, 255, 0, 0.50)', '#008000']);
});

test('values of a theme follow their colours when these change places, in the file too', () => {
    const store = getProjectStore(dashboard);
    const [light] = dashboard.themes;
    const added = store.addObject(dashboard.colors, newObject(store, Color, { name: 'border' }));
    store.updateObject(light!, { colors: ['#111111', '#222222'] });
    store.deleteObject(dashboard.colors[0]!);
    expect(light!.colors).toEqual(['#222222']);
    // The first undo brings back the deleted colour, the second the values before the update; the
    // added colour keeps its #000000.
    store.undoManager.undo();
    store.undoManager.undo();
    expect([light!.colors, added.name]).toEqual([['#102030', '#000000'], 'border']);
});
