/*
 * Builds projects and looks at raw records of their images by byte offsets, instead of going
 * through `readImage`. Offsets from the root depend on the kind of project: the part that all
 * images share starts at byte 4 for LVGL and at byte 36 for others. That is why the second test,
 * which puts the same call into both kinds, gets the place of the flows as a parameter.
 */
import { expect, test } from 'vitest';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import '../../../actions/common/register-actions.ts';
import { buildAssets } from '../../../build/common/build-assets.ts';
import '../../../pages/common/register-pages.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { openImage } from './open-image.ts';
import type { RecordReader } from './record-reader.ts';

const INTEGER = 7;

/**
 * The count is at `offset` and the reference to the block 4 bytes on; in the block, records of
 * `size` bytes follow each other directly. With a count of 0 the block isn't touched, so it may be
 * absent.
 */
function readPacked(record: RecordReader, offset: number, size: number): RecordReader[] {
    const block = record.reference(offset + 4);
    return Array.from({ length: record.uint32(offset) }, (_, index) => block!.at(index * size));
}

test('an image for LVGL says what the map of others says: structures, JSON values, and the inputs for structures', () => {
    const { components, connectionLines } = describeFlow(
        { at: { type: 'Constant', value: '{x: 1}' }, out: { type: 'Log', value: '"x"', customInputs: [{ name: 'free', type: 'any' }, { name: 'point', type: 'struct:Point' }] } },
        ['at.value -> out.point']
    );
    const project = openProject({
        projectType: 'lvgl',
        flowSupport: true,
        general: { colorBpp: '16' },
        enums: [{ name: 'Mode', members: [{ name: 'on', value: 5 }] }],
        structures: [{ name: 'Point', fields: [{ name: 'x', type: 'double' }, { name: 'mode', type: 'enum:Mode' }, { name: 'next', type: 'array:struct:Point' }] }],
        globalVariables: [{ name: 'data', type: 'json', defaultValue: 'JSON({"a": [1, 2]})' }],
        userPages: [{ name: 'Main', components, connectionLines }]
    });
    const { root, has16Bits } = openImage(buildAssets(project).GUI_ASSETS_DATA);
    const [point, ...others] = root.list(36);
    expect([others.length, point!.textAt(4), has16Bits]).toEqual([0, 'Point', false]);
    const number = point!.uint32(0);
    const fields = readPacked(point!, 8, 12).map(field => [field.textAt(0), field.uint32(4), field.int32(8)]);
    // An enum field has the integer type, and here 5, the value of its only member, as third
    // number. An array of structures is the structure's own number with bit 16 set.
    expect(fields).toEqual([['x', 12, 0], ['mode', INTEGER, 5], ['next', (1 << 16) | number, 0]]);
    expect(root.list(44).map(text => text.text())).toEqual(['{"x":1}', '{"a":[1,2]}']);
    // 24 is offset 20 of the shared part, moved by the 4 bytes in front of it.
    const flow = root.reference(24)!.list(0)[0]!;
    // Each record has the number of an input, which picks its byte among the flow's input flags,
    // and the type.
    const inputs = readPacked(flow, 48, 8).map(input => ({ flags: flow.reference(20)!.uint8(input.uint16(0)), type: input.uint32(4) }));
    // Only `point` is listed, not `free`. The bits for sequence and optional inputs, 1 and 2, are
    // clear.
    expect(inputs).toEqual([{ flags: 16 + 4, type: number }]);
});

test.each([
    ['lvgl', 24, [0xf000, INTEGER, 0]],
    ['firmware', 56, [0xe000]]
])('what a call gives to a property ends with its type only where nothing but the image tells that: %s', (projectType, flowsAt, end) => {
    const call = { type: 'CallAction', action: 'Beep', userPropertyValues: { values: { count: 'seven' } } };
    const project = openProject({
        projectType,
        flowSupport: true,
        globalVariables: [{ name: 'seven', type: 'integer', defaultValue: '7' }],
        userPages: [{ name: 'Main', ...describeFlow({ call }) }],
        actions: [{ name: 'Beep', implementationType: 'flow', ...describeFlow({ start: 'Start' }), userProperties: [{ id: 'count', name: 'count', type: 'integer' }] }]
    });
    const { root } = openImage(buildAssets(project).GUI_ASSETS_DATA);
    const [component] = root.reference(flowsAt)!.list(0)[0]!.list(0);
    // The first word is left out, and only as many are compared as the row expects.
    expect([...component!.list(12)[0]!.words()].slice(1, 1 + end.length)).toEqual(end);
});
