/*
 * Checks the bytes that DataBuffer lays out, the errors it throws and the order in which
 * DummyDataBuffer runs its callbacks. Most tests fill a buffer through a helper that also
 * finalizes it, then compare bytes or 32-bit words; those on mistakes use an unfinished buffer.
 */
import { describe, expect, test } from 'vitest';
import { DataBuffer, DummyDataBuffer } from './data-buffer.ts';

/**
 * The buffer is read after finalize, which replaces the array by one cut to size.
 */
function write(fill: (buffer: DataBuffer) => void, utf8Support = true): Uint8Array {
    const buffer = new DataBuffer(utf8Support);
    fill(buffer);
    buffer.finalize();
    return buffer.buffer;
}

/**
 * Int32Array needs a length that is a multiple of four, which padding provides here.
 */
const words = (bytes: Uint8Array) => [...new Int32Array(bytes.slice().buffer)];

// A zero byte ends each text, then padding follows: 'abcd' needs 5 bytes and so takes 8.
test.each([
    ['', 4],
    ['abc', 4],
    ['abcd', 8]
])('the text %j takes %i bytes', (text, size) => {
    expect(write(buffer => buffer.writeString(text))).toHaveLength(size);
});

test('texts are UTF-8 or have one byte for each character', () => {
    expect([...write(buffer => buffer.writeString('é'))]).toEqual([0xc3, 0xa9, 0, 0]);
    expect([...write(buffer => buffer.writeString('é'), false)]).toEqual([0xe9, 0, 0, 0]);
});

test('what is deferred follows breadth first, lists that wait for the rest come last', () => {
    const late: number[] = [];
    const bytes = write(buffer => {
        // The list is still empty at this point. Its callback runs once the other records are
        // written and have filled it; only the 8 bytes of its head are reserved now.
        buffer.writeFutureArray(() => buffer.writeNumberArray(late, value => buffer.writeUint32(value)));
        buffer.writeArray([10, 20], item => {
            buffer.writeUint32(item);
            buffer.writeArray([item + 1], inner => {
                buffer.writeUint32(inner);
                late.push(inner);
            });
        });
    });
    // Offsets count from their own place. The late head has its offset at byte 4 and its values at
    // byte 64, hence 60; the table's first entry at byte 16 points to the record at 24, hence 8.
    expect(words(bytes)).toEqual([
        // two late values, far behind; two records through a table of offsets
        ...[2, 60, 2, 4],
        ...[8, 16],
        // the records with a list of one each, then the tables, then what is in the lists
        ...[10, 1, 16, 20, 1, 8],
        ...[8, 8],
        ...[11, 21],
        ...[11, 21]
    ]);
});

test('records of eight bytes begin at a multiple of eight', () => {
    const bytes = write(buffer => buffer.writeArray([1.5], value => buffer.writeDouble(value), 8));
    // The table entry at byte 8 ends at 12, so four zero bytes bring the record to 16, which is 8
    // from the entry.
    expect(words(bytes).slice(0, 4)).toEqual([1, 4, 8, 0]);
    expect(new DataView(bytes.buffer).getFloat64(16, true)).toBe(1.5);
});

describe('mistakes', () => {
    test.each([
        ['a value at the wrong place', (buffer: DataBuffer) => buffer.writeUint32(1), 'invalid offset 4'],
        ['a text at the wrong place', (buffer: DataBuffer) => buffer.writeString(''), 'invalid offset 9'],
        ['a value that is too great', (buffer: DataBuffer) => buffer.writeUint16NonAligned(70_000), 'out of range'],
        ['a value that is no number', (buffer: DataBuffer) => buffer.writeUint16NonAligned(NaN), 'out of range'],
        ['more than the buffer holds', (buffer: DataBuffer) => [...'ab'].forEach(() => write16MB(buffer)), 'need more than 32 MB']
    ])('%s ends the build', (_, fail, message) => {
        const buffer = new DataBuffer(true);
        // One byte puts the offset at 1, so writers that need a multiple of four fail with their
        // own check number. The non-aligned one gets past that and fails on the range.
        buffer.writeUint8(1);
        expect(() => fail(buffer)).toThrow(message);
    });

    // Padding comes first because byte arrays must begin at a multiple of four. The first block
    // fits; the second would end 4 bytes beyond 32 MB.
    const write16MB = (buffer: DataBuffer) => {
        buffer.addPadding();
        buffer.writeUint8Array(new Uint8Array(16 * 1024 * 1024));
    };

    test('a byte that can not hold its value stays 0 and is reported', () => {
        const reported: number[] = [];
        const buffer = new DataBuffer(true, value => reported.push(value));
        for (const value of [300, 255, -1]) buffer.writeUint8(value);
        // Cut by size, as without finalize the array still has its full first capacity. A rejected
        // value keeps its place, so 255 stays second.
        expect([[...buffer.buffer.slice(0, buffer.size)], reported]).toEqual([[0, 255, 0], [300, -1]]);
    });
});

test('the dry run calls every writer at once, in order', () => {
    const calls: unknown[] = [];
    const buffer = new DummyDataBuffer();
    buffer.writeFutureArray(() => calls.push('late'));
    buffer.writeArray(['a', 'b'], (item, position) => buffer.writeObjectOffset(() => calls.push([item, position])));
    // The future list comes first here, unlike in a real image, and size stays 0.
    expect([calls, buffer.size]).toEqual([['late', ['a', 0], ['b', 1]], 0]);
});
