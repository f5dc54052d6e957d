import { action, computed, makeObservable, observable, observableRef, reaction } from 'mobx';
import { delay } from '../../../base/common/delay.ts';
import { guid } from '../../../base/common/guid.ts';
import '../../../platform/browser/database/connect.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { createStoreObjectsCollection } from '../../../platform/common/database/objects-collection.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import * as notification from '../../../ui/browser/toast/toast.tsx';
import { readLastActivities } from '../../common/history-queries.ts';
import { historyService, sessionRemovalEvent } from '../../common/history-service.ts';
import { FREE_SESSION, type HistorySession, historySessionsStore, SESSION_FREE_ID } from '../../common/history-sessions-store.ts';

/** Plain records: a session that changes is another object with the same id. */
const sessions = createStoreObjectsCollection<HistorySession>();
const deletedSessions = createStoreObjectsCollection<HistorySession>({ skipHooks: true });

/** The sessions as this window shows them: which is active is stored and the same everywhere, which is selected is not. */
export class HistorySessions {
    /** Completes when the stored sessions are there. */
    readonly ready = Promise.all([
        historySessionsStore.watch(sessions).ready,
        historySessionsStore.watch(deletedSessions, { deletedOption: 'only' }).ready
    ]);
    /** The list of deleted sessions is shown in place of the others. */
    showDeleted = false;
    private selectedId: string | undefined = undefined;

    constructor() {
        makeObservable<this, 'selectedId'>(this, {
            showDeleted: observable,
            selectedId: observableRef,
            sessions: computed,
            deletedSessions: computed,
            activeSession: computed,
            selectedSession: computed,
            selectSession: action,
            setShowDeleted: action
        });
        reaction(
            () => this.showDeleted && this.deletedSessions.length === 0,
            isEmpty => isEmpty && this.setShowDeleted(false)
        );
    }

    /** By name, after Free mode. */
    get sessions(): HistorySession[] {
        return [FREE_SESSION, ...byName(sessions.objects.values())];
    }

    get deletedSessions(): HistorySession[] {
        return byName(deletedSessions.objects.values());
    }

    get activeSession(): HistorySession {
        return [...sessions.objects.values()].find(({ isActive }) => isActive) ?? FREE_SESSION;
    }

    /** The one that the user has picked, else the active one. Its rows alone are shown; in Free mode all are. */
    get selectedSession(): HistorySession {
        const id = this.selectedId;
        const picked = id === undefined ? undefined : (sessions.objects.get(id) ?? deletedSessions.objects.get(id));
        return picked ?? (id === SESSION_FREE_ID ? FREE_SESSION : this.activeSession);
    }

    selectSession(session: HistorySession | undefined): void {
        this.selectedId = session?.id;
    }

    setShowDeleted(isShown: boolean): void {
        if (isShown === this.showDeleted) return;
        this.showDeleted = isShown;
        this.selectSession(isShown ? this.deletedSessions[0] : undefined);
    }

    /** New rows belong to this session from now on; without an id, to none. */
    async activateSession(id: string): Promise<void> {
        const active = this.activeSession;
        if (id === active.id || (active === FREE_SESSION && !id)) return;
        await transaction('Activate session', writer => {
            for (const session of sessions.objects.values()) {
                if (session.isActive) writer.update(historySessionsStore, { id: session.id, isActive: false });
            }
            if (id && id !== SESSION_FREE_ID) writer.update(historySessionsStore, { id, isActive: true });
        });
    }

    async createNewSession(name: string): Promise<void> {
        const id = await transaction('Create session', writer =>
            writer.create(historySessionsStore, { uuid: guid(), name, folder: '', isActive: false, deleted: false })
        );
        await this.activateSession(id);
    }

    async updateSessionName({ id }: HistorySession, name: string): Promise<void> {
        if (id === SESSION_FREE_ID) return;
        await transaction('Update session name', writer => writer.update(historySessionsStore, { id, name }));
    }

    async deleteSession({ id }: HistorySession): Promise<void> {
        if (id === SESSION_FREE_ID) return;
        await transaction('Delete session', writer => writer.delete(historySessionsStore, { id }));
    }

    /** A session that was active when it was deleted is active again, unless another one is by now. */
    async restoreSession({ id }: HistorySession): Promise<void> {
        if (this.activeSession !== FREE_SESSION) await historySessionsStore.updateObject({ id, isActive: false });
        await historySessionsStore.undeleteObject({ id });
        this.selectSession(undefined);
    }

    /** Removes a deleted session for good, and all its rows. */
    async deleteForeverSession(session: HistorySession): Promise<void> {
        const { id } = session;
        const toast = notification.info('Deleting session history items ...', {
            autoClose: false,
            hideProgressBar: false,
            progress: 0,
            closeButton: false,
            closeOnClick: false
        });
        const stopListening = mainProcess.on(sessionRemovalEvent, ({ sid, done, all }) => {
            if (sid === id) notification.update(toast, { progress: done / all });
        });
        const next = this.findNeighbour(id);
        try {
            // So that the toast is drawn first.
            await delay(100);
            await mainProcess.client(historyService).removeSession(id);
            // The user may have gone back to the other sessions meanwhile.
            if (this.showDeleted) this.selectSession(next && deletedSessions.objects.get(next.id));
        } catch (error) {
            notification.error(`The session can't be deleted: ${(error as Error).message}`);
        } finally {
            stopListening();
            notification.dismiss(toast);
        }
    }

    /** When the newest row of each session was written; for Free mode, the newest row of all. */
    async getLastActivities(sessions: readonly HistorySession[]): Promise<(Date | null)[]> {
        const dates = await readLastActivities(sessions.map(({ id }) => (id === SESSION_FREE_ID ? null : id)));
        return dates.map(date => (date === null ? null : new Date(date)));
    }

    private findNeighbour(id: string): HistorySession | undefined {
        const list = this.deletedSessions;
        const index = list.findIndex(session => session.id === id);
        return list[index + 1] ?? list[index - 1];
    }
}

const byName = (sessions: Iterable<HistorySession>) => [...sessions].sort((a, b) => a.name.localeCompare(b.name));

export const historySessions = new HistorySessions();
