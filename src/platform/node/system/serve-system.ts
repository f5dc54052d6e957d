import { existsSync } from 'node:fs';
import { dirname, normalize } from 'node:path';
import { askProgram } from '../../../base/node/programs/ask-program.ts';
import { startProgram } from '../../../base/node/programs/start-program.ts';
import { systemService } from '../../common/system/system-service.ts';
import { openPath } from '../desktop/open-outside.ts';
import type { Pages } from '../messages/pages.ts';
import { PYTHON_SETTINGS, PYTHONS } from './python.ts';

/** How long an interpreter may take to tell its path, in milliseconds. */
const PATIENCE = 10_000;

export function serveSystem(pages: Pages, restart: () => void): void {
    pages.serve(systemService, {
        restart: () => restart(),
        showItemInFolder: (_, path) => showItemInFolder(path),
        findPython: () => findPython()
    });
}

async function showItemInFolder(path: string): Promise<void> {
    if (!existsSync(path)) throw new Error(`"${path}" doesn't exist any more.`);
    if (process.platform === 'darwin') await askProgram('open', ['-R', path]);
    else if (process.platform === 'win32') showInExplorer(path);
    else await openPath(dirname(path));
}

/** It reads its line in its own way: quotes belong around the path alone. What it shows stays, and its exit status says nothing. */
function showInExplorer(path: string): void {
    const explorer = startProgram('explorer', [`/select,"${normalize(path)}"`], { windowsVerbatimArguments: true, ends: 'any-time' });
    explorer.on('error', error => console.error('The explorer can\'t be started:', error.message)).unref();
}

async function findPython(): Promise<string> {
    for (const program of PYTHONS) {
        const answer = await askProgram(program, ['-c', 'import sys;print(sys.executable)'], { env: { ...process.env, ...PYTHON_SETTINGS }, signal: AbortSignal.timeout(PATIENCE) }).catch(() => '');
        const path = answer.split('\n')[0]!.trim();
        if (path) return path;
    }
    throw new Error('Python not found');
}
