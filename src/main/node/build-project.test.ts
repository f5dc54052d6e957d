/*
 * Builds small projects from a temporary folder, made anew for each test and removed after it, and
 * checks the exit status: 0 for a project without imports, 1 when an imported file is absent.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildProject } from './build-project.ts';

let folder: string;
beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'build-'))));
afterEach(() => rmSync(folder, { recursive: true }));

test.each([
    ['is whole', [], 0],
    ['lacks a project that it imports', [{ projectFilePath: 'missing.qel-project' }], 1]
])('the build of a project that %s ends with the right status', async (_, imports, status) => {
    // Silences what the build prints; the test looks at the status alone.
    for (const method of ['log', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
    const build = { destinationFolder: 'out', files: [{ fileName: 'pages.h', template: '//${brivon GUI_PAGES_ENUM}' }] };
    const project = { settings: { general: { projectType: 'firmware', projectVersion: 'v3', imports }, build }, userPages: [] };
    // Nothing creates missing.qel-project beside this file, so that import can't be opened.
    const file = join(folder, 'a.qel-project');
    writeFileSync(file, JSON.stringify(project));
    expect(await buildProject(file)).toBe(status);
});
