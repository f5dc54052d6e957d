/*
 * Checks how assets number styles, fonts and variables when a project leans on another one. The
 * projects are written as JSON into a temporary folder, opened from there with their master or
 * import, and handed to an asset collector, which is then asked for indexes. In the first test
 * things of the master project give positive ids and the applet's own give negative ones, while
 * variables follow one another in a single count. In the second, colours show from which project a
 * style of a shared name was taken.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import '../../actions/common/actions-part.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import type { Style } from '../../pages/common/styles/style.ts';
import { openProject } from '../../project/node/cli.ts';
import '../../widgets/common/widgets-part.ts';
import { Assets } from '../common/assets/asset-collector.ts';
import { Version2Assets } from '../common/old-versions/version2/version2-assets.ts';

/**
 * The index of a global variable is added to this to make the expected instruction word.
 */
const PUSH_GLOBAL_VARIABLE = 0x6000;
const general = { projectVersion: 'v3', flowSupport: true };
/**
 * What a caller passes comes last in the spread, so it can replace the type and the default value.
 */
const variables = (...globalVariables: object[]) => ({ globalVariables: globalVariables.map(more => ({ type: 'integer', defaultValue: '0', ...more })), structures: [], enums: [] });

/**
 * The ids 4, 5 and 3 differ from the positions of these things in their lists, so an index taken
 * from the position would be noticed.
 */
const MASTER = {
    settings: { general: { projectType: 'firmware', ...general } },
    variables: variables({ name: 'voltage', id: 4, native: true }),
    styles: [{ name: 'title', id: 5, font: 'large' }],
    fonts: [{ name: 'large', id: 3, glyphs: [] }]
};
const text = (objID: string, useStyle: string, data: string) => ({ objID, type: 'TextWidget', left: 0, top: 0, width: 1, height: 1, data, style: { useStyle } });
/**
 * The style title and the variable voltage aren't defined here and can only come from the master.
 * The style other is the applet's own but takes its font from the master.
 */
const APPLET = {
    settings: { general: { projectType: 'applet', masterProject: 'master.qel-project', ...general } },
    variables: variables({ name: 'count' }, { name: 'limit' }),
    userPages: [{ name: 'Main', left: 0, top: 0, width: 9, height: 9, components: [text('a', 'title', 'voltage'), text('b', 'own', 'limit')], connectionLines: [] }],
    styles: [{ name: 'own', font: 'small' }, { name: 'other', font: 'large' }],
    fonts: [{ name: 'small', glyphs: [] }]
};

test('an applet counts its own things down, and names those of its master project by their ids', async () => {
    const folder = await mkdtemp(join(tmpdir(), 'master-'));
    try {
        // Both files go into one folder, since masterProject is a bare file name, and both must be
        // there before the applet is opened.
        for (const [name, project] of Object.entries({ master: MASTER, applet: APPLET })) await writeFile(join(folder, `${name}.qel-project`), JSON.stringify(project));
        const project = (await openProject(join(folder, 'applet.qel-project'))).store.project!;
        const assets = new Assets(project, 'buildFiles', undefined);
        const widgets = (project.userPages[0] as Page).components;
        // The style title has id 5 in the master, and own is the first style of the applet, hence
        // -1.
        expect(widgets.map(widget => assets.getStyleIndex(widget, 'style'))).toEqual([5, -1]);
        // The font small is the applet's first, so -1, and large has id 3 in the master.
        expect((project.styles as Style[]).map(style => assets.getFontIndex(style, 'font'))).toEqual([-1, 3]);
        // The applet's variables come first.
        const words = ['voltage', 'limit'].map((name, index) => assets.compile(widgets[index]!, name, false)[0]);
        // The applet has two variables, so voltage with id 4 lands at 2 + (4 - 1) = 5, and limit,
        // the second of the applet, at 1.
        expect(words).toEqual([PUSH_GLOBAL_VARIABLE + 2 + 3, PUSH_GLOBAL_VARIABLE + 1]);
    } finally {
        await rm(folder, { recursive: true });
    }
});

test.each([
    ['v2', Version2Assets],
    ['v3', Assets]
])('styles of the same name in a project of version %s and in one that it imports are two', async (projectVersion, AssetsOfVersion) => {
    const folder = await mkdtemp(join(tmpdir(), 'import-'));
    try {
        const general = { projectVersion, flowSupport: false };
        const page = (name: string, ...components: object[]) => ({ name, left: 0, top: 0, width: 9, height: 9, components, connectionLines: [] });
        // Both projects get the same names and differ in colour alone, so the colour tells where a
        // style came from.
        const styles = (color: string) => [{ name: 'default', color }, { name: 'title', color, alignHorizontal: 'right' }];
        const library = { settings: { general: { projectType: 'firmware-module', ...general } }, userWidgets: [{ ...page('Part', text('c', 'title', '1')), isUsedAsUserWidget: true }], styles: styles('#ff0000') };
        const root = {
            settings: { general: { projectType: 'firmware', imports: [{ projectFilePath: 'library.qel-project', importAs: 'lib' }], ...general } },
            userPages: [page('Main', text('a', 'lib.title', '1'), text('b', 'title', '1'))],
            styles: styles('#0000ff')
        };
        for (const [name, project] of Object.entries({ library, root })) await writeFile(join(folder, `${name}.qel-project`), JSON.stringify(project));
        const project = (await openProject(join(folder, 'root.qel-project'))).store.project!;
        const assets = new AssetsOfVersion(project, 'buildFiles', undefined);
        // Opening the root also loads the library, which hangs on the entry of the import.
        const imported = project.settings.general.imports[0]!.project!;
        // The order is a, b from the root and then c from the library. Inside the library, title
        // without a prefix means the library's own style.
        const widgets = [...(project.userPages[0] as Page).components, ...(imported.userWidgets[0] as Page).components];
        const indexes = widgets.map(widget => assets.getStyleIndex(widget, 'style'));
        // Indexes count from 1 while the list starts at 0. An index of 0 finds nothing and gives
        // undefined, so the comparison fails instead of throwing.
        expect(indexes.map(index => assets.lists.styles[index - 1]?.getColor('color'))).toEqual(['#ff0000', '#0000ff', '#ff0000']);
    } finally {
        await rm(folder, { recursive: true });
    }
});
