import { expect, test } from 'vitest';
import '../../assets/common/colors/theme.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { atOnce } from '../../project/common/work-in-slices.ts';
import { diffProjects } from '../common/diff.ts';
import { findRows, getRowText } from './change-rows.ts';

test('of the colours of a theme those are shown that differ', () => {
    const open = (colors: string[]) => openProject({ objID: 'project', colors: colors.map((_, index) => ({ objID: `c${index}`, name: `c${index}` })), themes: [{ objID: 'theme', name: 'Dark', colors }] });
    const rows = findRows(atOnce(diffProjects(open(['#111111', '#222222', '#333333']), open(['#111111', '#eeeeee', '#333333']))));
    expect(getRowText(rows.at(-1)!.change)).toEqual({ name: 'Colors', before: '["#222222"]', after: '["#eeeeee"]' });
});
