import { command, type CommandContext, CommandError, numberParameter } from './simulated-command.ts';

/** The modules in the slots; an empty one has no model. */
const SLOTS = [
    { model: 'PWR40', revision: 'r1', firmware: '1.2' },
    { model: 'PWR40', revision: 'r1', firmware: '1.2' },
    { model: '', revision: '', firmware: '' }
];

const slotOf = (context: CommandContext) => {
    const slot = SLOTS[numberParameter(context, 0) - 1];
    if (!slot) throw new CommandError(-222, 'Data out of range');
    return slot;
};

const statusGroup = (header: 'OPERation' | 'QUEStionable', name: string) => [
    command(`:STATus:${header}[:EVENt]?`, `STATus:${header}?`, `events of the ${name} status`, () => '0'),
    command(`:STATus:${header}:CONDition?`, `STATus:${header}:CONDition?`, `the ${name} status now`, () => '0'),
    command(`:STATus:${header}:ENABle`, `STATus:${header}:ENABle <mask>`, 'which of its events count', context => {
        context.status.groupEnable[header] = numberParameter(context, 0) & 32767;
    }),
    command(`:STATus:${header}:ENABle?`, `STATus:${header}:ENABle?`, 'which of its events count', ({ status }) => String(status.groupEnable[header]))
];

/** What the instrument tells about itself. */
export const SYSTEM_COMMANDS = [
    command(':SYSTem:CPU:FIRMware?', 'SYSTem:CPU:FIRMware?', 'the firmware version', () => '"1.1"'),
    command(':SYSTem:SLOT?', 'SYSTem:SLOT?', 'the number of slots', () => String(SLOTS.length)),
    command(':SYSTem:SLOT:MODel?', 'SYSTem:SLOT:MODel? <slot>', 'the module in a slot', context => `"${slotOf(context).model}"`),
    command(':SYSTem:SLOT:VERSion?', 'SYSTem:SLOT:VERSion? <slot>', 'its revision', context => `"${slotOf(context).revision}"`),
    command(':SYSTem:SLOT:FIRMware?', 'SYSTem:SLOT:FIRMware? <slot>', 'its firmware version', context => `"${slotOf(context).firmware}"`),
    command(':SYSTem:DELay', 'SYSTem:DELay <ms>', 'waits before the next command', context => context.wait(numberParameter(context, 0))),
    command(':SYSTem:RESet', 'SYSTem:RESet', 'starts again, which ends the connection', ({ model, drop }) => {
        model.reset();
        drop();
    }),
    ...statusGroup('OPERation', 'operation'),
    ...statusGroup('QUEStionable', 'questionable'),
    command(':STATus:PRESet', 'STATus:PRESet', 'no event counts any more', ({ status }) => {
        status.groupEnable = { OPERation: 0, QUEStionable: 0 };
    })
];
