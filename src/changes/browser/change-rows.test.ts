/*
 * Checks the texts of change rows for two kinds of list, by running two small projects through the
 * real diff, findRows and getRowText.
 */
import { expect, test } from 'vitest';
import '../../assets/common/colors/theme.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { atOnce } from '../../project/common/work-in-slices.ts';
import { diffProjects } from '../common/diff.ts';
import { findRows, getRowText } from './change-rows.ts';

test('of the colours of a theme those are shown that differ, of other lists all', () => {
    const open = (colors: string[], usedIn: string[]) =>
        openProject({
            objID: 'project',
            colors: colors.map((_, index) => ({ objID: `c${index}`, name: `c${index}` })),
            themes: [{ objID: 'theme', name: 'Dark', colors }],
            globalVariables: [{ objID: 'variable', name: 'limit', type: 'integer', usedIn }]
        });
    // The second colour and the second entry of usedIn differ, while both lists keep their length;
    // lists of unequal length would be shown whole anyway.
    const before = open(['#111111', '#222222', '#333333'], ['Default', 'Debug']);
    const after = open(['#111111', '#eeeeee', '#333333'], ['Default', 'Release']);
    const texts = findRows(atOnce(diffProjects(before, after))).map(({ change }) => getRowText(change));
    expect(texts).toContainEqual({ name: 'Colors', before: '["#222222"]', after: '["#eeeeee"]' });
    // "Default" is the same on both sides and still appears, since this list isn't cut down to its
    // differences.
    expect(texts).toContainEqual({ name: 'Used in', before: '["Default","Debug"]', after: '["Default","Release"]' });
});
