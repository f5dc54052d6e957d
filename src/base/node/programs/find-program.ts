import { accessSync, constants, lstatSync, statSync } from 'node:fs';
import { posix, win32 } from 'node:path';

export interface ProgramSurroundings {
    platform: NodeJS.Platform;
    environment: NodeJS.ProcessEnv;
    isProgram: (path: string) => boolean;
}

/** The whole path of a program on the PATH. Folders that are named from the current one don't count: what lies there may come from anybody. */
export function findProgram(name: string, { platform, environment, isProgram }: ProgramSurroundings = { platform: process.platform, environment: process.env, isProgram: isExecutable }): string | undefined {
    const { delimiter, isAbsolute, join, extname } = platform === 'win32' ? win32 : posix;
    const endings = platform !== 'win32' ? [''] : extname(name) ? ['', '.com', '.exe'] : ['.com', '.exe'];
    return (environment.PATH ?? environment.Path ?? '')
        .split(delimiter)
        .map(folder => (platform === 'win32' ? folder.replaceAll('"', '') : folder))
        .filter(folder => isAbsolute(folder))
        .flatMap(folder => endings.map(ending => join(folder, name + ending)))
        .find(isProgram);
}

export function isExecutable(path: string): boolean {
    try {
        accessSync(path, constants.X_OK);
        // Programs of the Microsoft Store are links that lead to nothing which could be looked at.
        return process.platform === 'win32' ? !lstatSync(path).isDirectory() : statSync(path).isFile();
    } catch {
        return false;
    }
}
