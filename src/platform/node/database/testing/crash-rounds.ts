import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ApplicationDatabase } from '../application-database.ts';
import { crashStore, SETTINGS_FILLING, type SettingsContent } from './crash-store.ts';
import { runUntilKilled } from './run-until-killed.ts';

export interface CrashResult {
    rounds: number;
    records: number;
    settings: number;
}

/**
 * Kills a process that writes records and a settings file, again and again. After each round the database must open, be
 * sound and hold every record that was answered, and the settings file must be one of those written, whole. Throws
 * when that isn't so. `writer` is the bundled crash-writer.ts.
 */
export async function runCrashRounds(rounds: number, writer: URL): Promise<CrashResult> {
    const folder = mkdtempSync(join(tmpdir(), 'crash-'));
    const result: CrashResult = { rounds, records: 0, settings: 0 };
    try {
        for (let round = 0; round < rounds; round++) {
            const lines = await writeUntilKilled(writer, folder, result.settings + 1);
            result.records += checkRecords(folder, lines);
            result.settings = checkSettings(folder, lines, result.settings);
        }
        return result;
    } finally {
        rmSync(folder, { recursive: true });
    }
}

/** Answers what the process had reported when it was killed, some time after its first reports of both kinds. */
function writeUntilKilled(writer: URL, folder: string, revision: number): Promise<string[]> {
    const hasBegun = (output: string) => output.includes('record ') && output.includes('settings ');
    return runUntilKilled({ program: writer, args: [folder, String(revision)], hasBegun, time: 5 + Math.random() * 100 });
}

function checkRecords(folder: string, lines: string[]): number {
    const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [crashStore] });
    try {
        const soundness = database.connection.pragma('integrity_check', { simple: true });
        if (soundness !== 'ok') throw new Error(`The database is damaged: ${soundness}`);
        const answered = lines.filter(line => line.startsWith('record '));
        for (const line of answered) {
            const [, id, text] = /^record (\d+) (.*)$/.exec(line)!;
            if (database.table(crashStore).findById(id!)?.text !== text) throw new Error(`The answered record ${id} is lost`);
        }
        return answered.length;
    } finally {
        database.close();
    }
}

function checkSettings(folder: string, lines: string[], before: number): number {
    const answered = lines.filter(line => line.startsWith('settings ')).map(line => Number(line.slice('settings '.length)));
    const last = answered.at(-1) ?? before;
    if (last === 0) return 0;
    const { revision, filling, end }: SettingsContent = JSON.parse(readFileSync(join(folder, 'settings.json'), 'utf8'));
    if (filling !== SETTINGS_FILLING || end !== revision) throw new Error('The settings file is not whole');
    if (revision < last) throw new Error(`The settings file went back from ${last} to ${revision}`);
    return revision;
}
