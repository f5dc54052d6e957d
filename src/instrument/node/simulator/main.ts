/*
 * Reads the command line and starts either the sensor alone or the instrument together with its
 * downloads server. The instrument's card is filled once it has started, and the list of commands
 * and the addresses are printed last. The downloads server asks for the port after the
 * instrument's and falls back to any free one. Errors on the way reject main, which ends the
 * process with code 1.
 */
import { parseArgs } from 'node:util';
import { SimulatedDownloads } from './downloads/simulated-downloads.ts';
import type { InstrumentFiles } from './instrument-files.ts';
import { COMMAND_GROUPS, SimulatedInstrument, UNKIND } from './simulated-instrument.ts';
import { SimulatedSensor } from './simulated-sensor.ts';

const USAGE = `A simulated bench instrument for everyone who has none at hand.

  npm run instrument -- [--port <number>] [--host <address>] [--unkind | --sensor] [--quiet]

  --port   TCP port, 5025 by default; 0 takes any free one
  --host   address to listen on, 127.0.0.1 by default
  --unkind greets, echoes what it hears, and is silent when it is asked something wrong: "SYST:ERR?" tells why
  --sensor a board that speaks no SCPI and sends lines of readings, for the plotter
  --quiet  don't show the messages that come in
`;

function describeCommands(): string {
    // Padding the usage to 47 characters lines up the help texts; a longer usage just pushes its
    // help to the right.
    return Object.entries(COMMAND_GROUPS)
        .map(([group, commands]) => `${group}\n${commands.map(({ usage, help }) => `  ${usage.padEnd(47)} ${help}`).join('\n')}\n`)
        .join('\n');
}

/** As on an instrument that has been used before. */
function fillCard(files: InstrumentFiles): void {
    files.write('/Scripts/Ripple hunter.py', Buffer.from("print('Looks for ripple')\n"));
    files.write('/Scripts/Ripple hunter.res', Buffer.from('~qel'));
    files.write('/Lists/soak.list', Buffer.from('3600,12,0.5\n60,0,=\n'));
    // Gives 25 lines, from "0.5,0,1" to "0.5,24,1", with no line feed after the last.
    files.write('/Lists/ramp.list', Buffer.from(Array.from({ length: 25 }, (_, step) => `0.5,${step},1`).join('\n')));
}

/** Restarts of real instruments take longer still. */
const PACE = 3000;

async function main() {
    // parseArgs throws on an unknown option. Inside an async function that becomes a rejection, so
    // its message is printed by the catch below.
    const { values } = parseArgs({
        options: { port: { type: 'string' }, host: { type: 'string' }, unkind: { type: 'boolean' }, sensor: { type: 'boolean' }, quiet: { type: 'boolean' }, help: { type: 'boolean' } }
    });
    if (values.help) return console.log(`${USAGE}\n${describeCommands()}`);

    const port = Number(values.port ?? 5025);
    // Number turns text such as "abc" into NaN, which fails the integer test.
    if (!Number.isInteger(port) || port < 0 || port > 65535) throw new Error(`"${values.port}" is no port number`);
    const host = values.host ?? '127.0.0.1';
    // Long messages, such as those with a block, are cut to 200 characters to keep the console
    // readable.
    const onMessage = values.quiet ? undefined : (message: string) => console.log(message.length > 200 ? `${message.slice(0, 200)}…` : message);
    if (values.sensor) {
        const sensor = await SimulatedSensor.start({ port, host, onMessage });
        // Returns here, so with --sensor neither the instrument nor the downloads server starts.
        return console.log(`The simulated sensor listens on ${host}, port ${sensor.port}. Add it as "Generic Text Instrument". Ctrl+C ends it.`);
    }
    // Without --unkind the spread gets undefined and adds nothing. The options after it win over
    // any of the same name in UNKIND.
    const instrument = await SimulatedInstrument.start({ ...(values.unkind && UNKIND), port, host, onMessage, pace: PACE });
    fillCard(instrument.model.files);
    // Beside it, so that what was entered in the settings is still true the next time.
    const downloads = await SimulatedDownloads.start({ port: port && port + 1, host }).catch(() => SimulatedDownloads.start({ host }));
    console.log(describeCommands());
    console.log(`Added as "QEL Zarbo", it has a start page. Firmware and scripts for it are listed at ${downloads.address}, for "Downloads" in the settings.\n`);
    console.log(`The simulated instrument listens on ${host}, port ${instrument.port}. Ctrl+C ends it.`);
}

// The explicit exit is needed because a server that has already started would keep the process
// alive.
main().catch(error => {
    console.error(error.code === 'EADDRINUSE' ? 'The port is taken: choose another one with --port.' : error.message);
    process.exit(1);
});
