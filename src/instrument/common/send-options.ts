import * as v from 'valibot';
import type { CommandValueType } from './scpi/command-definition.ts';

/** What can be asked for with a command line. */
export const sendOptionsSchema = v.object({
    /** False keeps the request out of the history; without a lock, also its answer. */
    log: v.optional(v.boolean()),
    /** Of a query: "non-standard-data-block" reads whatever comes as one block. */
    queryResponseType: v.optional(v.string() as v.GenericSchema<string, CommandValueType>),
    /** An answer is waited for. */
    isQuery: v.optional(v.boolean()),
    /** How long, in milliseconds; the connection parameters tell it otherwise. */
    timeout: v.optional(v.number()),
    /** The least time since the write before, in milliseconds; the connection parameters tell it otherwise. */
    delay: v.optional(v.number()),
    /** Names the request within its page, so that it can be given up. */
    request: v.optional(v.number()),
    /** Without a lock: who sends it, as a lock tells it. */
    user: v.optional(v.string()),
    /** It isn't sent any more when the user has given a command after its lock was asked for. */
    unlessPassed: v.optional(v.boolean()),
    /** A command that must not wait comes after what its page has sent before all the same. */
    followsOwn: v.optional(v.boolean())
});

export type SendOptions = v.InferOutput<typeof sendOptionsSchema>;

let lastRequest = 0;

/** A number that no other request of this page has. */
export const nextRequest = (): number => ++lastRequest;
