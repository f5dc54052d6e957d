import { readFileSync, statSync } from 'node:fs';
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { parseListFile, readListFile } from '../common/list-file.ts';

/** No instrument takes a list that is as long as this, in bytes. */
const MAX_LENGTH = 16 << 20;

export const listServices: WorkerService[] = [
    implement(readListFile, path => (statSync(path).size > MAX_LENGTH ? null : (parseListFile(readFileSync(path, 'utf8')) ?? null)))
];
