/*
 * Notes the current test and, if it failed, describes what `running` holds.
 */
import { afterEach, beforeEach } from 'vitest';
import { begin, running, tellFailure } from './running.ts';

beforeEach(({ task }) => begin(task));

afterEach(async () => {
    await tellFailure(...running);
    begin(undefined);
});
