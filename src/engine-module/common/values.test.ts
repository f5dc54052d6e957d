/*
 * Writes values into the memory of a flow module and reads them back, to check that both
 * directions agree on type and content. The tests of memory open a module of their own, so that
 * what one allocates can't disturb another. Some go through createWasmValue and getValue, others
 * use the heap views, _malloc and _valueFree directly to check how blocks are shared, reused and
 * refused.
 */
import { expect, test, vi } from 'vitest';
import type { AssetMap } from '../../build/common/assets/asset-map.ts';
import { FLOW_VALUE_TYPE_FLOAT, FLOW_VALUE_TYPE_INT64, FLOW_VALUE_TYPE_UINT64 } from '../../flow/common/types/flow-value-codes.ts';
import { TypesStore } from '../../flow/common/types/types-store.ts';
import { FlowStream } from '../../pages/common/running/flow-stream.ts';
import { createFlowModule, type EngineCallbacks } from './flow-module.ts';
import { clearJSObjects, getJSObjectFromID, getJSObjectID, initJSObjectsMap } from './host-objects.ts';
import { createJsArrayValue, createWasmValue } from './make-value.ts';
import { getArrayValue, getValue } from './read-value.ts';
import { PAYLOAD } from './value-functions.ts';

const fields = [
    { name: 'when', type: 'string' },
    { name: 'count', type: 'integer' },
    { name: 'parts', type: 'array:double' }
];
const types = new TypesStore({ structures: new Map([['Row', { name: 'Row', fields }]]), enums: new Map(), systemEnums: [], objectTypes: new Map() });
/**
 * A constant's number is its position in jsonValues plus one, so these three take 1 to 3, and the
 * first object that is added after them gets 4.
 */
const assetsMap = { types: types.types, typeIndexes: types.typeIndexes, jsonValues: [{ first: true }, 5, [1]] } as unknown as AssetMap;

/**
 * Modules opened here count from 101, which keeps their object numbers apart from engines 1 and 2
 * of the last test.
 */
let instance = 100;
function open() {
    const module = createFlowModule(() => {}, {} as EngineCallbacks);
    return Object.assign(module, { assetsMap, wasmModuleId: ++instance });
}

const json = { a: [1] };
const stream = new FlowStream({ end: () => {}, async *[Symbol.asyncIterator]() {} });
const date = new Date(1e12 + 1);

test.each<[value: unknown, valueType: string, declaredType?: string, read?: unknown]>([
    [undefined, 'undefined'],
    [null, 'null'],
    [true, 'boolean'],
    [2147483647, 'integer'],
    [-2147483648, 'integer'],
    [2147483648, 'double'],
    [1.5, 'double'],
    ['\ufeffžluť\n', 'string'],
    ['', 'string'],
    [date, 'date'],
    [new Uint8Array([0, 255]), 'blob'],
    [new Uint8Array(), 'blob'],
    [json, 'json'],
    [json, 'json', 'json'],
    [stream, 'stream'],
    [new Error('lost'), 'string', undefined, 'Runtime error'],
    [[1, 2.5], 'array:double', 'array:double'],
    [[[1], 'a', [json]], 'array:any', 'any'],
    // Fields take the form that their types have; those that are missing are nothing.
    [{ when: date, count: '7' }, 'struct:Row', 'struct:Row', { when: '2001-09-09 01:46:40.001', count: 7, parts: undefined }]
])('%s crosses the memory as %s', (value, valueType, declaredType, read = value) => {
    const module = open();
    // Without a declared type the value alone decides: 2147483647 still comes back as an integer,
    // while 2147483648 is already a double.
    const address = createWasmValue(module, value, declaredType === undefined ? undefined : types.getValueTypeIndex(declaredType));
    expect(getValue(module, address)).toEqual({ value: read, valueType });
    // The comparison above would accept a copy; a JSON value has to come back as the very same
    // object.
    if (valueType === 'json') expect(getValue(module, address).value).toBe(json);
});

test('records that others write are read by their codes', () => {
    const module = open();
    const address = module._createIntValue(1);
    const readAs = (code: number) => {
        module.HEAPU8[address] = code;
        return getValue(module, address).value;
    };
    // Low word -1, high word 1: both codes are expected to give the low word alone, signed as -1
    // and unsigned as 4294967295. With the high word the result would be 8589934591.
    module.HEAP32[(address + PAYLOAD) >> 2] = -1;
    module.HEAP32[(address + PAYLOAD + 4) >> 2] = 1;
    expect([readAs(FLOW_VALUE_TYPE_INT64), readAs(FLOW_VALUE_TYPE_UINT64)]).toEqual([-1, 4294967295]);
    // Four bytes hold only the nearest float, about 0.100000001, so reading has to round it back
    // to 0.1.
    module.HEAPF32[(address + PAYLOAD) >> 2] = 0.1;
    expect(readAs(FLOW_VALUE_TYPE_FLOAT)).toBe(0.1);
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(readAs(200)).toBeUndefined();
    expect(report).toHaveBeenCalledWith('Unknown type from WASM: 200');
    report.mockRestore();
});

test('an array is read where it is expected, and a structure as far as it goes', () => {
    const module = open();
    const row = module._createArrayValue(1, types.getValueTypeIndex('struct:Row')!);
    const block = module.HEAP32[(row + PAYLOAD) >> 2]! + 8;
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(getArrayValue(module, block, ['array:any'])).toEqual({ value: undefined, valueType: 'undefined' });
    // The array has one element while the structure has three fields, so the result ends after
    // when. The strict comparison matters, as it tells an absent key from one that is undefined.
    expect(getArrayValue(module, block, ['string', 'struct:Row']).value).toStrictEqual({ when: undefined });
    expect(report).toHaveBeenCalledWith('Invalid array value size');
    report.mockRestore();
});

test('what is freed is used again, and shared parts last as long as their last record', () => {
    const module = open();
    const description = createJsArrayValue(types.getValueTypeIndex('array:string')!, ['a'.repeat(100), 'b'], assetsMap);
    const outer = module._createArrayValue(1, types.getValueTypeIndex('array:any')!);
    const inner = createWasmValue(module, description);
    module._arrayValueSetElementValue(outer, 0, inner);
    // The outer array still holds the inner one, so this free must not release the texts.
    module._valueFree(inner);
    expect(getValue(module, outer).value).toEqual([['a'.repeat(100), 'b']]);
    module._valueFree(outer);
    const first = createWasmValue(module, description);
    module._valueFree(first);
    const addresses = Array.from({ length: 100 }, () => {
        const address = createWasmValue(module, description);
        const next = module._malloc(1 << 20);
        module._valueFree(address);
        module._free(next);
        return [address, next];
    });
    // A hundred rounds give 200 addresses; so few different ones are possible only when freed
    // blocks are handed out again.
    expect(new Set(addresses.flat()).size).toBeLessThan(10);
});

test('what grows all the time takes little more room than it has', () => {
    const module = open();
    let last = 0;
    // Each freed text is 50 characters shorter than the next one. The 2000 texts come to about 100
    // million characters in all, yet the heap must stay under 8 MiB.
    for (let length = 1; length < 100_000; length += 50) {
        const next = createWasmValue(module, 'x'.repeat(length));
        module._valueFree(last);
        last = next;
    }
    expect(module.HEAPU8.length).toBeLessThan(2 ** 23);
});

test('a value that is freed twice takes nothing from others', () => {
    const module = open();
    const value = createWasmValue(module, 'a text that needs some room');
    module._valueFree(value);
    // Stands where the text was.
    const block = module._malloc(28);
    module._valueFree(value);
    // Had the second free released the block, the same size could be handed out at the same
    // address again.
    expect(module._malloc(28)).not.toBe(block);
});

test('a list for which there is no room is not made in part', () => {
    const module = open();
    const text = 'x'.repeat(2 ** 20);
    const make = (value: unknown) => createWasmValue(module, value, types.getValueTypeIndex('array:string'));
    // Ends when no block of 1 MiB is left, which _malloc reports as 0. Smaller requests can still
    // succeed after it, as the list with just 'a' shows.
    while (module._malloc(2 ** 20)) {}
    expect([make(['a']) > 0, make(text), make(['a', text])]).toEqual([true, 0, 0]);
});

test('objects have numbers in each engine; the constants of a build come first', () => {
    initJSObjectsMap(assetsMap, 1);
    expect([getJSObjectFromID(1, 1), getJSObjectFromID(3, 1), getJSObjectID(json, 1), getJSObjectID(json, 1)]).toEqual([{ first: true }, [1], 4, 4]);
    expect(getJSObjectID(json, 2)).toBe(1);
    clearJSObjects(1);
    expect(getJSObjectFromID(4, 1)).toBeUndefined();
    clearJSObjects(2);
});
