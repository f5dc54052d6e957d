/*
 * Defines the commands for the firmware, the module slots, restarting, scripts and the status
 * groups. Each entry joins a header pattern and its help with a function that gets the command's
 * context: a returned string is the answer, a thrown CommandError ends up in the error queue. The
 * functions keep nothing themselves but read and change the system and status models, so what one
 * command sets, a later one sees.
 */
import { command, type CommandContext, CommandError, numberParameter, textParameter } from './simulated-command.ts';

const slotOf = (context: CommandContext) => {
    // Slots are numbered from 1, the array from 0. Testing with "in" lets an empty slot pass,
    // since its index exists: with five modules, 3 is accepted though empty, while 0, 6 and 1.5
    // are out of range.
    const slot = numberParameter(context, 0) - 1;
    if (!(slot in context.model.system.modules)) throw new CommandError(-222, 'Data out of range');
    return slot;
};
/**
 * Undefined for an empty slot, which each caller has to deal with.
 */
const moduleOf = (context: CommandContext) => context.model.system.modules[slotOf(context)];

const statusGroup = (header: 'OPERation' | 'QUEStionable', name: string) => [
    command(`:STATus:${header}[:EVENt]?`, `STATus:${header}?`, `events of the ${name} status`, () => '0'),
    command(`:STATus:${header}:CONDition?`, `STATus:${header}:CONDition?`, `the ${name} status now`, () => '0'),
    command(`:STATus:${header}:ENABle`, `STATus:${header}:ENABle <mask>`, 'which of its events count', context => {
        // Keeps the lower 15 bits: 65535 is stored as 32767, and 32768 as 0.
        context.status.groupEnable[header] = numberParameter(context, 0) & 32767;
    }),
    command(`:STATus:${header}:ENABle?`, `STATus:${header}:ENABle?`, 'which of its events count', ({ status }) => String(status.groupEnable[header]))
];

/** What the instrument tells about itself. */
export const SYSTEM_COMMANDS = [
    command(':SYSTem:CPU:FIRMware?', 'SYSTem:CPU:FIRMware?', 'the firmware version', ({ model }) => `"${model.system.firmware}"`),
    command(':SYSTem:SLOT?', 'SYSTem:SLOT?', 'the number of slots', ({ model }) => String(model.system.modules.length)),
    command(':SYSTem:SLOT:MODel?', 'SYSTem:SLOT:MODel? <slot>', 'the module in a slot', context => `"${moduleOf(context)?.model ?? ''}"`),
    command(':SYSTem:SLOT:VERSion?', 'SYSTem:SLOT:VERSion? <slot>', 'its revision', context => `"${moduleOf(context)?.revision ?? ''}"`),
    command(':SYSTem:SLOT:FIRMware?', 'SYSTem:SLOT:FIRMware? <slot>', 'its firmware version', context => {
        // Missing both for an empty slot and for a module without firmware of its own, such as the
        // one in slot 5. Both are errors here, whereas model and revision of an empty slot are
        // answered with an empty text.
        const firmware = moduleOf(context)?.firmware;
        if (firmware === undefined) throw new CommandError(-200, 'Execution error');
        return `"${firmware}"`;
    }),
    command(':DEBUG:DOWNload:FIRMware', 'DEBUG:DOWNload:FIRMware <slot>,"<file>"', 'gives a module another firmware', async context => {
        // Slot and file are looked up before the time is taken, so a slot out of range fails at
        // once. An empty slot, or a file titled for another model, fails only after the wait.
        const module = moduleOf(context);
        const { data } = context.model.files.read(textParameter(context, 1));
        await context.takeTime();
        if (!module || !context.model.system.installModuleFirmware(module, data)) throw new CommandError(-200, 'Execution error');
    }),
    command(':SYSTem:DELay', 'SYSTem:DELay <ms>', 'waits before the next command', context => context.wait(numberParameter(context, 0))),
    command(':SYSTem:RESet', 'SYSTem:RESet', 'starts again, with the firmware "/o.s" if there is one', ({ restart }) => restart()),
    command(':SCRipt:RUN', 'SCRipt:RUN "<file>"', 'starts a script', context => {
        const path = textParameter(context, 0);
        // The content isn't used, but an error thrown here leaves the running script as it was.
        context.model.files.read(path);
        if (context.model.system.runningScript) throw new CommandError(-200, 'Execution error');
        // Only the path is kept. Until SCRipt:STOP or a restart empties it, another SCRipt:RUN
        // gets error -200.
        context.model.system.runningScript = path;
    }),
    command(':SCRipt:RUN?', 'SCRipt:RUN?', 'the running script', ({ model }) => `"${model.system.runningScript}"`),
    command(':SCRipt:STOP', 'SCRipt:STOP', 'stops it', ({ model }) => {
        model.system.runningScript = '';
    }),
    ...statusGroup('OPERation', 'operation'),
    ...statusGroup('QUEStionable', 'questionable'),
    command(':STATus:PRESet', 'STATus:PRESet', 'no event counts any more', ({ status }) => {
        status.groupEnable = { OPERation: 0, QUEStionable: 0 };
    })
];
