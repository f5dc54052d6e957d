/*
 * Sorts sessions by name or last activity into a new array, and names the orders that the list
 * offers and accepts from storage.
 */
import { getLocale } from '../../../../base/common/locale-settings.ts';
import { type HistorySession, SESSION_FREE_ID } from '../../../common/history-sessions-store.ts';

export const SESSION_ORDERS = ['name-asc', 'name-desc', 'last-activity-asc', 'last-activity-desc'] as const;
export type SessionOrder = (typeof SESSION_ORDERS)[number];

/** Free mode comes first, and sessions in which nothing has happened come last by activity, whichever way it goes. */
export function sortSessions(sessions: readonly HistorySession[], order: SessionOrder, lastActivity: (id: string) => Date | null | undefined): HistorySession[] {
    const direction = order.endsWith('-asc') ? 1 : -1;
    // Case is ignored but accents count, so "a" equals "A" but not "á".
    const byName = new Intl.Collator(getLocale(), { sensitivity: 'accent' });
    const compare = (a: HistorySession, b: HistorySession) => {
        if (order.startsWith('name')) return direction * byName.compare(a.name, b.name);
        const [first, second] = [lastActivity(a.id), lastActivity(b.id)];
        // Left without `direction`: if only the first is missing, 1 - 0 puts it last either way.
        // Two missing give 0 and keep their given order.
        if (!first || !second) return Number(!first) - Number(!second);
        return direction * (first.getTime() - second.getTime());
    };
    const isFree = ({ id }: HistorySession) => id === SESSION_FREE_ID;
    // Copied because `sort` changes its array.
    return [...sessions].sort((a, b) => Number(isFree(b)) - Number(isFree(a)) || compare(a, b));
}
