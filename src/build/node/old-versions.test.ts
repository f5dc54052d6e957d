/*
 * Builds sample projects of old versions and reads the results back as a device would find them.
 * The samples are copied once into a folder that all tests share, and each test runs the build
 * command there, expects 0 and decodes what was written with the readers of read-old-data.
 * Expected values are written out in full, with a widget's leading numbers joined into one string.
 * The last test checks instead that a C++ compiler accepts the code without a warning.
 */
import { spawnSync } from 'node:child_process';
import { cp, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import '../../actions/common/actions-part.ts';
import '../../widgets/common/widgets-part.ts';
import { unpackBlock } from '../common/lz4/unpack-block.ts';
import { buildCommands } from './cli.ts';
import { OLD_PROJECTS_WITH_ODD_NAMES } from './testing/odd-names.ts';
import { readArray, readColors, readDocument, readNames, readRegions, readStyles, readVersion1 } from './testing/read-old-data.ts';

/**
 * Set before the first test and removed after the last. The tests write into it under different
 * names, so they don't depend on one another.
 */
let folder: string;
/**
 * Runs the first of the build commands and resolves to its result, which is 0 in each test here.
 */
const build = (name: string) => buildCommands[0]!.run(join(folder, `${name}.qel-project`));
const read = (path: string) => readFile(join(folder, path), 'utf8');

beforeAll(async () => {
    folder = makeProgramFolder('old');
    // The build writes beside the project, so it works on a copy and the data in the repository
    // stays as it is.
    await cp(join(import.meta.dirname, '../../../tests/data/old-versions'), folder, { recursive: true });
    vi.spyOn(console, 'log').mockReturnValue();
});
afterAll(() => rm(folder, { recursive: true }));

test('devices of version 1 find what the project holds', async () => {
    expect(await build('power-supply-version-1')).toBe(0);
    const code = await read('built-version-1/gui.cpp');
    // The document is nested as the widgets are: a string of numbers, then what is special to that
    // kind of widget, with children as further lists. Texts are compared after decoding, so line
    // breaks, quotes and the degree sign must survive the way through C.
    expect(readVersion1(readArray(code, 'document'))).toEqual({
        userWidgets: [[['8 0 0 1 2 3 2 1', 1]]],
        pages: [
            [
                '1 0 0 0 0 240 320 1',
                [
                    ['5 0 0 0 0 240 20 1', 'Power\nsupply °C', 1],
                    ['2 1 0 0 20 240 120 1', 1, ['1 0 0 0 0 240 60 1', [['4 2 0 10 5 100 50 2', 3], ['4 5 0 120 5 50 50 2', 2], ['14 0 0 180 5 60 50 1', 1]]]],
                    ['3 4 0 0 140 240 40 1', [['7 0 0 0 0 60 40 1', 1], ['7 0 0 60 0 60 40 3', 2], ['1 0 0 0 0 240 40 1', []]]],
                    ['10 3 1 -10 180 60 30 2', 'Off', 'On "now"'],
                    ['9 0 2 50 180 60 30 2', 'say "hi"', 3, 3],
                    ['8 0 0 110 180 3 2 1', 2]
                ],
                expect.arrayContaining(['0 20 240 5', '0 210 240 110']),
                0
            ],
            [
                '1 0 0 20 40 200 100 3',
                [
                    ['6 0 0 0 0 100 20 1', ''],
                    ['13 2 0 0 20 100 20 2', 2, 3, 5, 3, 2, 2],
                    ['15 2 0 0 40 100 20 2', 3, 5, 2],
                    ['16 5 0 0 60 100 20 2', 3, '<', '+'],
                    ['17 2 0 100 0 100 80 2', 5, 2, 3, 5, 2, 4, 1],
                    ['11 4 0 0 80 150 20 2']
                ],
                ['170 120 50 20'],
                1
            ]
        ]
    });
    // Font, flags, three colours, left and top padding; the colours of the second style are 0x1106, 0x07E0 and 0x8410.
    expect([...readArray(code, 'styles')].slice(14, 25)).toEqual([2, 11, 0, 0x06, 0x11, 0xe0, 0x07, 0x10, 0x84, 5, 3]);
    // Of four bytes "!" the last two are others; the character "1" has no pixels.
    expect([...readArray(code, 'font_data_smooth_digits')].slice(16, 26)).toEqual([4, 2, 2, 255, 255, 0x21, 0x21, 0x20, 0x20, 255]);
    // From the DOCUMENT marker on, the other file must contain the same data; what stands before
    // the marker may differ.
    expect(await read('built-version-1/landscape-Small.cpp')).toContain(code.slice(code.indexOf('// DOCUMENT')).trim());
});

test('devices of version 2 find what the project and its imports hold', async () => {
    expect(await build('power-supply-version-2')).toBe(0);
    const assets = readArray(await read('built-version-2/gui.cpp'), 'assets');
    // The regions have no names, so their order decides which is which. The actions and variables
    // that follow them are read in the test of the script.
    const [document, styles, fonts, bitmaps, colors] = readRegions(assets) as [Uint8Array, Uint8Array, Uint8Array, Uint8Array, Uint8Array];
    const [main, settings, dial] = readDocument(document) as [string, unknown[][], ...number[]][];
    // The four widgets at the end differ in their first four numbers alone, so the rest of the
    // string is added by map.
    expect(main![1]).toEqual([
        ['6 0 0 0 0 480 20 1', 'Power\nsupply °C', 1],
        ['2 1 0 0 20 240 120 1', 2, ['1 0 0 0 0 100 60 1', [['5 2 0 10 5 100 50 2', 3], ['15 0 0 0 5 60 50 1', 3, 4]], 3, 1], 7],
        ['3 1 0 240 20 240 120 1', 2, ['8 0 0 0 0 20 20 4', 3]],
        ['4 3 0 0 140 240 40 1', [['6 0 0 0 0 240 40 2', 'abc', 0], ['6 0 0 0 0 240 40 4', 'abcd', 0]]],
        ['11 3 1 -10 180 60 30 2', 'Off', 'On'],
        ['10 0 0 50 180 60 30 2', 'OK', 3, 5],
        ['12 2 0 110 180 60 30 2', 3],
        ['9 0 0 170 180 3 2 1', 2],
        ...['19 2 0 180', '21 2 0 240', '22 2 0 300', '16 2 0 360'].map(widget => [`${widget} 180 60 30 1`])
    ]);
    expect(settings).toEqual([
        '1 0 0 20 40 200 100 2',
        [
            ['7 0 0 0 0 100 20 1', '', 8, -8],
            ['14 2 0 0 20 100 20 2', 18, 2, 4, 3, 2, 1],
            ['17 4 0 0 60 100 20 2', 3, '-', '+'],
            ['18 2 0 100 0 100 80 2', 4, 2, 3, 3, 2, 1, 1],
            ['20 2 0 0 80 150 20 2', 3, 1, 'up', 'down']
        ],
        0,
        2
    ]);
    expect(dial).toEqual(['1 0 0 0 0 60 50 1', [['5 5 3 1 2 30 20 6', 0]], 0, 0]);
    expect(readStyles(styles)[1]).toBe('73 0 6 3 4 3 4 1 2 3 4 6 5 3 255 5 6 5 6 7 8 9 7');
    // Colours have 16 bits, five for red, six for green and five for blue. A middle grey is 16,
    // 32, 16 and so 0x8000 + 0x0400 + 0x10 = 0x8410.
    expect(readColors(colors)).toEqual({ themes: [['Dark', 0x08a3, 0xef7e, 0x3c5f], ['Bright', 0xffff, 0x10a3, 0x2bfc]], others: [0, 0xffff, 0x8410, 0x07e0, 0xf800] });
    expect(readRegions(fonts)[2]!.slice(0, 4)).toEqual(Uint8Array.of(5, 1, 48, 50));
    expect(readRegions(bitmaps).map(bitmap => [...bitmap.slice(0, 10)])).toEqual([[3, 0, 2, 0, 16, 0, 0, 0, 0, 0xf8], [2, 0, 2, 0, 32, 0, 0, 0, 255, 255]]);

    const compressed = Buffer.from(readArray(await read('built-version-2/compressed-Default.cpp'), 'assets'));
    // The first four bytes are the unpacked length, low byte first, and the packed block starts
    // after them. Unpacked, it must equal the plain assets byte for byte.
    expect(unpackBlock(compressed.subarray(4), compressed.readUInt32LE())).toEqual(assets);
});

test('a script names the things of its master project, and brings copies of its pictures', async () => {
    expect(await build('script-version-2')).toBe(0);
    // A script is built into a binary file, not into C code, so no array has to be found in it
    // first. Its layout is the same length and packed block as above.
    const file = await readFile(join(folder, 'built-script/script-version-2.res'));
    // The gap skips the region of the colours.
    const [document, styles, fonts, bitmaps, , actions, variables] = readRegions(unpackBlock(file.subarray(4), file.readUInt32LE()));
    // Things that are found by name count down from the top of 16 bits: the first is 65535, the
    // second 65534.
    const named = (index: number) => 0x10000 - index;
    // In the second widget named(3) is the variable third and named(2) the action restart, as the
    // lists of names at the end show. The last widget has -2 and 65534 side by side, which are the
    // same 16 bits read with and without a sign.
    expect(readDocument(document!)).toEqual([
        [
            '1 0 0 0 0 480 272 1',
            [
                ['6 0 0 0 0 100 20 9', 'Script', 0],
                [`5 ${named(3)} ${named(2)} 0 20 100 20 9`, 0],
                [`5 ${named(4)} ${named(1)} 0 40 100 20 1`, 0],
                ['9 0 0 0 60 100 20 1', 255],
                ['15 0 0 0 80 100 20 1', -2, named(2)]
            ],
            0,
            0
        ],
        ['1 0 0 0 0 100 20 1', [], 0, 0]
    ]);
    // The script brings no styles or fonts, so a style number such as 9 belongs to the master. The
    // one bitmap is the copied picture.
    expect([readStyles(styles!), fonts!.length, readRegions(bitmaps!).length]).toEqual([[], 0, 1]);
    expect([readNames(actions!), readNames(variables!)]).toEqual([['start', 'restart'], ['first', 'second', 'third', 'uptime']]);
});

test.each(Object.entries(OLD_PROJECTS_WITH_ODD_NAMES))('code of version %s compiles for any names', async (version, project) => {
    await writeFile(join(folder, `odd-${version}.qel-project`), JSON.stringify(project));
    expect(await build(`odd-${version}`)).toBe(0);
    // The generated code is compiled in the folder with -I., so the header it includes has to lie
    // there too.
    await cp(join(import.meta.dirname, 'testing/device.h'), join(folder, 'device.h'));
    // With -c the code is compiled but not linked, so functions it merely declares don't need a
    // body.
    const { stderr } = spawnSync('cc', ['-std=c++11', '-Wall', '-Werror', '-I.', '-c', `odd-${version}.cpp`, '-o', 'odd.o'], { cwd: folder, encoding: 'utf8' });
    // If cc can't be started, stderr is null, and the test fails here as well.
    expect(stderr).toBe('');
});
