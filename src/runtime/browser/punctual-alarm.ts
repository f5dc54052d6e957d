import { isApplicationWindow } from '../../platform/browser/messages/window-address.ts';
import { provideAlarm } from '../common/simulator/main-loop.ts';

/* The user's own browser lets the timers of a tab that nobody sees ring once a second, and after a while once a minute. Those of its workers are
   on time, and are used always: a tab may be hidden while the engine sleeps. */

/** Hears a number and after how long to say it, or nothing to forget it. */
const CODE = `const timers = new Map();
onmessage = ({ data: [id, wait] }) => {
    clearTimeout(timers.get(id));
    timers.delete(id);
    if (wait !== undefined) timers.set(id, setTimeout(() => (timers.delete(id), postMessage(id)), wait));
};`;

const waiting = new Map<number, () => void>();
let worker: Worker | undefined;
let lastId = 0;

function openWorker(): Worker {
    const opened = new Worker(URL.createObjectURL(new Blob([CODE], { type: 'text/javascript' })));
    opened.addEventListener('message', ({ data }) => {
        const ring = waiting.get(data);
        waiting.delete(data);
        ring?.();
    });
    return opened;
}

if (!isApplicationWindow)
    provideAlarm((milliseconds, ring) => {
        const id = ++lastId;
        waiting.set(id, ring);
        worker ??= openWorker();
        worker.postMessage([id, milliseconds]);
        return () => void (waiting.delete(id) && worker!.postMessage([id]));
    });
