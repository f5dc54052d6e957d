/*
 * The entries work on the shared status object and the bench model, or answer with a constant.
 * "*RST" reaches BenchModel.reset, which replaces only the channels, so stored files and a begun
 * upload survive it.
 */
import { command, numberParameter } from './simulated-command.ts';

/** What every instrument understands. */
export const COMMON_COMMANDS = [
    command('*IDN?', '*IDN?', 'who the instrument is', context => context.identification),
    command('*RST', '*RST', 'back to the state after switching on', ({ model }) => model.reset()),
    command('*CLS', '*CLS', 'clears the status and the error queue', ({ status }) => status.clear()),
    command('*ESE', '*ESE <mask>', 'which events count', context => {
        // Only the low eight bits are kept: 255 stays 255, 256 becomes 0, and a fraction is
        // dropped. A missing or non-numeric parameter throws before the old mask is touched.
        context.status.eventEnable = numberParameter(context, 0) & 255;
    }),
    command('*ESE?', '*ESE?', 'which events count', ({ status }) => String(status.eventEnable)),
    command('*ESR?', '*ESR?', 'reads and clears the events', ({ status }) => String(status.takeEventStatus())),
    command('*OPC', '*OPC', 'marks the end of what is running', ({ status }) => status.complete()),
    command('*OPC?', '*OPC?', 'answers 1 when all is done', () => '1'),
    command('*SRE', '*SRE <mask>', 'what requests service', context => {
        // Cut to eight bits like the event mask, so 48 stays 48 and 300 becomes 44.
        context.status.serviceEnable = numberParameter(context, 0) & 255;
    }),
    command('*SRE?', '*SRE?', 'what requests service', ({ status }) => String(status.serviceEnable)),
    command('*STB?', '*STB?', 'the status byte', ({ status }) => String(status.statusByte)),
    command('*TST?', '*TST?', 'self-test, 0 when passed', () => '0'),
    command('*WAI', '*WAI', 'waits for what is running', () => {}),
    command(':SYSTem:ERRor[:NEXT]?', 'SYSTem:ERRor?', 'the oldest error of the queue', ({ status }) => status.nextError()),
    command(':SYSTem:VERSion?', 'SYSTem:VERSion?', 'the year of the command standard', () => '1999.0')
];
