import { Worker } from 'node:worker_threads';

/** An instrument in a thread of its own that answers as fast as it can, so that it costs the measured side nothing. */
const PROGRAM = `
const { createServer } = require('node:net');
const { parentPort } = require('node:worker_threads');
const block = Buffer.concat([Buffer.from('#810000000'), Buffer.alloc(1e7, 7), Buffer.from('\\n')]);
const answers = { '*IDN?': 'BENCH,1,2,3\\n', 'MEAS?': '1.25\\n', 'BLOCK?': block };
const server = createServer({ noDelay: true }, socket => {
    let timer;
    socket.on('error', () => {}).on('close', () => clearInterval(timer));
    socket.on('data', data => {
        for (const command of data.toString('latin1').split('\\n')) {
            if (answers[command]) socket.write(answers[command]);
            // About 10,000 lines a second, in pieces as they come from a fast instrument.
            else if (command === 'STREAM') timer = setInterval(() => socket.write('1.2345\\n'.repeat(20)), 2);
            // About 50,000 lines a second, more than a window can show.
            else if (command === 'FLOOD') timer = setInterval(() => socket.write('1.2345\\n'.repeat(500)), 10);
            // A thousand numbered lines a second, whatever the timer does.
            else if (command === 'COUNT') {
                const start = Date.now();
                let count = 0;
                timer = setInterval(() => {
                    while (count < Date.now() - start) socket.write('line ' + ++count + '\\n');
                }, 5);
            } else if (command === 'STOP') clearInterval(timer);
        }
    });
}).listen(0, '127.0.0.1', () => parentPort.postMessage(server.address().port));`;

/**
 * Resolves when the server already listens, so a client can connect at once. The system picks the
 * port, since the program listens on 0.
 */
export async function startBenchInstrument(): Promise<{ port: number; close: () => Promise<unknown> }> {
    // With `eval` the worker takes the string as source text, not as a file name.
    const worker = new Worker(PROGRAM, { eval: true });
    // The first message is the port. An exception in the thread before that, such as a failed
    // listen, rejects instead of leaving the caller waiting.
    const port = await new Promise<number>((resolve, reject) => worker.once('message', resolve).once('error', reject));
    return { port, close: () => worker.terminate() };
}
