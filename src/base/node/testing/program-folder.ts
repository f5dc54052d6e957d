import { mkdirSync, mkdtempSync } from 'node:fs';
import { join, resolve } from 'node:path';

/** A new folder in which a test may start programs. The system's temporary one can forbid that. */
export function makeProgramFolder(name: string): string {
    const parent = resolve('node_modules/.programs');
    mkdirSync(parent, { recursive: true });
    return mkdtempSync(join(parent, `${name}-`));
}
