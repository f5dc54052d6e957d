import { accessSync, constants, statSync } from 'node:fs';
import { posix, win32 } from 'node:path';

export interface ProgramSurroundings {
    platform: NodeJS.Platform;
    environment: NodeJS.ProcessEnv;
    isProgram: (path: string) => boolean;
}

/**
 * The whole path of a program on the PATH. Whoever starts one by its name alone may get another on Windows: the folder in which it is to
 * work is searched first there, and what lies in that may come from anybody.
 */
export function findProgram(name: string, { platform, environment, isProgram }: ProgramSurroundings = { platform: process.platform, environment: process.env, isProgram: isExecutable }): string | undefined {
    const { delimiter, isAbsolute, join } = platform === 'win32' ? win32 : posix;
    return (environment.PATH ?? environment.Path ?? '')
        .split(delimiter)
        .filter(folder => isAbsolute(folder))
        .map(folder => join(folder, platform === 'win32' ? `${name.replace(/\.exe$/i, '')}.exe` : name))
        .find(isProgram);
}

export function isExecutable(path: string): boolean {
    try {
        accessSync(path, constants.X_OK);
        return statSync(path).isFile();
    } catch {
        return false;
    }
}
