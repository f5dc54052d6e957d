import { constants, setPriority } from 'node:os';
import Database from 'better-sqlite3';
import { isDamage } from './database-errors.ts';
import { DAMAGED } from './look-for-damage.ts';

/** Rows that break a rule of their table can be read all the same. */
const BROKEN_RULE = /^(NULL|TEXT|NUMERIC|non-\w+) value in |^CHECK constraint failed/;

function isDamaged(path: string): boolean {
    try {
        const findings = new Database(path, { readonly: true }).pragma('quick_check') as { quick_check: string }[];
        return findings.some(({ quick_check: finding }) => finding !== 'ok' && !BROKEN_RULE.test(finding));
    } catch (error) {
        return isDamage(error);
    }
}

// `lookForDamage` starts this program with the path of a database file.
setPriority(constants.priority.PRIORITY_LOW);
if (isDamaged(process.argv[2]!)) process.exitCode = DAMAGED;
