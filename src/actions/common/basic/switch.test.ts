/*
 * Checks on a page with two components that connection lines keep up with the cases of a switch
 * through a rename, a deletion and undo.
 */
import { expect, test } from 'vitest';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { tryToRename } from '../../../project/common/search/rename.ts';
import './noop.ts';
import './switch.ts';
import type { SwitchActionComponent } from './switch.ts';

test('lines follow the output of a case when it gets another name, and go with the case', () => {
    const tests = ['high', 'low'].map(outputName => ({ condition: 'true', outputName }));
    const { store, find, lines } = openPage({
        components: [
            { objID: 'a', type: 'SwitchActionComponent', tests },
            { objID: 'b', type: 'Noop' }
        ],
        lines: ['a.high -> b', 'a.low -> b']
    });
    const [high, low] = find<SwitchActionComponent>('a').tests;
    // Undefined means that there was no objection and the rename went through.
    expect(tryToRename(high!, 'tooHigh', 'outputName')).toBeUndefined();
    store.deleteObject(low!);
    expect(lines()).toEqual(['a.tooHigh -> b.@seqin']);
    // One undo brings back the deleted case together with its line, the other the old name
    // together with its line: each edit and its effect on the lines are a single step.
    store.undoManager.undo();
    store.undoManager.undo();
    expect(lines()).toEqual(['a.high -> b.@seqin', 'a.low -> b.@seqin']);
});
