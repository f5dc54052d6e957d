/*
 * Checks that a page's context overrides follow renamed variables and report unknown names, and
 * when `createAtStart` explains itself. Both tests open a small project through `openPage`;
 * `register-pages.ts` is imported just for its effect of making the classes known.
 */
import { expect, test } from 'vitest';
import { findPropertyByNameInObject } from '../../../project/common/model/value-object.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { openPage } from '../testing/open-page.ts';
import '../register-pages.ts';

test('the values that variables have in the editor follow their names; a name that leads nowhere is told', async () => {
    // The `speed` inside `count` is part of a value and names no variable, so renaming the global
    // one must leave it alone. `$index` matches no variable here and still isn't reported.
    const text = '{"speed": 42, "$index": 1, "count": {"speed": 1}}';
    const { project, page, check } = openPage(
        { dataContextOverrides: text, localVariables: [{ name: 'count', type: 'any' }] },
        { globalVariables: [{ name: 'speed', type: 'integer' }] }
    );
    const notFound = async () => (await check()).filter(message => message.includes('not found'));
    expect(await notFound()).toEqual([]);
    renameObject(project.variables.globalVariables[0]!, 'pace');
    renameObject(page.localVariables[0]!, 'total');
    expect(page.dataContextOverrides).toBe('{"pace": 42, "$index": 1, "total": {"speed": 1}}');
    // Puts the old text back after both renames, so its two outer names now lead nowhere.
    getProjectStore(project).updateObject(page, { dataContextOverrides: text });
    expect(await notFound()).toEqual(['"Data context overrides": "speed" not found.', '"Data context overrides": "count" not found.']);
});

// The last column is the expected hint. Only a value that differs from the usual `true`, with the
// setting off, gives one.
test.each([
    [false, true, undefined],
    [false, false, 'Only with "Screens lifetime support", in the settings under Build'],
    [true, false, undefined]
])('a screen that shall be made late says when that does nothing: with the setting %s, made at the start %s', (screensLifetimeSupport, createAtStart, told) => {
    const { page } = openPage({ createAtStart }, { projectType: 'lvgl', build: { screensLifetimeSupport } });
    const { formText } = findPropertyByNameInObject(page, 'createAtStart')!;
    expect((formText as (page: object) => string | undefined)(page)).toBe(told);
});
