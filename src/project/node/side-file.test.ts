/*
 * Checks that side files are neither read nor written through a symbolic link, which could come
 * along with a project from elsewhere. Each test has a folder of its own, and the real node
 * functions are used except where one has to be slowed by a trick.
 */
import { mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { provideProjectFiles } from '../common/store/project-files.ts';
import { readSideFile, writeSideFile } from '../common/store/side-file.ts';
import { nodeProjectFiles } from './project-files.ts';

let folder: string;
beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'side-file-'));
    provideProjectFiles(nodeProjectFiles);
});
afterEach(() => rmSync(folder, { recursive: true }));

test('a link beside a project from elsewhere gives away and replaces no file of the user', async () => {
    const [own, remembered, kept] = ['own.json', 'a-ui-state', 'a-ui-state-damaged'].map(name => join(folder, name)) as [string, string, string];
    writeFileSync(own, '{"secret":1}');
    symlinkSync(own, remembered);
    expect(await readSideFile(remembered)).toBeUndefined();
    // The link has to go, as the next one is made under the same name and symlinkSync fails where
    // something exists.
    rmSync(remembered);
    // It can come while the file is looked for.
    provideProjectFiles({ ...nodeProjectFiles, exists: async path => (symlinkSync(own, path), true) });
    // The link appears during exists, which then answers true, so the refusal has to come from the
    // reading itself.
    expect(await readSideFile(remembered)).toBeUndefined();
    provideProjectFiles(nodeProjectFiles);
    await writeSideFile(remembered, 'not JSON');
    symlinkSync(own, kept);
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    expect(await readSideFile(remembered)).toBeUndefined();
    // Reading follows links: had the damaged text been written through the link, own would hold it
    // too.
    expect([own, remembered, kept].map(path => readFileSync(path, 'utf8'))).toEqual(['{"secret":1}', 'not JSON', 'not JSON']);
});
