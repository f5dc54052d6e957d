import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';
import type { DlogDescription } from '../dlog/decode-dlog.ts';

export const plotterService = defineService('history/plotter', {
    /** Describes a recording, given the address of its samples and the names of its values; null when it is gone. */
    describe: method<DlogDescription | null>()(v.string(), v.array(v.string())),
    /** Puts a chart in the place of an instrument's answers, as one step of undo. False: there are no numbers in them. */
    convertToChart: method<boolean>()(v.string(), v.array(v.string()))
});
