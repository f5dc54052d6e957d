import { execFileSync } from 'node:child_process';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Installs a VISA library for programs that are started with this environment. Its instruments are at ports of this computer. */
export function installVisa(ports: number[]): Record<string, string> {
    const folder = mkdtempSync(join(tmpdir(), 'visa-'));
    execFileSync('gcc', ['-shared', '-fPIC', '-o', join(folder, 'librsvisa.so'), join(import.meta.dirname, 'visa.c')]);
    return { LD_LIBRARY_PATH: folder, VISA_INSTRUMENTS: ports.join() };
}
