// A screen of its own, so that windows under test neither need a display nor disturb anybody.
import { spawn } from 'node:child_process';

/** Answers what to add to the environment; nothing on systems that always have a display. It ends with this process. */
export async function openScreen() {
    if (process.platform !== 'linux') return {};
    const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1400x1000x24', '-nolisten', 'tcp'], { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
    const number = await new Promise((resolve, reject) => {
        let line = '';
        // It writes the line in two steps, and ends when nobody takes the second.
        server.stdio[3].on('data', text => (line += text).endsWith('\n') && resolve(line.trim()));
        server.once('error', reject);
        server.once('exit', code => reject(new Error(`Xvfb ended with status ${code}`)));
    });
    process.once('exit', () => server.kill());
    server.stdio[3].destroy();
    server.unref();
    return { DISPLAY: `:${number}`, WAYLAND_DISPLAY: '' };
}
