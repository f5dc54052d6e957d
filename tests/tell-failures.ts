import { afterEach } from 'vitest';
import { running } from './running.ts';

/** What somebody would see who sat before the screen when a journey fails. */
afterEach(async ({ task }) => {
    if (task.result?.state !== 'fail') return;
    for (const application of running) console.error(`"${task.name}" ended here:\n${await application.describe()}`);
});
