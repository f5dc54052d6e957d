/*
 * Measures queries and large blocks over USB, as a ratio to the bare library and as plain times.
 * It bundles the measuring program, plugs two simulated devices with one bench instrument behind
 * them into a bus, and forks the program with the environment that the bus gives. The program
 * answers with a single message.
 */
import { fork } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'esbuild';
import { UsbBus } from '../../src/instrument/node/testing/usb-bus.ts';
import { startBenchInstrument } from './bench-instrument.ts';

export const name = 'Instruments on USB';

/** The devices are simulated in this process, and used by another one. */
export async function run() {
    // The folder lies in node_modules because the packages that are left out of the bundle are
    // looked up from there.
    const folder = mkdtempSync(join('node_modules', '.usb-'));
    const outfile = join(folder, 'usb-program.mjs');
    await build({ entryPoints: ['tests/bench/usb-program.ts'], outfile, bundle: true, platform: 'node', format: 'esm', external: ['usb', 'koffi', 'serialport'] });
    const instrument = await startBenchInstrument();
    const bus = await UsbBus.open();
    try {
        // Both have to be plugged in before the fork, as the program lists the devices right at
        // its start.
        for (const [index, serialNumber] of ['first', 'second'].entries()) await bus.plugIn(index + 1, { port: instrument.port, name: 'Bench', serialNumber });
        const program = fork(outfile, { env: { ...process.env, ...bus.environment } });
        const { queries, blocks } = await new Promise<Record<string, [number, number]>>((resolve, reject) => {
            // Whichever comes first decides. An exit before the message fails the benchmark with
            // the exit code, and the exit after it changes nothing.
            program.once('message', resolve as () => void).once('exit', reject);
        });
        // Times come in milliseconds: 0.3 against 0.2 for a query would give 1.5 times, just at
        // the limit, and 300 µs.
        return [
            { label: 'a query over a simulated USB device, against the bare library', value: queries![0] / queries![1], limit: 1.5, unit: 'times' },
            { label: 'the same', value: queries![0] * 1000, unit: 'µs' },
            { label: 'a block of 10 MB, against the bare library', value: blocks![0] / blocks![1], limit: 1.3, unit: 'times' },
            { label: 'the same', value: blocks![0], unit: 'ms' }
        ];
    } finally {
        await bus.close();
        await instrument.close();
        rmSync(folder, { recursive: true });
    }
}
