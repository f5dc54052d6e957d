/*
 * Fills a write-ahead log with 20 MB and checks that `restartLog` cuts the file down.
 */
import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { expect, test } from 'vitest';
import { restartLog } from '../../common/database/databases.ts';
import { databaseServices } from './database-services.ts';

test('the log that has grown in a flood is shortened when it begins anew', () => {
    const folder = mkdtempSync(join(tmpdir(), 'log-'));
    const path = join(folder, 'storage.db');
    const database = new Database(path);
    database.pragma('journal_mode = WAL');
    // Without automatic checkpoints the whole insert stays in the log.
    database.pragma('wal_autocheckpoint = 0');
    database.exec('CREATE TABLE log(data BLOB); INSERT INTO log VALUES (zeroblob(20000000))');
    const size = () => statSync(`${path}-wal`).size;
    expect(size()).toBeGreaterThan(20_000_000);
    // The first connection stays open, for closing the last one would delete the log.
    databaseServices.find(({ service }) => service.serviceName === restartLog.serviceName)!.run(path, {} as never);
    // The limit is 16 << 20, or 16,777,216 bytes.
    expect(size()).toBeLessThan(17_000_000);
    database.close();
    rmSync(folder, { recursive: true });
});
