import * as v from 'valibot';
import { defineService, method } from './messages/contract.ts';

/** What the user has agreed to, so that it is asked once: the kind of thing, and which one. */
export const agreementsService = defineService('agreements', {
    isAgreed: method<boolean>()(v.string(), v.string()),
    remember: method()(v.string(), v.string())
});
