import { access, readFile, rm } from 'node:fs/promises';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import type { ProjectFiles } from '../common/store/project-files.ts';
import { watchFileChanges } from './watch-file.ts';

/** Direct access to project files, for programs and for the main process. */
export const nodeProjectFiles: Required<Omit<ProjectFiles, 'isEdited' | 'readPieces'>> = {
    read: path => readFile(path),
    fetch: async url => {
        const response = await fetch(url);
        if (!response.ok) throw new Error(`${response.status} ${response.statusText}`);
        return new Uint8Array(await response.arrayBuffer());
    },
    write: writeFileSafely,
    exists: path =>
        access(path).then(
            () => true,
            () => false
        ),
    remove: path => rm(path, { force: true }),
    watch: watchFileChanges
};
