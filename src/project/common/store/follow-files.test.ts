/*
 * Moves a project to another folder and checks what becomes of the one path that its settings
 * name.
 */
import { expect, test } from 'vitest';
import { findFilesLeftBehind } from './follow-files.ts';
import { provideProjectFiles } from './project-files.ts';
import { ProjectStore } from './project-store.ts';

test.each([
    ['a folder beside it', 'C:/work/old', 'C:/work/new', 'sub\\pic.png', '../old/sub/pic.png'],
    ['another drive', 'C:/work/old', 'D:/new', 'pic.png', 'C:/work/old/pic.png'],
    ['the drive of a file', 'D:/new', 'C:/work/old', 'C:\\work\\old\\pic.png', 'pic.png'],
    ['a third drive', 'D:/new', 'E:/', 'C:\\work\\old\\pic.png', 'C:\\work\\old\\pic.png'],
    ['another folder, with a whole path that the user wanted', '/work/old', '/work/new', '/work/old/pic.png', '/work/old/pic.png'],
    ['a file, from a scrapbook', 'scrapbook:///home/parts.qel-scrapbook|7', '/work/new', '/work/old/pic.png', '../old/pic.png']
])('a project that moves to %s', async (_, from, to, path, expected) => {
    // Only a pic.png in old or old/sub exists. So the first row finds nothing at
    // C:/work/new/sub/pic.png and has to lead back to the old folder.
    provideProjectFiles({ exists: async (file: string) => /old\/(sub\/)?pic.png$/.test(file) } as never);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    store.filePath = from.startsWith('scrapbook') ? from : `${from}/a.qel-project`;
    const { general } = store.project!.settings;
    store.updateObject(general, { resourceFiles: [{ filePath: path }] });
    // The search only works out the new paths; follow() writes them. From D:/new the picture on C:
    // could only be named whole, so in C:/work/old it shrinks to pic.png.
    (await findFilesLeftBehind(store, to)).follow();
    expect(general.resourceFiles[0]!.filePath).toBe(expected);
});
