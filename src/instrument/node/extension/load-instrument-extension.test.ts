/*
 * Builds small extension folders on disk and reads them twice over: `loadInstrumentExtension`
 * gives the descriptor, `loadCommandsFromExtensionFolder` the commands. The folders come from
 * `folderOf`, a new one for each call, so that files written while loading don't reach another
 * test. The last group reads the shipped extensions in place and checks that their commands, help
 * pages and enumerations fit together.
 */
import { mkdtemp, mkdir, readdir, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { commandsToTree } from '../../common/scpi/mnemonic-tree.ts';
import { loadCommandsFromExtensionFolder } from './load-commands.ts';
import { loadInstrumentExtension } from './load-instrument-extension.ts';

/**
 * Puts the files into a new temporary folder. An empty "docs" is always there too: it shows up in
 * the listings below, and serves as a name that exists but can't be read as a file.
 */
async function folderOf(files: Record<string, string | Buffer>): Promise<string> {
    const folder = await mkdtemp(join(tmpdir(), 'extension-'));
    await mkdir(join(folder, 'docs'));
    for (const [name, content] of Object.entries(files)) await writeFile(join(folder, name), content);
    return folder;
}

/**
 * The comment on the revision is in the singular here, so the descriptor gets it through the
 * fallback for `revisionComment`. The file with the commands is named in small letters, which
 * matters to the test with other letters.
 */
const IDF = `<ScpiConfigurations guid="0-1-2" name="Meter" firmwareVersion="3.1" author="me" revisionComment="first">
    <File type="sdl" name="meter.sdl"/></ScpiConfigurations>`;

describe('an extension folder', () => {
    // The first load finds no package file, and writes one together with ".editable". The second
    // load therefore takes another path: it reads the package file, and knows from ".editable"
    // instead of from the missing package that the user may change it. Both must give the same
    // descriptor.
    it('with definition files alone becomes an editable package', async () => {
        const folder = await folderOf({ 'METER.IDF': IDF });
        const first = await loadInstrumentExtension(folder);
        expect(first).toMatchObject({ id: '0-1-2', name: 'Meter', version: '3.1', author: 'me', revisionComments: 'first' });
        expect(first).toMatchObject({ isEditable: true, commandsProtocol: 'SCPI', commandLineEnding: 'newline' });
        expect((await readdir(folder)).sort()).toEqual(['.editable', 'METER.IDF', 'docs', 'package.json']);
        expect(await loadInstrumentExtension(folder)).toEqual(first);
    });

    // Without a definition file the protocol is proprietary. "crlf" is no known line ending and
    // gives way to the default of that protocol, "no-line-ending"; "carriage-return" is known and
    // stays.
    it('with a package file alone speaks a protocol of its own', async () => {
        const load = async (commandLineEnding: string) =>
            loadInstrumentExtension(
                await folderOf({ 'package.json': JSON.stringify({ id: 'meter', name: 'Meter', brivon: { properties: { commandLineEnding } } }) })
            );
        expect(await load('crlf')).toMatchObject({ id: 'meter', commandsProtocol: 'PROPRIETARY', commandLineEnding: 'no-line-ending' });
        expect(await load('carriage-return')).toMatchObject({ commandLineEnding: 'carriage-return', isEditable: false });
    });

    // The first three have neither a package file nor a readable definition with a `guid`, so
    // there is nothing to identify them by. The last three have a section for this application,
    // which makes the id count: a missing one becomes an empty text, and ".." is refused although
    // it has no slash, since the id names the folder of the extension.
    it.each([
        ['nothing in it', {}, 'Unknown extension type!'],
        ['a definition without an id', { 'a.idf': '<ScpiConfigurations/>' }, 'Unknown extension type!'],
        ['a broken definition', { 'a.idf': '<ScpiConfigurations guid="1">' }, 'Unknown extension type!'],
        ['a broken package file', { 'package.json': '{' }, "can't be read"],
        ['no id', { 'package.json': '{"brivon":{}}' }, 'no usable id'],
        ['an id that leads elsewhere', { 'package.json': '{"id":"../../home","brivon":{}}' }, 'no usable id'],
        ['an id that is a folder of its own', { 'package.json': '{"id":"..","brivon":{}}' }, 'no usable id']
    ])('with %s is refused', async (_, files, error) => {
        await expect(loadInstrumentExtension(await folderOf(files))).rejects.toThrow(error);
    });

    // The id is checked before a bare definition gets its package file. In the other order,
    // ".editable" and "package.json" would be left in a folder that is then refused.
    it('with an id that leads elsewhere is left as it was', async () => {
        const folder = await folderOf({ 'a.idf': '<ScpiConfigurations guid="../x"/>' });
        await expect(loadInstrumentExtension(folder)).rejects.toThrow('no usable id');
        expect(await readdir(folder)).toEqual(['a.idf', 'docs']);
    });

    // Without the section `brivon` the package belongs to somebody else. That is no error, and its
    // id isn't checked.
    it('of another application gives nothing', async () => {
        expect(await loadInstrumentExtension(await folderOf({ 'package.json': '{"id":"x"}' }))).toBeUndefined();
    });
});

describe('commands', () => {
    // Gives three commands: a command and a query at VOLTage, and a command at MEASure itself.
    // SCALar is a default node with an optional suffix, so it stands in brackets as
    // "[:SCALar[<n>]]". Of the two help links one begins with a colon and the other doesn't; both
    // have to be matched to their command, and the question mark tells them apart.
    const SDL = `<ScpiDefinition>
        <GlobalDefinitions><Enum name="Range"><Member mnemonic="MAXimum" value="1"/></Enum></GlobalDefinitions>
        <SubsystemCommands><RootNode mnemonic="MEASure">
            <Node mnemonic="SCALar" numericSuffix="optional" default="true">
                <Node mnemonic="VOLTage"><SubsystemCommand>
                    <Synopsis>Measures</Synopsis>
                    <HelpLinks><HelpLink name=":MEASure[:SCALar[&lt;n&gt;]]:VOLTage" url="a.html"/><HelpLink name="MEASure[:SCALar[&lt;n&gt;]]:VOLTage?" url="b.html"/></HelpLinks>
                    <CommandSyntaxes><CommandSyntax sendsBackDataBlock="1"/></CommandSyntaxes>
                    <QuerySyntaxes><QuerySyntax><Parameters>
                        <Parameter name="range" optional="true"><ParameterType><Character><EnumRef name="Range"/></Character></ParameterType></Parameter>
                        <Parameter><ParameterType><DecimalNumeric/><DataBlock/><ArbitraryBlock/></ParameterType></Parameter>
                    </Parameters><Responses><Response><ResponseType><NonStandardDataBlock/></ResponseType></Response></Responses></QuerySyntax></QuerySyntaxes>
                </SubsystemCommand></Node>
            </Node>
            <SubsystemCommand><CommandSyntaxes><CommandSyntax/></CommandSyntaxes></SubsystemCommand>
        </RootNode></SubsystemCommands>
    </ScpiDefinition>`;

    it('are read from the definition files', async () => {
        const { commands, enums } = await loadCommandsFromExtensionFolder(await folderOf({ 'a.idf': IDF, 'meter.sdl': SDL }), 'docs:');
        expect(enums).toEqual([{ name: 'Range', members: [{ name: 'MAXimum', value: '1' }] }]);
        // The command comes before the query of the same node, and `sendsBackDataBlock` belongs to
        // the command alone.
        expect(commands.map(({ name, helpLink, sendsBackDataBlock }) => [name, helpLink, sendsBackDataBlock])).toEqual([
            ['MEASure[:SCALar[<n>]]:VOLTage', 'docs:/a.html', true],
            ['MEASure[:SCALar[<n>]]:VOLTage?', 'docs:/b.html', false],
            ['MEASure', undefined, false]
        ]);
        expect(commands[1].response?.type).toEqual([{ type: 'non-standard-data-block' }]);
        // The second parameter has no name and is called "1" instead. Its three types stay in
        // their order, and both kinds of block become "data-block". Without the attribute
        // `optional` a parameter is required.
        expect(commands[1].parameters.map(({ name, isOptional, type }) => [name, isOptional, type])).toEqual([
            ['range', true, [{ type: 'discrete', enumeration: 'Range' }]],
            ['1', false, [{ type: 'nr2' }, { type: 'data-block' }, { type: 'data-block' }]]
        ]);
    });

    // U+FEFF becomes the bytes FF FE in this encoding, by which `readDefinition` recognises it.
    // The definition asks for "meter.sdl" while the file is "METER.SDL", so where the file system
    // tells the two apart, it is found by comparing names in small letters.
    it('are read from files in UTF-16 whose names were written in other letters', async () => {
        const folder = await folderOf({ 'a.idf': Buffer.from(`\ufeff${IDF}`, 'utf16le'), 'METER.SDL': Buffer.from(`\ufeff${SDL}`, 'utf16le') });
        expect((await loadCommandsFromExtensionFolder(folder, 'docs:')).commands).toHaveLength(3);
    });

    // The two names fail differently: "missing.sdl" isn't found, while "docs" is found but is a
    // folder, so that reading it throws. Both end with a warning and the commands of the package
    // file. When that is missing as well, the error reaches the caller.
    it.each(['missing.sdl', 'docs'])('are read from the package file when "%s" holds none', async name => {
        const brivon = { instrumentCommands: [{ command: 'GO', helpLink: 'go.html' }] };
        const folder = await folderOf({ 'a.idf': IDF.replace('meter.sdl', name), 'package.json': JSON.stringify({ brivon }) });
        const { commands } = await loadCommandsFromExtensionFolder(folder, 'docs:');
        expect(commands).toMatchObject([{ name: 'GO', helpLink: 'docs:/go.html', parameters: [] }]);
        await expect(loadCommandsFromExtensionFolder(await folderOf({}), 'docs:')).rejects.toThrow('package.json');
    });
});

// The folders are listed while the tests are being collected, because `it.each` needs them to make
// a test for each.
describe('the extensions that come with the application', async () => {
    const root = join(import.meta.dirname, '../../../../resources/extensions');

    it.each(await readdir(root))('%s is complete', async id => {
        const folder = join(root, id);
        const extension = await loadInstrumentExtension(folder);
        // The folder has to be named after the id. That it isn't editable also shows that it has a
        // package file of its own, so loading writes nothing into the resources.
        expect(extension).toMatchObject({ id, image: 'image.png', version: '1.0.0', isEditable: false });
        const { commands, enums } = await loadCommandsFromExtensionFolder(folder, folder);
        // Nobody knows what any text instrument understands.
        if (extension!.commandsProtocol !== 'SCPI') return expect(commands).toEqual([]);
        // Other nodes may be there too; these three are the least that a SCPI instrument has to
        // offer here.
        expect(commandsToTree(commands).nodes!.map(({ mnemonic }) => mnemonic)).toEqual(expect.arrayContaining(['*IDN', 'SYSTem', 'STATus']));
        const pages = new Set(await readdir(join(folder, 'docs')));
        const enumNames = enums.map(({ name }) => name);
        for (const { name, helpLink, description, parameters, response } of commands) {
            // Takes the page between the last slash and the anchor: "docs/a.html#idn" gives
            // "a.html". A link without an anchor gives undefined, which is none of the pages. The
            // name of the command is passed along to show which one failed.
            expect(pages, name).toContain(/\/([^/#]+)#\w+$/.exec(helpLink!)?.[1]);
            expect(description, name).not.toBe('');
            // A response belongs to queries and to nothing else.
            expect(response === undefined, name).toBe(!name.endsWith('?'));
            for (const { type } of [...parameters, ...(response ? [response] : [])]) {
                expect(type[0]?.type, name).toBeDefined();
                // A type refers to its enumeration by name, so a name that `enums` lacks would
                // leave the parameter without values.
                if (type[0].enumeration) expect(enumNames).toContain(type[0].enumeration);
            }
        }
    });
});
