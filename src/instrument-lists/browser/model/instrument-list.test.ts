/*
 * Tests how list objects count and time their steps, survive being stored, share their zoom with
 * the charts, date their changes and take edits back. Lists are built from plain records through
 * the same factories that the program uses, and instruments and undo managers are stubs with just
 * the members that the tested code reads.
 */
import { expect, test } from 'vitest';
import { CURRENT_UNIT, TIME_UNIT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import { ListAxisModel } from '../charts/list-axis-model.ts';
import { editList, editListData, type ListOwner } from './edit-list.ts';
import { createListObject, createTableListFromData, type ListRecord } from './instrument-list.ts';
import type { ListInstrument } from './list-instrument.ts';

const record = (changes: Partial<ListRecord>): ListRecord => ({ id: '1', type: 'table', name: 'Ramp', data: {}, ...changes });

// In the first case the longest column gives 3 points, and the last dwell is held for the one that
// is missing: 1 + 2 + 2 = 5. Without any dwell there are no points, whatever the other columns
// have.
test.each([
    [{ dwell: [1, 2], voltage: [5], current: [1, 2, 3] }, 3, 5],
    [{ dwell: [], voltage: [5], current: [1] }, 0, 0],
    [{ dwell: [0.5], voltage: [], current: [] }, 1, 0.5]
])('the table %o has %i points and lasts %d s', (data, numPoints, time) => {
    const list = createTableListFromData(data);
    expect([list.numPoints, list.getMaxTime()]).toEqual([numPoints, time]);
});

test('what is stored brings the same list back, with the zoom of its charts', () => {
    const curve = [{ time: 0, value: 1 }, { time: 3, value: 2 }];
    // `timeAxisModel` is the older key for the zoom. It must be read, while `toJSON` writes
    // `timeAxis`, which the last expectation looks for.
    const data = { duration: 2, numSamples: 8, voltage: curve, current: curve, timeAxisModel: { dynamic: { zoomMode: 'custom', from: 1, to: 2 } } };
    const list = createListObject(record({ type: 'envelope', modifiedAt: new Date(5), data }));
    expect(list.axes.timeAxis.dynamic).toMatchObject({ zoomMode: 'custom', from: 1 });
    // The curves run on to 3, past the duration of 2, and the later time counts.
    expect(list.getMaxTime()).toBe(3);
    // Going through text turns the date into a string, which `applyChanges` has to make a `Date`
    // again.
    const stored = JSON.parse(JSON.stringify(list));
    expect(createListObject(stored).toJSON()).toEqual(list.toJSON());
    expect(stored.data.timeAxis.dynamic.to).toBe(2);
});

test('each axis of its charts has a zoom of its own', () => {
    const list = createListObject(record({}));
    const zooms = [TIME_UNIT, VOLTAGE_UNIT, CURRENT_UNIT].map(unit => new ListAxisModel({ getDigits: () => 3 } as unknown as ListInstrument, list, unit).dynamic);
    const { timeAxis, voltageAxis, currentAxis } = list.axes;
    // `toBe` asks for the very same object: `applyChanges` assigns into the zoom in place, so a
    // chart with a copy would miss it.
    for (const [index, axis] of [timeAxis, voltageAxis, currentAxis].entries()) expect(zooms[index]).toBe(axis.dynamic);
});

test('an edited list is newer than before, whatever clock its date came from', () => {
    const now = Date.now();
    // A missing date counts as 0 and one 5 seconds old is still behind after adding a second, so
    // the clock wins in both cases. A date 900 seconds ahead wins over the clock and moves on by 1
    // second.
    for (const modifiedAt of [null, new Date(now - 5000), new Date(now + 900_000)])
        expect(Number(createListObject(record({ modifiedAt })).toStored().modifiedAt)).toBeGreaterThanOrEqual(Math.max(now, Number(modifiedAt) + 1000));
});

test('an edit is taken back with all that it has changed', () => {
    const steps: { execute(): void; undo(): void }[] = [];
    const labels: string[] = [];
    const undoManager: Pick<ListOwner['undoManager'], 'addCommand'> = {
        // Executes at once, because `editList` itself changes nothing and leaves that to the
        // command.
        addCommand: (label, _store, _object, command) => {
            command.execute();
            labels.push(label);
            steps.push(command);
        }
    };
    const owner = { undoManager, instrumentLists: [] } as unknown as ListOwner;
    const list = createListObject(record({ data: { dwell: [1], voltage: [2], current: [3] } }));
    const before = list.toJSON();
    editListData(owner, list, { voltage: [7, 8] });
    editList(owner, list, { name: 'Other', description: 'Why' });
    expect(list.toJSON()).toMatchObject({ name: 'Other', data: { dwell: [1], voltage: [7, 8], current: [3] } });
    // Taken back from the last to the first, as each step remembers the fields it found when it
    // was made.
    for (const step of steps.toReversed()) step.undo();
    expect(list.toJSON()).toEqual(before);
    expect(labels).toEqual(['Edit table list', 'Edit table list']);
});
