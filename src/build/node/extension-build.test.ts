/*
 * Tests how the extensions of a project are packed, from the project file on disk to the zip and
 * back. A project is written into a temporary folder, opened, and built with the folders of the
 * command line. The tests then read the package again through the loaders for extensions, or look
 * at the messages in the output section. Building twice within a test overwrites the project file
 * but keeps the packages written before, which the last test relies on.
 */
import { existsSync } from 'node:fs';
import { mkdir, mkdtemp, readdir, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PNG } from 'pngjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../../widgets/common/widgets-part.ts';
import { readZipNames } from '../../base/node/testing/zip-names.ts';
import { zipExtract } from '../../base/node/zip-reader.ts';
import { provideExtensionWriter } from '../../instrument/common/extension/instrument-package.ts';
import { buildInstrumentExtension } from '../../instrument/node/extension/build-instrument-extension.ts';
import { loadCommandsFromExtensionFolder } from '../../instrument/node/extension/load-commands.ts';
import { loadInstrumentExtension } from '../../instrument/node/extension/load-instrument-extension.ts';
import { provideProjectDialogs } from '../../project/common/dialogs/project-dialogs.ts';
import { eachMessage } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { openProject } from '../../project/node/cli.ts';
import { buildExtensions } from '../common/extension-build.ts';
import { commandLineFolders } from './expected-folders.ts';

// The build in the common folder gets no writer handed to it, so the one for node is provided
// once, before the tests run.
provideExtensionWriter(buildInstrumentExtension);

let folder: string;
// Each test needs an empty folder: some expect the project file to be the only thing in it
// afterwards.
beforeEach(async () => void (folder = await mkdtemp(join(tmpdir(), 'extension-build-'))));
afterEach(() => rm(folder, { recursive: true }));

/**
 * A real picture, so that its first 50 bytes alone make a damaged one further down.
 */
const PICTURE = PNG.sync.write(new PNG({ width: 4, height: 4 }));
const CHANNEL = { type: 'discrete', enumeration: 'Channel' };
/**
 * Seven commands, of which a build for the configuration "Default" keeps five. Without usedIn a
 * command belongs to it, and so does OUTPut, which names it. SERVice:LOCK names only "Factory" and
 * SERVice:KEY names none, so both stay out.
 */
const SUBSYSTEMS = [
    { name: 'Common', commands: [{ name: '*RST' }, { name: '*IDN?', response: { type: [{ type: 'arbitrary-ascii' }], description: 'Maker, type' } }] },
    {
        name: 'SOURce',
        commands: [
            {
                name: '[SOURce[1|2]:]VOLTage[:LEVel]',
                description: 'Sets <it> & more.\nAt once.',
                helpLink: 'source.html#volt',
                parameters: [
                    { name: 'level', type: [{ type: 'nr2' }, { type: 'quoted-string' }], isOptional: false, description: 'In "V"' },
                    { name: 'channel', type: [CHANNEL], isOptional: true }
                ]
            },
            { name: '[SOURce[1|2]:]VOLTage[:LEVel]?', response: { type: [{ type: 'nr3' }] } },
            { name: 'OUTPut', parameters: [{ name: 'state', type: [{ type: 'boolean' }] }], sendsBackDataBlock: true, usedIn: ['Default'] },
            { name: 'SERVice:LOCK', usedIn: ['Factory'] },
            { name: 'SERVice:KEY', usedIn: [] }
        ]
    }
];
/**
 * The file name comes from extensionName and idfRevisionNumber, here "Meter-1.2.zip", while
 * idfGuid becomes the id of the extension. Rows below change one of these to provoke a clash.
 */
const DEFINITION = { name: 'Meter', buildConfiguration: 'Default', extensionName: 'Meter', idfGuid: 'a-b-c', idfRevisionNumber: '1.2', idfName: 'Bench Meter', idfAuthor: 'me', idfRevisionComments: 'first' };
const CONFIGURATIONS = [{ name: 'Default', description: 'For the bench', properties: '{"a": 2, "b": 3}' }, { name: 'Factory' }];

/**
 * The parts are spread last and replace whole keys at the top: a test that gives scpi loses all of
 * SUBSYSTEMS, and scpi: undefined removes the key, as JSON.stringify leaves it out. Only the
 * general settings are merged one by one.
 */
async function build(parts: object, general: object = {}) {
    const settings = { general: { projectType: 'zidi', commandsProtocol: 'SCPI', ...general }, build: { configurations: CONFIGURATIONS } };
    await writeFile(join(folder, 'meter.qel-project'), JSON.stringify({ settings, extensionDefinitions: [DEFINITION], scpi: { subsystems: SUBSYSTEMS, enums: [{ name: 'Channel', members: [{ name: 'CH1', value: '1' }] }] }, ...parts }));
    const { store } = await openProject(join(folder, 'meter.qel-project'));
    const paths = await buildExtensions(store, commandLineFolders);
    const { messages } = store.outputSectionsStore.getSection(Section.OUTPUT).messages;
    return { paths, texts: Array.from(eachMessage(messages), ({ text }) => text) };
}

/**
 * Goes through the loaders instead of looking into the files, so a test also fails when writer and
 * reader disagree. The prefix "docs:" comes back in front of help links.
 */
async function unpack(path: string) {
    const unpacked = join(folder, 'unpacked');
    await zipExtract(path, unpacked);
    return { extension: (await loadInstrumentExtension(unpacked))!, ...(await loadCommandsFromExtensionFolder(unpacked, 'docs:')) };
}

test('what a project says of an instrument is found again in its package', async () => {
    // Of the two help files only source.html is expected in the package: what lies in a folder
    // beginning with a dot stays out.
    await mkdir(join(folder, 'help/.drafts'), { recursive: true });
    for (const name of ['help/source.html', 'help/.drafts/new.html', 'simulator.html']) await writeFile(join(folder, name), '<p>');
    await writeFile(join(folder, 'panel.qel-project'), JSON.stringify({ settings: { general: { title: 'Panel', icon: 'material:bolt' } } }));
    const action = { type: 'scpi-commands', data: '*RST' };
    const shortcut = (name: string, usedIn?: string[]) => ({ id: name, name, action, keybinding: 'f4', showInToolbar: true, requiresConfirmation: false, usedIn });
    const properties = { a: 1, connection: { webSimulator: { src: 'sim/index.html', files: [['simulator.html', 'sim/index.html']] } } };
    const { paths, texts } = await build(
        {
            extensionDefinitions: [
                { ...DEFINITION, buildFolder: 'out/packages', properties: JSON.stringify(properties), image: `data:image/png;base64,${PICTURE.toString('base64')}`, useDashboardProjects: [{ projectFilePath: 'panel.qel-project' }] },
                { ...DEFINITION, name: 'Later', idfGuid: 'd', doNotBuild: true },
                { ...DEFINITION, name: 'Nameless', idfGuid: '' }
            ],
            shortcuts: { shortcuts: [shortcut('Reset'), shortcut('Here', ['Default']), shortcut('There', ['Factory']), shortcut('Nowhere', [])] }
        },
        { commandsDocFolder: 'help' }
    );
    // Only the first two messages are compared, so that others may follow them.
    expect(texts.slice(0, 2)).toEqual(['No error and no warning detected', 'Instrument definition file "Meter-1.2.zip" built.']);
    expect(paths).toEqual([join(folder, 'out/packages/Meter-1.2.zip')]);
    // simulator.html has the name that its pair in files gives it, sim/index.html, and
    // panel.qel-project is stored as d0.qel-project.
    expect(await readZipNames(paths[0]!)).toEqual(['package.json', 'Meter.idf', 'Meter.sdl', 'image.png', 'docs/source.html', 'sim/index.html', 'd0.qel-project']);

    const { extension, commands, enums } = await unpack(paths[0]!);
    expect(extension).toMatchObject({ id: 'a-b-c', name: 'Bench Meter', displayName: 'Bench Meter', version: '1.2', author: 'me', revisionComments: 'first', moreDescription: 'For the bench', image: 'image.png' });
    // Both sides set a: the 1 of the definition wins over the 2 of its configuration, while b: 3
    // comes from the configuration alone. The list of files is gone from webSimulator, and the
    // shortcuts "There" and "Nowhere" are missing because their usedIn doesn't name "Default".
    // What remains has no usedIn any more.
    expect(extension.properties).toEqual({
        properties: { a: 1, b: 3, connection: { webSimulator: { src: 'sim/index.html' } } },
        shortcuts: ['Reset', 'Here'].map(name => ({ id: name, name, action, keybinding: 'f4', showInToolbar: true, requiresConfirmation: false })),
        moreDescription: 'For the bench',
        dashboards: [{ title: 'Panel', icon: 'material:bolt' }]
    });
    expect(enums).toEqual([{ name: 'Channel', members: [{ name: 'CH1', value: '1' }] }]);
    // Names don't come back letter for letter: the choice [1|2] turns into <n>, and the colon
    // moves out of the optional part.
    expect(commands.map(({ name }) => name)).toEqual(['*RST', '*IDN?', '[SOURce[<n>]]:VOLTage[:LEVel]', '[SOURce[<n>]]:VOLTage[:LEVel]?', 'OUTPut']);
    const [, identify, voltage, ask, output] = commands;
    expect(identify!.response).toEqual({ type: [{ type: 'arbitrary-ascii' }], description: 'Maker, type' });
    expect(voltage).toMatchObject({ description: 'Sets <it> & more.\nAt once.', helpLink: 'docs:/source.html#volt' });
    // The project gives channel no description, and the loader answers an empty one instead of
    // leaving it out.
    expect(voltage!.parameters).toEqual([
        { name: 'level', type: [{ type: 'nr2' }, { type: 'quoted-string' }], isOptional: false, description: 'In "V"' },
        { name: 'channel', type: [CHANNEL], isOptional: true, description: '' }
    ]);
    expect(ask!.response!.type).toEqual([{ type: 'nr3' }]);
    expect(output).toMatchObject({ sendsBackDataBlock: true, parameters: [{ type: [{ type: 'boolean' }] }] });
});

test('an instrument that speaks no SCPI has its commands in the package file', async () => {
    const commands = [{ command: 'T1?', description: 'Not shown', helpLink: 'all.html#t1' }, { command: 'GO' }];
    const { paths } = await build({ scpi: undefined, instrumentCommands: { commands } }, { commandsProtocol: 'PROPRIETARY' });
    // The SCPI package has an .idf and an .sdl for its commands. Here the one file must carry them
    // all.
    expect(await readZipNames(paths[0]!)).toEqual(['package.json']);
    const { extension, commands: found } = await unpack(paths[0]!);
    // With SCPI, idfName was expected as both names. Here it is only the displayed one.
    expect(extension).toMatchObject({ commandsProtocol: 'PROPRIETARY', name: 'Meter', displayName: 'Bench Meter' });
    expect(found.map(({ name, helpLink }) => [name, helpLink])).toEqual([['T1?', 'docs:/all.html#t1'], ['GO', undefined]]);
});

// Three ways of having nothing: a subsystem without a list of commands, an empty list, and no
// instrumentCommands at all.
test.each([
    ['SCPI', { scpi: { subsystems: [{ name: 'Empty' }], enums: [] } }],
    ['PROPRIETARY', { scpi: undefined, instrumentCommands: { commands: [] } }],
    ['PROPRIETARY', { scpi: undefined }]
])('a package may only bring other things than commands (%s, %j)', async (commandsProtocol, parts) => {
    const { paths, texts } = await build(parts, { commandsProtocol });
    // Having no commands is told, but unlike the faults below it doesn't stop the package.
    expect(texts).toContainEqual(expect.stringContaining('"Meter" has no commands'));
    const { extension, commands } = await unpack(paths[0]!);
    expect([extension.id, commands]).toEqual(['a-b-c', []]);
});

/**
 * Makes one definition of each argument, laid over DEFINITION. So of({}, { name: 'Other' }) is the
 * plain Meter with a second one beside it that shares its id and file name.
 */
const of = (...definitions: object[]) => ({ extensionDefinitions: definitions.map(more => ({ ...DEFINITION, ...more })) });

// A row holds its title, the parts of the project, the start or a piece of the first message, and
// general settings if needed. "METER" and "Meter" clash although they differ in case. One fault
// stops everything: beside "V/I" stands a faultless Meter, and it isn't written either.
test.each<[string, object, string, object?]>([
    ['two definitions for one file', of({}, { name: 'Other', idfGuid: 'd', extensionName: 'METER' }), '"Meter" and "Other" would both be written to "METER-1.2.zip"'],
    ['a name that no file can have', of({}, { extensionName: 'V/I' }), 'No file can be called "V/I"'],
    ['an id that no folder can have', of({ idfGuid: 'con' }), 'No file can be called "con"'],
    ['a damaged picture', of({ image: `data:image/png;base64,${PICTURE.subarray(0, 50).toString('base64')}` }), `The image of "Meter" can't be used`],
    ['a missing picture', of({ image: 'meter.png' }), `The image of "Meter" can't be used`],
    ['properties that are no JSON', of({ properties: '{' }), `The properties of "Meter" can't be read`],
    ['a dashboard that is missing', of({ useDashboardProjects: [{ projectFilePath: 'gone.qel-project' }] }), 'The dashboard "gone.qel-project" doesn\'t exist'],
    ['no folder for help', {}, `The documentation folder "gone" doesn't exist`, { commandsDocFolder: 'gone' }]
])('%s is told before anything is written', async (_, parts, error, general) => {
    const { paths, texts } = await build(parts, general);
    expect(paths).toEqual([]);
    expect(texts[0]).toContain(error);
    // Nothing but the project file that the test wrote itself, so no folder and no half package
    // stays behind.
    expect(await readdir(folder)).toEqual(['meter.qel-project']);
});

/**
 * The first of the pair is the file on disk, the second its name in the package.
 */
const simulatorFile = (path: string) => ({ properties: JSON.stringify({ connection: { webSimulator: { files: [[path, 'index.html']] } } }) });

// The picture is in a folder of its own outside the project, so its place is what counts, not its
// content. "." is the project's own folder, which findUnexpected accepts as help only if
// isOwnProject agrees. "link" lies inside that folder but is judged by where it leads.
test.each<[string, object, object?]>([
    ['a dashboard', { useDashboardProjects: [{ projectFilePath: '/dev/zero' }] }],
    ['a file of a simulator', simulatorFile('/dev/zero')],
    ['a picture', { image: join(import.meta.dirname, '../../../resources/extensions/d0bd5af9-6a75-4a5e-8f0e-3d6e9d0a7c41/image.png') }],
    ['help', {}, { commandsDocFolder: '..' }],
    ['all that lies beside the project, as help,', {}, { commandsDocFolder: '.' }],
    ['help behind a link', {}, { commandsDocFolder: 'link' }]
])("%s that is not the project's own comes into no package unless the user agrees", async (_, definition, general) => {
    await symlink(tmpdir(), join(folder, 'link'));
    const { paths, texts } = await build(of(definition), general);
    expect(paths).toEqual([]);
    expect(texts).toContainEqual(expect.stringMatching(/^No package is built: ".*" is not the project's own/));
});

test.each([
    ['a dashboard', { useDashboardProjects: [{ projectFilePath: '/dev/zero' }] }],
    ['a file of a simulator', simulatorFile('/dev/zero')]
])('%s that never ends is no file', async (_, definition) => {
    vi.stubEnv('BRIVON_USER_DATA', folder);
    // Agreeing gets past the question that stops the test above, so the reading itself is reached.
    // /dev/zero gives bytes without end: it must be refused before anyone tries to read it whole.
    provideProjectDialogs({ agree: async () => true });
    const { paths, texts } = await build(of(definition));
    // The answer is shared by all tests of the module. It goes back to no before the expectations,
    // since one that fails would skip whatever follows it.
    provideProjectDialogs({ agree: async () => false });
    vi.unstubAllEnvs();
    expect(paths).toEqual([]);
    expect(texts).toContainEqual(expect.stringContaining('"/dev/zero" is not a file'));
});

test('a package takes the place of an earlier one, and of nothing else', async () => {
    const { paths: [path] } = await build({});
    expect((await build(of({ idfAuthor: 'you' }))).paths).toEqual([path]);
    expect((await unpack(path!)).extension.author).toBe('you');
    // The same file name with another id: the package there belongs to a different extension, so
    // it is kept and the build answers no paths.
    const { paths, texts } = await build(of({ idfGuid: 'another' }));
    expect(paths).toEqual([]);
    expect(texts).toContainEqual(expect.stringContaining('is another thing than this extension'));
    expect(existsSync(path!)).toBe(true);
    // A link that leads to nothing yet would make a file wherever its author wanted.
    const elsewhere = `${folder}-elsewhere`;
    await rm(path!);
    // existsSync follows links and would call this place free.
    await symlink(elsewhere, path!);
    // The elements are evaluated from left to right, so the build has ended when existsSync looks
    // for the file.
    expect([(await build({})).paths, existsSync(elsewhere)]).toEqual([[], false]);
});
