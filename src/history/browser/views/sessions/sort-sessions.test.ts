/*
 * Checks each sort order against a joined list of names, with free mode given first and one
 * session without activity.
 */
import { expect, test } from 'vitest';
import { FREE_SESSION, type HistorySession } from '../../../common/history-sessions-store.ts';
import { type SessionOrder, sortSessions } from './sort-sessions.ts';

/**
 * The id equals the name, so `ACTIVITY` can be looked up by id.
 */
const session = (name: string): HistorySession => ({ ...FREE_SESSION, id: name, name });
/**
 * The mixed case matters: by character codes, Alpha and Gamma would both precede beta.
 */
const SESSIONS = [FREE_SESSION, session('beta'), session('Alpha'), session('unused'), session('Gamma')];
const ACTIVITY: Record<string, Date> = { beta: new Date(3), Alpha: new Date(1), Gamma: new Date(2) };

test.each<[SessionOrder, string]>([
    ['name-asc', 'Free mode Alpha beta Gamma unused'],
    ['name-desc', 'Free mode unused Gamma beta Alpha'],
    ['last-activity-asc', 'Free mode Alpha Gamma beta unused'],
    ['last-activity-desc', 'Free mode beta Gamma Alpha unused']
])('%s', (order, expected) => {
    const sorted = sortSessions(SESSIONS, order, id => ACTIVITY[id]);
    expect(sorted.map(({ name }) => name).join(' ')).toBe(expected);
});
