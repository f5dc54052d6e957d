/*
 * Builds the writer as a program of its own and lets `runCrashRounds` do five rounds with it.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { buildWorkerProgram } from '../workers/testing/worker-program.ts';
import { runCrashRounds } from './testing/crash-rounds.ts';

test('a killed process loses no answered record and leaves whole files', async () => {
    const writer = buildWorkerProgram(join(import.meta.dirname, 'testing/crash-writer.ts'));
    try {
        const { records, settings } = await runCrashRounds(5, writer);
        // Rounds in which nothing was written would prove nothing, so both counts must exceed
        // zero.
        expect(records).toBeGreaterThan(0);
        expect(settings).toBeGreaterThan(0);
    } finally {
        rmSync(writer);
    }
});
