// A screen of its own, so that windows under test neither need a display nor disturb anybody.
import { spawn } from 'node:child_process';

/** Ends the screen with its input, and so with the process that has opened it, however that ends. */
const UNTIL_INPUT_ENDS = 'Xvfb "$@" & cat; kill $!; wait';

/** Answers what to add to the environment; nothing on systems that always have a display. */
export async function openScreen() {
    if (process.platform !== 'linux') return {};
    // Else it begins anew whenever its last window closes, and refuses the next one meanwhile.
    const options = ['-noreset', '-displayfd', '3', '-screen', '0', '1400x1000x24', '-nolisten', 'tcp'];
    const server = spawn('sh', ['-c', UNTIL_INPUT_ENDS, 'sh', ...options], { stdio: ['pipe', 'ignore', 'ignore', 'pipe'] });
    const number = await new Promise((resolve, reject) => {
        let line = '';
        // It writes the line in two steps, and ends when nobody takes the second.
        server.stdio[3].on('data', text => (line += text).endsWith('\n') && resolve(line.trim()));
        server.stdio[3].once('end', () => reject(new Error('Xvfb, the screen for windows under test, could not be started')));
        server.once('error', reject);
    });
    server.stdio[3].destroy();
    server.stdin.unref();
    server.unref();
    return { DISPLAY: `:${number}`, WAYLAND_DISPLAY: '' };
}
