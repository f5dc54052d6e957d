import { reaction } from 'mobx';
import { useEffect, useState } from 'react';
import { FREE_SESSION, type HistorySession } from '../../../common/history-sessions-store.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { historySessions } from '../../model/history-sessions.ts';

/** The last activity needn't follow each new row. */
const PAUSE = 1000;

/** When something last happened in each session; nothing while that is being asked for. */
export function useLastActivities(sessions: readonly HistorySession[], { history }: HistoryAppStore): (id: string) => Date | null | undefined {
    const [activities, setActivities] = useState<ReadonlyMap<string, Date | null>>(new Map());
    const ids = sessions.map(({ id }) => id).join();
    const { activeSession } = historySessions;
    useEffect(() => {
        let isShown = true;
        const read = async (sessions: readonly HistorySession[]) => {
            const dates = await historySessions.getLastActivities(sessions);
            if (isShown) setActivities(known => new Map([...known, ...sessions.map(({ id }, index) => [id, dates[index]!] as const)]));
        };
        const update = (sessions: readonly HistorySession[]) =>
            void read(sessions).catch(error => console.error("Reading the sessions' last activity failed:", error));
        // New rows belong to the active session, if there is one.
        const stop = reaction(() => history?.items.at(-1)?.id, () => update([FREE_SESSION, activeSession]), { delay: PAUSE });
        update(sessions);
        return () => {
            isShown = false;
            stop();
        };
    }, [ids, history, activeSession.id]);
    return id => activities.get(id);
}
