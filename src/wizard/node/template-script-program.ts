import { workerData } from 'node:worker_threads';
import { pathInside } from '../../base/node/paths-inside.ts';
import { runTemplateScript } from './template-script.ts';

export interface ScriptTask {
    source: string;
    /** Where the copy lies that the script adapts. */
    folder: string;
    projectDirPath: string;
    projectName: string;
}

// A thread of its own: whatever the script does, windows and instruments go on.
const { folder, ...task } = workerData as ScriptTask;
await runTemplateScript({ ...task, resolve: path => pathInside(folder, path) });
