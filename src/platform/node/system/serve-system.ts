import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import { systemService } from '../../common/system/system-service.ts';
import { openPath } from '../desktop/open-outside.ts';
import type { Pages } from '../messages/pages.ts';

const run = promisify(execFile);

export function serveSystem(pages: Pages, restart: () => void): void {
    pages.serve(systemService, {
        restart: () => restart(),
        showItemInFolder: (_, path) => showItemInFolder(path),
        findPython: () => findPython()
    });
}

async function showItemInFolder(path: string): Promise<void> {
    if (!existsSync(path)) throw new Error(`"${path}" doesn't exist any more.`);
    if (process.platform === 'darwin') await run('open', ['-R', path]);
    // The explorer answers with an exit status of 1 also when it has shown the file.
    else if (process.platform === 'win32') await run('explorer.exe', [`/select,${path}`]).catch(() => {});
    else await openPath(dirname(path));
}

async function findPython(): Promise<string> {
    const programs = process.platform === 'win32' ? ['python', 'py'] : ['python3', 'python'];
    for (const program of programs) {
        const answer = await run(program, ['-c', 'import sys;print(sys.executable)'], { timeout: 10_000 }).catch(() => undefined);
        const path = answer?.stdout.split('\n')[0]?.trim();
        if (path) return path;
    }
    throw new Error('Python not found');
}
