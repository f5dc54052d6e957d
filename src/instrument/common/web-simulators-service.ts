import * as v from 'valibot';
import { defineEvent, defineMirror, defineService, method } from '../../platform/common/messages/contract.ts';

export interface OpenWebSimulator {
    id: string;
    /** One window shows its page. */
    isShown: boolean;
}

/** The simulators that instruments are connected to, or being connected to. */
export const webSimulatorsMirror = defineMirror<{ simulators: readonly OpenWebSimulator[] }>('web-simulators', { simulators: [] });

const simulatorId = v.string();
/** Opened by the page. */
const stream = v.number();

export const webSimulatorsService = defineService('web-simulators', {
    /** Answers whether this page shall show the simulator: the first that asks. */
    show: method<boolean>()(simulatorId),
    /** The simulator has started. The stream carries what is said to it, and what it says. */
    attach: method()(simulatorId, stream),
    /** The same for its debugger, after the event below. */
    attachDebugger: method()(simulatorId, stream)
});

/** Told to the page that shows the simulator with this id: somebody wants to speak with its debugger. */
export const webSimulatorDebuggerEvent = defineEvent<string>('web-simulators/debugger');
