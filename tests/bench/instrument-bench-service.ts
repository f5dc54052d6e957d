import * as v from 'valibot';
import { defineService, method } from '../../src/platform/common/messages/contract.ts';

/** What the page of the instrument figures does when asked. */
export const instrumentBenchService = defineService('bench/instrument', {
    /**
     * Asks an instrument again and again, in so many rounds of `QUERIES_PER_ROUND`. Answers how long a query took in each
     * round, in milliseconds: a page's clock is too coarse for a single one.
     */
    query: method<number[]>()(v.string(), v.number()),
    /** The same by a flow that runs in the page. Answers how long one query took. */
    queryByFlow: method<number>()(v.string(), v.number())
});

export const QUERIES_PER_ROUND = 50;
