import { reaction } from 'mobx';
import { useEffect, useState } from 'react';
import type { HistorySession } from '../../../common/history-sessions-store.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { historySessions } from '../../model/history-sessions.ts';

/** New rows change the active session's last activity; it needn't follow each of them. */
const PAUSE = 1000;

/** When something last happened in each session; nothing while that is being asked for. */
export function useLastActivities(sessions: readonly HistorySession[], { history }: HistoryAppStore): (id: string) => Date | null | undefined {
    const [activities, setActivities] = useState<ReadonlyMap<string, Date | null>>(new Map());
    const ids = sessions.map(({ id }) => id).join();
    useEffect(() => {
        let isShown = true;
        const read = async () => {
            const found = await Promise.all(sessions.map(async session => [session.id, await historySessions.getLastActivity(session)] as const));
            if (isShown) setActivities(new Map(found));
        };
        const update = () => read().catch(error => console.error("Reading the sessions' last activity failed:", error));
        const stop = reaction(() => history?.items.at(-1)?.id, update, { delay: PAUSE });
        void update();
        return () => {
            isShown = false;
            stop();
        };
    }, [ids, history]);
    return id => activities.get(id);
}
