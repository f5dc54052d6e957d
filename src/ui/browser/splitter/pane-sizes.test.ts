import { describe, expect, test } from 'vitest';
import { dragThumb, hasThumb, layOutPanes, panesText, readPanes } from './pane-sizes.ts';

function layOut(given: string, length: number, stored?: string) {
    const panes = readPanes(given, stored);
    layOutPanes(panes, length, 8);
    return panes;
}
const places = (panes: { offset: number; size: number }[]) => panes.map(pane => [pane.offset, pane.size]);

describe('lengths of the panes of a splitter', () => {
    test.each([
        ['a fixed pane and the rest', '240px|100%', 1000, undefined, [[0, 240], [248, 752]]],
        ['a fixed pane that does not fit shrinks', '240px|100%', 200, undefined, [[0, 192], [200, 0]]],
        ['a pixel left over goes to the first share', '50%|50%', 1001, undefined, [[0, 497], [505, 496]]],
        ['the user left another length', '240px|100%', 1000, '300px|100%', [[0, 300], [308, 692]]],
        ['a stored text for another number of panes is ignored', '100%', 1000, '300px|100%', [[0, 1000]]],
        ['a collapsed pane keeps its given length', '30px!|100%', 1000, '300px|100%', [[0, 30], [30, 970]]],
        ['an expanded pane opens at the mean of the others', '200px|300px|100%', 1000, '30px!|250px|100%', [[0, 175], [183, 250], [441, 559]]],
        ['an expanded pane opens as given when it was alone', '200px|20px!', 500, '30px!|400px', [[0, 480], [480, 20]]]
    ])('%s', (_, given, length, stored, expected) => {
        expect(places(layOut(given, length, stored))).toEqual(expected);
    });

    test('a collapsed pane has a thumb only between open ones', () => {
        const thumbs = (sizes: string) => readPanes(sizes, undefined).map((_, index, panes) => hasThumb(panes, index));
        expect(thumbs('20px!|50%|50%')).toEqual([false, true, false]);
        expect(thumbs('50%|20px!|50%')).toEqual([true, true, false]);
        expect(thumbs('50%|50%|20px!')).toEqual([true, false, false]);
    });

    test.each([
        ['to the right', '50%|50%', 1008, 604, [[0, 604], [612, 396]], '60.4%|39.6%'],
        ['beyond the least length on the left', '50%|50%', 1008, -200, [[0, 50], [58, 950]], '5%|95%'],
        ['beyond the least length on the right', '240px|100%', 1008, 2000, [[0, 950], [958, 50]], '950px|100%'],
        ['where both have no room', '40px|100%', 90, 60, [[0, 40], [48, 42]], '40px|100%']
    ])('dragging %s', (_, given, length, position, expected, text) => {
        const panes = layOut(given, length);
        dragThumb(panes, 0, position);
        layOutPanes(panes, length, 8);
        expect(places(panes)).toEqual(expected);
        expect(panesText(panes)).toBe(text);
    });

    test('the thumb after a collapsed pane moves the open one before it', () => {
        const panes = layOut('50%|20px!|50%', 1036);
        expect(places(panes)).toEqual([[0, 500], [508, 20], [536, 500]]);
        dragThumb(panes, 1, 632);
        expect(panesText(panes)).toBe('60.4%|20px!|39.6%');
    });
});
