/*
 * Changes the modules and the firmware version held by the system model.
 */
import { command, CommandError, numberParameter, textParameter } from './simulated-command.ts';

/** What the user changes with his own hands on a real instrument. */
export const HAND_COMMANDS = [
    command(':SIMulate:MODule', 'SIMulate:MODule <slot>[,"<model>"[,"<revision>"[,"<firmware>"]]]', 'puts a module into a slot, or takes it out', context => {
        const { modules } = context.model.system;
        // Slots are typed from 1 but stored from 0. Emptying one keeps its key, so it can be
        // filled again.
        const slot = numberParameter(context, 0) - 1;
        if (!(slot in modules)) throw new CommandError(-222, 'Data out of range');
        // For 2,"QP40" the revision becomes "R1B1" and the firmware stays undefined.
        const [model, revision = 'R1B1', firmware] = context.parameters.slice(1).map((_, index) => textParameter(context, index + 1));
        modules[slot] = model ? { model, revision, firmware } : undefined;
    }),
    command(':SIMulate:FIRMware', 'SIMulate:FIRMware "<version>"', 'another version of its own firmware', context => {
        context.model.system.firmware = textParameter(context, 0);
    })
];
