import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** Lets pages speak with the debuggers of instruments. */
export const debuggerChannelService = defineService('flow-debugger', {
    /** Connects a stream that the page has opened to the debugger at an address. Completes when it is connected. */
    open: method()(v.string(), v.number())
});
