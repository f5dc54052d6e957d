import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** The streams that a page has opened for a program. An output without one is thrown away. */
const streams = v.object({
    /** What the program reads. Its end is the request to end. */
    input: v.number(),
    output: v.optional(v.number()),
    errors: v.optional(v.number())
});
export type ProgramStreams = v.InferOutput<typeof streams>;

/** Programs that flows run beside them. Each ends with the stream of its input, and so at the latest with its page. */
export const programsService = defineService('flow-programs', {
    /** Completes when the program has ended, with its exit code; null when it was made to end. */
    run: method<number | null>()(v.string(), v.array(v.string()), streams),
    /**
     * Runs a script, given as its text or its path, by the interpreter at the path or, if that is empty, by the one of the system.
     * The name is that of the file which a text gets.
     */
    runPython: method<number | null>()(v.object({ text: v.optional(v.string()), path: v.optional(v.string()), name: v.string() }), v.string(), streams)
});
