/*
 * Makes projects from the templates in resources/projects, in a temporary folder, and runs the
 * command-line commands on them; the test of styles opens the templates themselves. What the
 * commands print goes through a replaced console.log into one shared array, where the tests look
 * for errors and warnings. The imports without names are there for their side effects.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import '../../actions/common/actions-part.ts';
import '../../lvgl-widgets/common/lvgl-widgets-part.ts';
import { buildCommands } from '../../build/node/cli.ts';
import { newComponent } from '../../pages/common/palette/new-component.ts';
import { objectToJS } from '../../project/common/file/object-writer.ts';
import { openProject, projectCommands } from '../../project/node/cli.ts';
import { getPalette } from '../../runtime/node/testing/palette-project.ts';
import '../../widgets/common/widgets-part.ts';
import { TEMPLATE_FILES } from '../common/template-files.ts';
import { createFromFiles } from './create-from-files.ts';
import { ProjectSources } from './project-sources.ts';

const folder = mkdtempSync(join(tmpdir(), 'templates-'));
afterAll(() => rmSync(folder, { recursive: true }));

const sources = new ProjectSources('resources/projects');
const lines: string[] = [];
// The array is emptied in place before each test, so faults of one template don't count against
// the next.
beforeEach(() => {
    lines.length = 0;
    vi.spyOn(console, 'log').mockImplementation(line => void lines.push(String(line)));
});

/**
 * A type with a single file gives one case with an empty choice; a type with a record of files
 * gives one case for each choice.
 */
const cases = Object.entries(TEMPLATE_FILES).flatMap(([type, files]) =>
    typeof files === 'string' ? [[type, '', files]] : Object.entries(files).map(([choice, file]) => [type, choice, file])
) as [string, string, string][];

test.each(cases)('a new project of the type %s %s has no fault, and stays as it is when it is saved', async (type, choice, template) => {
    // The name has quotes and spaces on purpose: it serves both as the folder and as the name of
    // the project.
    const name = `My "${type}" ${choice}`;
    const options = { projectVersion: 'v3', lvglVersion: choice, commandsProtocol: choice, zarboProjectOption: 'download' };
    // The last argument rejects, so a creation that came to depend on it would fail here.
    const result = await createFromFiles(
        { creation: '', folder: join(folder, name), name, replace: [], source: { type, template, templatesFolder: '', options } },
        sources,
        () => Promise.reject()
    );
    const { filePath } = result as { filePath: string };
    const run = (command: string) => projectCommands.find(({ name }) => name === command)!.run(filePath);
    // Comparing the lines together with the status shows the messages themselves when the check
    // fails.
    expect([await run('check'), lines.filter(line => /^(error|warning):/.test(line))]).toEqual([0, []]);
    const text = readFileSync(filePath, 'utf8');
    await run('format');
    expect(readFileSync(filePath, 'utf8')).toBe(text);
});

test.each(['dashboard', 'firmware', 'zarbo-firmware', 'qel-gui-lite', 'applet', 'resource'])('the template %s has the styles of all that its palette offers', async name => {
    const { store } = await openProject(`resources/projects/templates/${name}.qel-project`);
    const text = JSON.stringify(getPalette(store, 'Widget').map(entry => objectToJS(newComponent(store, entry))));
    // The set holds each style once, however many components of the palette use it.
    const named = new Set(Array.from(text.matchAll(/"useStyle":"(.+?)"/g), ([, style]) => style));
    const { allStyles, masterProject } = store.project!;
    // Those of a master project are called by their ids.
    const styles = [...allStyles, ...(masterProject?.allStyles.filter(({ id }) => id) ?? [])];
    // The template may have more styles than the palette uses, but not fewer.
    expect(styles.map(({ name }) => name)).toEqual(expect.arrayContaining([...named]));
    // For the others this also proves that the pattern found something, since an empty set would
    // pass the comparison above.
    expect(named.has('switch')).toBe(name !== 'dashboard');
});

test('a new script for older firmware can be built as it is', async () => {
    const options = { projectVersion: 'v2', lvglVersion: '', commandsProtocol: '', zarboProjectOption: 'download' };
    const source = { type: 'resource', template: TEMPLATE_FILES.resource as string, templatesFolder: '', options };
    const result = await createFromFiles({ creation: '', folder: join(folder, 'older'), name: 'Older', replace: [], source }, sources, () => Promise.reject());
    const status = await buildCommands[0]!.run((result as { filePath: string }).filePath);
    expect([status, lines.filter(line => /^(error|warning):/.test(line))]).toEqual([0, []]);
});
