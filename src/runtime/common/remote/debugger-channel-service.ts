import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** The address of an instrument, or the id of its simulator. */
const place = v.union([v.object({ address: v.string() }), v.object({ simulator: v.string() })]);

export type DebuggerPlace = v.InferOutput<typeof place>;

/** Lets pages speak with the debuggers of instruments. */
export const debuggerChannelService = defineService('flow-debugger', {
    /** Connects a stream that the page has opened to the debugger there. Completes when it is connected. */
    open: method()(place, v.number())
});
