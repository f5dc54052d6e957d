import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** Web servers answer flows here: a page itself may only ask those that agree to it. */
export const httpService = defineService('flow-http', {
    /** Completes when the answer begins; its body comes through the stream, whose end gives the request up. */
    request: method<{ status: number; statusText: string; contentType: string }>()(
        v.object({ method: v.string(), url: v.string(), headers: v.array(v.tuple([v.string(), v.string()])), body: v.optional(v.string()) }),
        v.number()
    )
});
