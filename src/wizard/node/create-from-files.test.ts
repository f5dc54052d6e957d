/*
 * Runs `createFromFiles` against real files in a temporary folder that is new for each test. In
 * it, `shipped` plays the application's own files, `own` the templates of the user, and
 * `projects/Lamp` is the target. Tests lay out their sources with `put`, create through
 * `fromTemplate` or `fromExample`, and look at the result with `read`. Failures are judged by the
 * place they report and by what is left on the disk.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { downloadAddress } from '../common/examples.ts';
import { createFromFiles } from './create-from-files.ts';
import { ProjectSources } from './project-sources.ts';
import { readShippedExamples } from './shipped-examples.ts';

let root: string;
let folder: string;
let sources: ProjectSources;

/**
 * Paths count from `root`, and missing folders are made. A string is written as it stands,
 * anything else as JSON.
 */
const put = (path: string, content: unknown) => {
    mkdirSync(dirname(join(root, path)), { recursive: true });
    writeFileSync(join(root, path), typeof content === 'string' ? content : JSON.stringify(content));
};
/**
 * Counts from the project's folder, not from `root`, so a shipped file cannot pass for its copy.
 */
const read = (path: string) => readFileSync(join(folder, path), 'utf8');
/**
 * Says v2, so a v3 in a result comes from the adaptation and not from the template.
 */
const project = { settings: { general: { projectVersion: 'v2' } } };

beforeEach(() => {
    root = mkdtempSync(join(tmpdir(), 'wizard-'));
    // Only named here, not made. Tests that need an existing target make it themselves.
    folder = join(root, 'projects/Lamp');
    sources = new ProjectSources(join(root, 'shipped'));
});
afterEach(() => rmSync(root, { recursive: true }));

const options = { projectVersion: 'v2', lvglVersion: '9.5.0', commandsProtocol: 'PROPRIETARY', zarboProjectOption: 'download' };
/**
 * `name` belongs to the request, so it is split from the changes, which go over the default
 * options. The template path is the same for each type, which leaves the type to decide what is
 * adapted. The lookup of examples rejects, since a template must not need it.
 */
const fromTemplate = (type: string, { name = 'Lamp', ...changes }: Partial<typeof options & { name: string; zarboProjectFile: string; templatesFolder: string }> = {}) =>
    createFromFiles(
        { creation: '', folder, name, replace: [], source: { type, template: 'templates/a.qel-project', templatesFolder: changes.templatesFolder ?? '', options: { ...options, ...changes } } },
        sources,
        () => Promise.reject()
    );

test('templates are adapted to what was chosen', async () => {
    const page = { components: [{}, { widgets: [{}, { text: 'Title', data: '"Title"' }] }] };
    // Holds something for several adaptations at once: a title in a widget, the path of a script,
    // and placeholders. `{{other}}` is unknown and has to stay as it is.
    const text = { ...project, userPages: [page], micropython: { code: 'Scripts/resource.res' }, a: '{{zidi-name}}', b: '{{zidi-guid}}', c: ['{{zidi-guid}}', '{{other}}'] };
    put('shipped/templates/a.qel-project', text);
    put('shipped/templates/zarbo-firmware.qel-project', { settings: {} });
    put('shipped/templates/Oswald-Medium.ttf', 'font');
    const make = async (type: string, changes: Parameters<typeof fromTemplate>[1] = {}) => {
        // Without this, a second project of the same name would be answered with `exists`.
        rmSync(folder, { recursive: true, force: true });
        const { name = 'Lamp' } = changes;
        expect(await fromTemplate(type, changes)).toEqual({ filePath: join(folder, `${name}.qel-project`) });
        return JSON.parse(read(`${name}.qel-project`));
    };
    expect((await make('dashboard')).settings.general).toEqual({ projectVersion: 'v3' });
    expect((await make('LVGL')).settings.general.lvglVersion).toBe('9.5.0');
    await make('firmware');
    // The firmware type gets the font although this template does not mention it.
    expect(read('Oswald-Medium.ttf')).toBe('font');

    // Quotes would break JSON if they were put in raw, and `$&` means the matched text in a
    // replacement string of JavaScript. Both must arrive unchanged.
    const zidi = await make('ZIDI', { name: 'The "best" $& one' });
    expect(zidi).toMatchObject({ a: 'The "best" $& one', c: [zidi.b, '{{other}}'], settings: { general: { commandsProtocol: 'PROPRIETARY' } } });

    const applet = await make('applet', { name: 'A "b"' });
    // The data is itself a quoted text, so the quotes of the name are escaped once within it: `A
    // "b"` becomes `"A \"b\""`.
    expect(applet.userPages[0].components[1].widgets[1].data).toBe('"A \\"b\\""');
    expect(applet.settings.general).toEqual({ projectVersion: 'v3', masterProject: './zarbo-firmware.qel-project' });
    expect(JSON.parse(read('zarbo-firmware.qel-project'))).toEqual({ settings: {} });

    // The chosen file lies in `root` and the project in `projects/Lamp`, two folders deeper, hence
    // `../../` in the expected path.
    const script = await make('resource', { zarboProjectOption: 'file', zarboProjectFile: join(root, 'master.qel-project') });
    expect(script.micropython.code).toBe('Scripts/Lamp.res');
    expect(script.settings.general).toEqual({ projectVersion: 'v2', masterProject: '../../master.qel-project' });
});

test('the templates of the user come from his own folder, and the font that they name with them', async () => {
    // The font lies only with the shipped templates, so finding it takes the second attempt after
    // the user's folder.
    put('shipped/templates/Oswald-Medium.ttf', 'font');
    put('own/templates/a.qel-project', { ...project, mine: true, fonts: [{ source: { filePath: 'Oswald-Medium.ttf' } }] });
    await fromTemplate('QEL-GUI Lite', { templatesFolder: join(root, 'own') });
    expect([JSON.parse(read('Lamp.qel-project')).mine, read('Oswald-Medium.ttf')]).toEqual([true, 'font']);
});

test('projects of one folder share the font', async () => {
    put('shipped/templates/a.qel-project', project);
    put('shipped/templates/Oswald-Medium.ttf', 'font');
    // A font that is already in the target must survive both creations.
    put('projects/Lamp/Oswald-Medium.ttf', 'mine');
    for (const name of ['Lamp', 'Lamp 2']) await fromTemplate('firmware', { name });
    expect([readdirSync(folder).sort(), read('Oswald-Medium.ttf')]).toEqual([['Lamp 2.qel-project', 'Lamp.qel-project', 'Oswald-Medium.ttf'], 'mine']);
    // Only the project file is asked about. The shared font is there too, but is not named.
    expect(await fromTemplate('firmware')).toEqual({ exists: [join(folder, 'Lamp.qel-project')] });
});

test('what fails leaves nothing behind, and says where it can be mended', async () => {
    // There is no template yet. The next case has the template but no firmware project, and the
    // one after has a name longer than usual file systems take.
    expect(await fromTemplate('dashboard').catch(error => error.place)).toBe('project');
    put('shipped/templates/a.qel-project', project);
    expect(await fromTemplate('applet').catch(error => error.place)).toBe('zarboProjectFileDownload');
    expect(await fromTemplate('dashboard', { name: 'x'.repeat(300) }).catch(({ place, message }) => [place, message])).toEqual(['name', 'The name is too long.']);
    // Not even the folder `Lamp` remains, which did not exist before.
    expect(readdirSync(join(root, 'projects'))).toEqual([]);
    put('projects/Lamp', 'a file');
    expect(await fromTemplate('dashboard').catch(error => error.place)).toBe('location');
});

/**
 * The entry is read from the shipped files, so `example.json` takes part in the test. The lookup
 * gives this entry whatever id it is asked for.
 */
const fromExample = async (replace: string[] = []) => {
    const [example] = await readShippedExamples(join(root, 'shipped/examples'));
    return createFromFiles({ creation: '', folder, name: 'Lamp', replace, source: { example: downloadAddress(example!) } }, sources, async () => example!);
};

test('an example comes with its files, and replaces only what the user has agreed to lose', async () => {
    put('shipped/examples/Home/Lights/Lights.qel-project', project);
    put('shipped/examples/Home/Lights/example.json', { description: 'Lamps', resourceFiles: ['notes/a.md'] });
    put('shipped/examples/Home/Lights/notes/a.md', 'Notes');
    // The example has no file of this name, so it neither raises a question nor gets lost.
    put('projects/Lamp/mine.txt', 'mine');
    const filePath = join(folder, 'Lamp.qel-project');
    expect(await fromExample()).toEqual({ filePath });
    expect([read('notes/a.md'), read('mine.txt')]).toEqual(['Notes', 'mine']);

    put('projects/Lamp/Lamp.qel-project', 'edited');
    const exists = [filePath, join(folder, 'notes/a.md')];
    expect(await fromExample()).toEqual({ exists });
    // Agreeing to one of two files is not enough, and the answer names both again.
    expect(await fromExample([filePath])).toEqual({ exists });
    expect(read('Lamp.qel-project')).toBe('edited');
    expect(await fromExample(exists)).toEqual({ filePath });
    expect(JSON.parse(read('Lamp.qel-project'))).toEqual({ settings: { general: { projectVersion: 'v3' } } });
    expect(readdirSync(folder).sort()).toEqual(['Lamp.qel-project', 'mine.txt', 'notes']);
});

test.each(['../a.md', '/a.md', 'b/../../a.md', '.git/hooks/post-commit', 'C:\\a.md', '..\\a.md', '.', 'out/a.md'])('an example cannot write to "%s"', async path => {
    put('shipped/examples/Home/Lights/Lights.qel-project', project);
    put('shipped/examples/Home/Lights/example.json', { resourceFiles: [path] });
    // The source exists for `out/a.md`, so that case cannot fail merely because there is nothing
    // to copy.
    put('shipped/examples/Home/Lights/out/a.md', 'bad');
    mkdirSync(folder, { recursive: true });
    // Through this link `out/a.md` would land in `root`, where the check below looks for it.
    symlinkSync(root, join(folder, 'out'));
    await expect(fromExample()).rejects.toThrow();
    expect(existsSync(join(root, 'a.md'))).toBe(false);
    expect(readdirSync(folder)).toEqual(['out']);
});
