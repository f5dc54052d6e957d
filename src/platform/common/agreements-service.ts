import * as v from 'valibot';
import { defineService, method } from './messages/contract.ts';

/** What the user has agreed to, so that it is asked once: the kind of thing, then who asked and for what, or the digest of a content. */
const AGREEMENT = v.array(v.string());

export const agreementsService = defineService('agreements', {
    isAgreed: method<boolean>()(AGREEMENT),
    remember: method()(AGREEMENT),
    /** The user has changed a content himself: what he agreed to for the first digest holds for the second too. */
    follow: method()(v.string(), v.string()),
    /** The same at every start, and known to this user's applications alone: it marks what they have written where others can write too. */
    getSecret: method<string>()()
});
