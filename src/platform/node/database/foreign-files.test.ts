/*
 * Checks that database files from elsewhere are refused before they can do harm: `openConnection`
 * because of a journal beside the file, `checkTables` because of what the schema holds. Each test
 * starts with a fresh folder that has a valid database with one plain table `a`, and a text file
 * that must survive.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openConnection } from './application-database.ts';
import { checkTables } from './foreign-files.ts';

let folder: string;
let path: string;
let thesis: string;
beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'foreign-'));
    path = join(folder, 'foreign.db');
    thesis = join(folder, 'thesis.txt');
    writeFileSync(thesis, 'years of work');
    new Database(path).exec('CREATE TABLE a(b)').close();
});
afterEach(() => rmSync(folder, { recursive: true }));

/** As it stays when the power fails in a change of several files: the last one to know of it removes the file with this name. */
function makeJournal(named: string): Buffer {
    const magic = Buffer.from('d9d505f920a163d7', 'hex');
    const number = (value: number) => {
        const bytes = Buffer.alloc(4);
        bytes.writeUInt32BE(value);
        return bytes;
    };
    const header = Buffer.concat([magic, ...[0, 0, 2, 512, 4096].map(number)], 512);
    const name = Buffer.from(named);
    // The name is followed by its length and the sum of its bytes: "ab" would give 2 and 97 + 98 =
    // 195. `checkFile` looks only at the last eight bytes, which must be `magic` again.
    return Buffer.concat([header, number(0x40000000 / 4096 + 1), name, number(name.length), number(name.reduce((sum, byte) => sum + byte, 0)), magic]);
}

test('a journal beside a database removes no other file', () => {
    writeFileSync(`${path}-journal`, makeJournal(thesis));
    expect(() => openConnection(path)).toThrow('leads to another file');
    // The refusal comes before SQLite opens the database, so the file named in the journal is
    // still there.
    expect(existsSync(thesis)).toBe(true);
});

test('a view in the place of a table is not read', () => {
    // Reading `Settings` would never end, as its recursion yields rows forever. `mine` is a view
    // too, but under a name that the application doesn't use, so it never counts.
    const file = new Database(path).exec('CREATE VIEW Settings AS WITH RECURSIVE n(a) AS (SELECT 1 UNION ALL SELECT a FROM n) SELECT a FROM n; CREATE VIEW mine AS SELECT * FROM a');
    // Even with an empty list of tables the names in `BESIDE` are checked, and without regard to
    // case: `Settings` matches `settings`.
    expect(() => checkTables(file, [])).toThrow('"Settings" in it is no table of Brivon');
    file.exec('DROP VIEW Settings; CREATE VIEW notebookCopies AS SELECT * FROM a');
    expect(() => checkTables(file, [])).toThrow('"notebookCopies" in it is no table of Brivon');
    file.exec('DROP VIEW notebookCopies');
    expect(() => checkTables(file, ['a'])).not.toThrow();
    file.close();
});

/**
 * Evaluating this would take practically forever, so the check has to judge by the schema alone.
 */
const ENDLESS = 'instr(zeroblob(900000000), zeroblob(450000000) || 1)';

// Different rules catch these: a calculated column is `hidden`, a default must be a single
// literal, CHECK and the index condition are found in the SQL text, and a virtual table has
// another type.
test.each([
    `CREATE TABLE t(a, b AS (${ENDLESS}))`,
    `CREATE TABLE t(a, CHECK (${ENDLESS} = 0))`,
    `CREATE TABLE t(a DEFAULT (${ENDLESS}))`,
    `CREATE TABLE t(a); CREATE INDEX i ON t(a) WHERE ${ENDLESS} = 0`,
    `CREATE TABLE t(a DEFAULT /*,*/ (${ENDLESS}))`,
    "CREATE TABLE t(a DEFAULT ('aaaaaaaa' LIKE '%a%a%a%b'))",
    'CREATE VIRTUAL TABLE t USING fts5(a)',
    'CREATE  VIRTUAL TABLE "t" USING fts5(a)'
])('a table that calculates is not used: %s', sql => {
    const file = new Database(path).exec(sql);
    // `T` finds the table `t`, as SQLite doesn't distinguish case in names either.
    expect(() => checkTables(file, ['T'])).toThrow('no table of Brivon');
    // The same file passes when only `a` is used: what else lies in it doesn't matter.
    expect(() => checkTables(file, ['a'])).not.toThrow();
    file.close();
});
