/*
 * Runs the real project loader beside a mocked one, so the final check compares actual features
 * with the actual project class's properties.
 */
import { expect, test, vi } from 'vitest';
import { addProjectEditorPart, initProjectEditor, ProjectEditor } from './project-editor.ts';

test('the editor is loaded once for all who ask, again after a failure, and keeps the tabs it was given', async () => {
    const load = vi.fn(async () => {});
    load.mockRejectedValueOnce(new Error('Offline'));
    addProjectEditorPart(load);
    await expect(initProjectEditor()).rejects.toThrow('Offline');

    await Promise.all([initProjectEditor('tabs'), initProjectEditor()]);
    await initProjectEditor('other tabs', 'class');
    // One failed fill and one successful fill make two calls; the concurrent call and the later
    // one add none.
    expect(load).toHaveBeenCalledTimes(2);
    expect([ProjectEditor.homeTabs, ProjectEditor.ProjectEditorTabClass]).toEqual(['tabs', 'class']);
    expect(ProjectEditor.extensions!.map(({ key }) => ProjectEditor.ProjectClass!.classInfo.properties.some(({ name }) => name === key))).toEqual(
        Array(17).fill(true)
    );
});
