/*
 * Builds two small projects, reverts the differences between them and undoes the last revert. The
 * diff is worked out anew for each lookup, so a change that has been reverted is no longer found.
 */
import { expect, test } from 'vitest';
import '../../assets/common/colors/theme.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { atOnce } from '../../project/common/work-in-slices.ts';
import { diffProjects } from './diff.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';

test('a theme differs by the value of a colour, which comes back with a theme or a colour that was deleted', () => {
    const openThemes = (colors: string[], themes: Record<string, string[]>) => {
        const named = (objID: string) => ({ objID, name: objID });
        return openProject({ objID: 'project', colors: colors.map(named), themes: Object.entries(themes).map(([name, colors]) => ({ ...named(name), colors })) });
    };
    const before = openThemes(['text', 'border'], { Light: ['#111111', '#222222'], Dark: ['#333333', '#444444'] });
    const after = openThemes(['border'], { Light: ['#eeeeee'] });
    const findChange = (name: string) => atOnce(diffProjects(before, after)).changes.find(({ propertyInfo }) => propertyInfo.name === name);
    const [light] = after.themes;
    // The colours go first: this puts "text" back before "border", so that "Light" has a place for
    // two values again when the themes follow.
    findChange('colors')!.revert(after);
    findChange('themes')!.revert(after);
    expect(Object.fromEntries(after.themes.map(({ name, colors }) => [name, colors]))).toEqual({ Light: ['#111111', '#222222'], Dark: ['#333333', '#444444'] });
    expect([findChange('colors'), findChange('themes')]).toEqual([undefined, undefined]);
    // One step back takes away only the themes' revert. "text" stays, so '#eeeeee' now stands at
    // index 1.
    getProjectStore(after).undoManager.undo();
    expect([after.themes.length, light!.colors[1]]).toEqual([1, '#eeeeee']);
});
