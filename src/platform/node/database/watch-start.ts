import { rmSync, writeFileSync } from 'node:fs';
import { parentPort, workerData } from 'node:worker_threads';
import type { StartToWatch } from './stuck-start.ts';

/** So many beats may be left out: a user who gets no window ends the application soon. */
const PATIENCE = 10;

// `watchStart` runs this program in a thread.
const { beats, file, pause } = workerData as StartToWatch;
let path = '';
let last = 0;
let missed = 0;
parentPort!.on('message', opened => void (path = opened));
setInterval(() => {
    const count = Atomics.load(beats, 0);
    if (count !== last && missed >= PATIENCE) rmSync(file, { force: true });
    missed = count === last ? missed + 1 : 0;
    last = count;
    if (missed === PATIENCE && path !== '') writeFileSync(file, path, { mode: 0o600 });
}, pause);
