/*
 * The commands of a simulated power supply, each with the pattern of its header, a text on its
 * use, another on its effect, and the function that runs it. The functions work on the model in
 * their context: setters change a channel, queries return text or a block. A bad channel or level
 * is thrown as a CommandError with a SCPI error number.
 */
import { MAX_CURRENT, MAX_VOLTAGE } from './bench-model.ts';
import { toBlock } from './message-units.ts';
import { drawScreenshot } from './screenshot.ts';
import { booleanParameter, command, type CommandContext, CommandError, numberParameter } from './simulated-command.ts';

/**
 * Outputs are numbered from 1 and channels from 0: output 2 gives index 1. Number 0 looks up index
 * -1, finds nothing and is refused like one that is too high.
 */
const channelIndex = (context: CommandContext, number: number) => {
    if (!context.model.channels[number - 1]) throw new CommandError(-114, 'Header suffix out of range');
    return number - 1;
};
const channelOf = (context: CommandContext) => context.model.channels[channelIndex(context, context.suffixes[0])];

const levelOf = (context: CommandContext, limit: number) => {
    const value = numberParameter(context, 0);
    // Both ends are allowed, so 0 and the limit itself can be set.
    if (value < 0 || value > limit) throw new CommandError(-222, 'Data out of range');
    return value;
};

/** The measured output: the parameter names its number, the first one when there is none. */
const measure = (context: CommandContext) => context.model.measure(channelIndex(context, numberParameter(context, 0, 1)));

/**
 * Makes the setter and the query for one column of a list; the name picks the array in the
 * channel.
 */
const listCommands = (header: string, name: 'dwell' | 'voltage' | 'current', unit: string) => [
    command(`[:SOURce[<n>]]:LIST:${header}`, `[SOURce<n>:]LIST:${header} <${unit}>,...`, `the ${name} of each step of an output's list`, context => {
        // The parameters 1,2,3 replace the whole list with three steps. It is assigned after all
        // of them have been read.
        channelOf(context).list[name] = context.parameters.map((_, index) => numberParameter(context, index));
    }),
    command(`[:SOURce[<n>]]:LIST:${header}?`, `[SOURce<n>:]LIST:${header}?`, 'the same as it is set', context => channelOf(context).list[name].join(','))
];

/** A power supply with two outputs, its meters and its screen. */
export const BENCH_COMMANDS = [
    command('[:SOURce[<n>]]:VOLTage[:LEVel]', '[SOURce<n>:]VOLTage <volts>', `sets an output's voltage, 0 to ${MAX_VOLTAGE}`, context => {
        // A level that is refused throws before the assignment, so the former voltage stays.
        channelOf(context).voltage = levelOf(context, MAX_VOLTAGE);
    }),
    command('[:SOURce[<n>]]:VOLTage[:LEVel]?', '[SOURce<n>:]VOLTage?', 'the set voltage', context => channelOf(context).voltage.toFixed(3)),
    command('[:SOURce[<n>]]:CURRent[:LEVel]', '[SOURce<n>:]CURRent <amperes>', `sets an output's current limit, 0 to ${MAX_CURRENT}`, context => {
        channelOf(context).current = levelOf(context, MAX_CURRENT);
    }),
    command('[:SOURce[<n>]]:CURRent[:LEVel]?', '[SOURce<n>:]CURRent?', 'the set current limit', context => channelOf(context).current.toFixed(3)),
    command(':OUTPut[<n>][:STATe]', 'OUTPut<n> ON|OFF', 'switches an output; while it is off, it measures 0 V', context => {
        channelOf(context).output = booleanParameter(context);
    }),
    command(':OUTPut[<n>][:STATe]?', 'OUTPut<n>?', 'whether an output is on', context => (channelOf(context).output ? '1' : '0')),
    ...listCommands('DWELl', 'dwell', 'seconds'),
    ...listCommands('VOLTage', 'voltage', 'volts'),
    ...listCommands('CURRent', 'current', 'amperes'),
    command(':MEASure[:SCALar]:VOLTage[:DC]?', 'MEASure:VOLTage? [<output>]', 'measured voltage', context => measure(context).voltage.toFixed(4)),
    command(':MEASure[:SCALar]:CURRent[:DC]?', 'MEASure:CURRent? [<output>]', 'measured current', context => measure(context).current.toFixed(5)),
    command(':MEASure[:SCALar]:POWer[:DC]?', 'MEASure:POWer? [<output>]', 'measured power', context => {
        // Both values come from one measurement, so they belong together: 5 V and 0.5 A give
        // 2.5000.
        const { voltage, current } = measure(context);
        return (voltage * current).toFixed(4);
    }),
    command(':WAVeform:DATA?', 'WAVeform:DATA? [<points>]', 'the voltage of output 1 over time, a block of 32-bit floats', context => {
        // 1000 points unless told otherwise. Rounding comes before the limits: 0.4 becomes 0 and
        // then 1, and 20 million becomes 10 million.
        const points = Math.min(Math.max(Math.round(numberParameter(context, 0, 1000)), 1), 10_000_000);
        // Sends the memory behind the floats as it is, four bytes a point, so 1000 points make
        // 4000 bytes. The array has to fill its buffer, as all of that is sent.
        return toBlock(new Uint8Array(context.model.waveform(0, points).buffer));
    }),
    command(':HCOPy:SDUMp:DATA?', 'HCOPy:SDUMp:DATA?', 'the screen as a PNG image, in a block', ({ model }) => toBlock(drawScreenshot(model)))
];
