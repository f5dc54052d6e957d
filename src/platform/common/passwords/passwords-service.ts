import * as v from 'valibot';
import { defineService, method } from '../messages/contract.ts';

/** The passwords that the user has entered, by what they are for. The system keeps them, in a place that opens for this user only. */
export const passwordsService = defineService('passwords', {
    /** An empty password is forgotten. */
    keep: method()(v.string(), v.string()),
    find: method<string | null>()(v.string())
});
