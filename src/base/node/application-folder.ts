import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const applicationFolder = findApplicationFolder(dirname(fileURLToPath(import.meta.url)));

/** True when the application runs from its sources, not from an installed copy. */
export const isDev = process.env['BRIVON_CLI_MODE'] === '1' || existsSync(join(applicationFolder, 'src'));

/** The folder of the application's build, with its pages and programs. */
export function sourceRootDir(): string {
    return join(applicationFolder, 'out');
}

/** This code runs from the sources as well as bundled, at different depths. */
function findApplicationFolder(folder: string): string {
    const parent = dirname(folder);
    return existsSync(join(folder, 'package.json')) || parent === folder ? folder : findApplicationFolder(parent);
}
