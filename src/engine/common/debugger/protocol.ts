/*
 * The debugger and an engine talk in lines: fields separated by tabs, first the decimal code of the message. Every character is one
 * byte. Engines inside instruments speak the same way.
 */

/** From the debugger to the engine; breakpoints with the index of the flow and of the component in it. */
export enum MessagesFromDebugger {
    MESSAGE_FROM_DEBUGGER_RESUME,
    MESSAGE_FROM_DEBUGGER_PAUSE,
    MESSAGE_FROM_DEBUGGER_SINGLE_STEP,
    MESSAGE_FROM_DEBUGGER_ADD_BREAKPOINT,
    MESSAGE_FROM_DEBUGGER_REMOVE_BREAKPOINT,
    MESSAGE_FROM_DEBUGGER_ENABLE_BREAKPOINT,
    MESSAGE_FROM_DEBUGGER_DISABLE_BREAKPOINT,
    /** 1 while somebody debugs, else 0. */
    MESSAGE_FROM_DEBUGGER_MODE
}

/** From the engine to the debugger, with their fields. Addresses are hexadecimal, texts are JSON strings. */
export enum MessagesToDebugger {
    /** state */
    MESSAGE_TO_DEBUGGER_STATE_CHANGED,
    /** flow state, source component (-1: none), source output, target component, target input */
    MESSAGE_TO_DEBUGGER_ADD_TO_QUEUE,
    MESSAGE_TO_DEBUGGER_REMOVE_FROM_QUEUE,
    /** variable, address, value */
    MESSAGE_TO_DEBUGGER_GLOBAL_VARIABLE_INIT,
    /** flow state, variable, address, value */
    MESSAGE_TO_DEBUGGER_LOCAL_VARIABLE_INIT,
    /** flow state, input, address, value */
    MESSAGE_TO_DEBUGGER_COMPONENT_INPUT_INIT,
    /** address, value */
    MESSAGE_TO_DEBUGGER_VALUE_CHANGED,
    /** flow state, flow, flow state of the parent (-1: none), component of the parent (-1: none) */
    MESSAGE_TO_DEBUGGER_FLOW_STATE_CREATED,
    /** flow state, seconds */
    MESSAGE_TO_DEBUGGER_FLOW_STATE_TIMELINE_CHANGED,
    /** flow state */
    MESSAGE_TO_DEBUGGER_FLOW_STATE_DESTROYED,
    /** flow state, component, text */
    MESSAGE_TO_DEBUGGER_FLOW_STATE_ERROR,
    /** type, flow state, component, text */
    MESSAGE_TO_DEBUGGER_LOG,
    /** page, counted from 1 */
    MESSAGE_TO_DEBUGGER_PAGE_CHANGED,
    /** flow state, component, id of what the component keeps (0: nothing) */
    MESSAGE_TO_DEBUGGER_COMPONENT_EXECUTION_STATE_CHANGED,
    /** flow state, component, 1 or 0 */
    MESSAGE_TO_DEBUGGER_COMPONENT_ASYNC_STATE_CHANGED
}

export enum DebuggerState {
    DEBUGGER_STATE_RESUMED,
    DEBUGGER_STATE_PAUSED,
    DEBUGGER_STATE_SINGLE_STEP,
    DEBUGGER_STATE_STOPPED
}

export const writeMessage = (code: number, ...fields: (number | string)[]): string => `${[code, ...fields].join('\t')}\n`;

/** Messages as they come in pieces. The end of the last piece is kept until its rest arrives. */
export class MessageReader {
    private rest = '';

    /** Whoever sends no end of a line for this long isn't speaking this language. */
    constructor(private readonly maxLength = 16 * 1024 * 1024) {}

    read(text: string): string[][] {
        const lines = (this.rest + text).split('\n');
        this.rest = lines.pop()!;
        if (this.rest.length > this.maxLength) throw new Error('The debugger received a message that is too long');
        return lines.map(line => line.split('\t'));
    }
}
