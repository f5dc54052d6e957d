import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { Assets } from '../assets/asset-collector.ts';
import { buildImage, compressImage, writeRoot } from '../image/asset-image.ts';
import { HEADER_SIZE } from '../image/format.ts';
import { DummyDataBuffer } from '../image/data-buffer.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import { compressBlockInSteps } from './compress-block.ts';
import { unpackBlock } from './unpack-block.ts';

const compressBlock = (input: Uint8Array) => atOnce(compressBlockInSteps(input));

/** Unpacks with the system's own library, and says how small that would have made it. */
const OTHER = `
import ctypes, sys
size = int(sys.argv[1])
block = sys.stdin.buffer.read()
library = ctypes.CDLL('liblz4.so.1')
output = ctypes.create_string_buffer(size + 1)
assert library.LZ4_decompress_safe(block, output, len(block), size) == size
packed = ctypes.create_string_buffer(size * 2 + 100)
sys.stdout.buffer.write(output.raw[:size] + library.LZ4_compress_HC(output, packed, size, len(packed), 12).to_bytes(4, 'little'))
`;

const text = readFileSync('tests/data/projects/thermostat-dashboard.qel-project');

const inputs: Record<string, Uint8Array> = {
    nothing: new Uint8Array(0),
    'one byte': Uint8Array.of(7),
    'twelve equal bytes': new Uint8Array(12),
    'thirteen equal bytes': new Uint8Array(13),
    zeros: new Uint8Array(200_000),
    'no repetition': Uint8Array.from({ length: 1000 }, (_, index) => (index * index * 31) >> 3),
    text
};

for (const [name, input] of Object.entries(inputs))
    test(`${name}: other programs can unpack the block, and make it hardly smaller`, () => {
        const block = compressBlock(input);
        expect(unpackBlock(block, input.length)).toEqual(new Uint8Array(input));
        const answer = execFileSync('python3', ['-c', OTHER, String(input.length)], { input: block, maxBuffer: 1e9 });
        expect(Buffer.compare(answer.subarray(0, input.length), input)).toBe(0);
        expect(block.length).toBeLessThanOrEqual(answer.readUInt32LE(input.length) * 1.02);
    });

test('a damaged block is refused, whatever is wrong', () => {
    const input = text.subarray(0, 500);
    const block = compressBlock(input);
    expect(() => unpackBlock(block.subarray(0, -3), 500)).toThrow('damaged');
    expect(() => unpackBlock(block, 499)).toThrow('damaged');
    for (let position = 0; position < block.length; position++) {
        const damaged = block.slice();
        damaged[position]! ^= 0xff;
        try {
            expect(unpackBlock(damaged, 500)).toHaveLength(500);
        } catch (error) {
            expect((error as Error).message).toContain('damaged');
        }
    }
});

test('the compressed image holds the size of its body', () => {
    const assets = new Assets(openProject({ projectType: 'firmware', flowSupport: true }), 'buildFiles', 'Default');
    writeRoot(assets, new DummyDataBuffer());
    const image = buildImage(assets);
    const compressed = compressImage(assets, image);
    expect(new TextDecoder().decode(compressed.subarray(0, 4))).toBe('~qel');
    const size = new DataView(compressed.buffer).getUint32(8, true);
    expect(unpackBlock(compressed.subarray(HEADER_SIZE), size)).toEqual(image.slice(HEADER_SIZE));
});
