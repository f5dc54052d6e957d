import { delay } from '../common/delay.ts';
import { findSocketPath, listen, removeLeftover } from './local-socket.ts';

/** How long to wait until the next look, in milliseconds. */
const PAUSE = 25;

/**
 * Waits until nobody else has the name, in this process or in another one of the user. The answer gives it back; so does the end of
 * the process.
 */
export async function takeExclusively(name: string): Promise<() => Promise<void>> {
    const path = await findSocketPath(name);
    for (;;) {
        const server = await listen(path);
        if (server) {
            server.on('connection', socket => socket.destroy()).unref();
            return () => new Promise(resolve => server.close(() => resolve()));
        }
        if (!(await removeLeftover(path))) await delay(PAUSE);
    }
}
