/*
 * Runs two endless loops side by side in one process, one for records and one for the settings
 * file, until it is killed from outside.
 */
import { writeSync } from 'node:fs';
import { join } from 'node:path';
import { writeFileSafely } from '../../../../base/node/safe-write.ts';
import { ApplicationDatabase } from '../application-database.ts';
import { crashStore, SETTINGS_FILLING, type SettingsContent } from './crash-store.ts';

// Writes records and a settings file without end, and reports each write on the standard output once it is answered.
const [folder, firstRevision] = process.argv.slice(2) as [string, string];
const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [crashStore] });
/**
 * Written synchronously, so a line is handed over before the loop goes on to its next write.
 */
const report = (line: string) => writeSync(1, `${line}\n`);

async function writeRecords() {
    const table = database.table(crashStore);
    for (let i = 0; ; i++) {
        const text = `record ${i}`;
        const isTraffic = i % 3 === 0;
        // Takes turns between three ways to write: 0 is created as traffic, 1 in a transaction, 2
        // directly, 3 as traffic again.
        const id = i % 3 === 1 ? database.transaction('Add', writer => writer.create(crashStore, { text })) : table.create({ text }, { isTraffic });
        report(`record ${id} ${text}`);
        // Lets the event loop turn, without which the settings would never get their share.
        await new Promise(setImmediate);
    }
}

async function writeSettings() {
    for (let revision = Number(firstRevision); ; revision++) {
        const content: SettingsContent = { revision, filling: SETTINGS_FILLING, end: revision };
        await writeFileSafely(join(folder, 'settings.json'), JSON.stringify(content));
        report(`settings ${revision}`);
    }
}

await Promise.all([writeRecords(), writeSettings()]);
