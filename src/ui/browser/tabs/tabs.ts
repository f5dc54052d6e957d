import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { type Check, keyOfRecords, readViewState, writeViewState } from '../view-state.ts';
import type { ITab } from './tab.ts';
import { findTabDefinition, registeredTabKinds } from './tab-registry.ts';

export interface SavedTab {
    id: string;
    active: boolean;
}

/** As they are kept. */
interface KeptTab extends SavedTab {
    /** Where the record is that the tab shows. */
    database?: string;
    /** Tabs that were kept by an older version lack it. */
    recordUuid?: string;
}

const isList: Check<unknown[]> = value => Array.isArray(value);

/** The open tabs of a window: the Home tab first, always there, and exactly one of them active. */
export class Tabs {
    readonly tabs = observable<ITab>([], { deep: false });
    activeTab: ITab | undefined = undefined;
    /** Pages of the Home tab that are asked for like tabs of their own. */
    #homePages: (id: string) => boolean;
    /** The tabs that are being asked whether they may close, with their answers. */
    #asked = new Map<ITab, Promise<boolean>>();
    /** Tabs of other databases: they come back with theirs. */
    #elsewhere: KeptTab[] = [];

    constructor(homePages: (id: string) => boolean) {
        this.#homePages = homePages;
        makeObservable(this, { activeTab: observableRef, saved: computed });
        this.openTabById('home', true);
    }

    get saved(): SavedTab[] {
        return this.tabs.map(tab => ({ id: tab.id, active: tab === this.activeTab }));
    }

    findTab(id: string): ITab | undefined {
        return this.tabs.find(tab => tab.id === (id === 'workbench' ? 'home' : id));
    }

    /** Opens the tab of an id, or finds it open. Ids that lead nowhere open nothing. */
    openTabById(id: string, makeActive: boolean): ITab | undefined {
        const tab = this.#homePages(id) ? this.findTab('home') : (this.findTab(id) ?? this.#create(id));
        if (tab && makeActive) this.makeActive(tab);
        return tab;
    }

    navigateToTab(id: string, itemId?: string): void {
        const definition = findTabDefinition(id);
        if (!definition) return;
        this.openTabById(definition.id, true);
        if (itemId !== undefined) definition.selectItem?.(itemId);
    }

    addTab(tab: ITab): ITab {
        runInAction(() => this.tabs.push(tab));
        return tab;
    }

    /** The old tab lets go of its commands before the new one takes its own. */
    makeActive(tab: ITab): void {
        if (this.activeTab === tab) return;
        runInAction(() => {
            if (this.activeTab) this.activeTab.active = false;
            this.activeTab = tab;
            tab.active = true;
        });
    }

    /** Asks the tab first; it stays when it refuses. */
    async closeTab(tab: ITab): Promise<boolean> {
        if (!(await this.mayClose(tab))) return false;
        this.removeTab(tab);
        return true;
    }

    /** Takes a tab away without asking it, as when its instrument is gone. */
    removeTab(tab: ITab): void {
        const index = this.tabs.indexOf(tab);
        if (index <= 0) return;
        runInAction(() => {
            this.tabs.splice(index, 1);
            if (tab === this.activeTab) this.makeActive(this.tabs[Math.min(index, this.tabs.length - 1)]!);
        });
        tab.terminate?.();
    }

    moveTab(from: number, to: number): void {
        if (from <= 0 || from >= this.tabs.length) return;
        runInAction(() => {
            const [tab] = this.tabs.splice(from, 1);
            this.tabs.splice(Math.max(to, 1), 0, tab!);
        });
    }

    showNextTab(): void {
        this.#step(1);
    }

    showPreviousTab(): void {
        this.#step(-1);
    }

    /** Asks every tab in order whether the window may close; the first refusal ends it. */
    async beforeAppClose(): Promise<boolean> {
        for (const tab of [...this.tabs]) {
            const isStillOpen = this.tabs.includes(tab);
            if (isStillOpen && !(await this.mayClose(tab))) return false;
        }
        return true;
    }

    /**
     * Opens what was open when the window closed. One tab that can't be restored keeps back no other, and the one with which the window
     * hung is there, but not shown: answers it. Whoever has begun to work in the active tab stays there.
     */
    restore(key: string, { hungId, isInUse = false }: { hungId?: string; isInUse?: boolean } = {}): ITab | undefined {
        let hung: ITab | undefined;
        for (const entry of readViewState(key, isList, [])) {
            const { id, active, database, recordUuid } = (entry ?? {}) as Partial<KeptTab>;
            if (typeof id !== 'string' || id === '') continue;
            const isElsewhere = typeof database === 'string' && database !== keyOfRecords('');
            try {
                const isHung = id === hungId && active === true && id !== 'home';
                const tab = isElsewhere && !recordUuid ? undefined : this.openTabById(recordUuid ?? id, active === true && !isHung && !isInUse);
                if (isElsewhere && !tab) this.#elsewhere.push({ id, active: false, database, ...(recordUuid && { recordUuid }) });
                if (isHung) hung = tab;
            } catch (error) {
                console.error(`The tab "${id}" can't be restored:`, error);
            }
        }
        return hung;
    }

    /** Keeps the open tabs under a key, from the next change on. */
    follow(key: string): () => void {
        return reaction(
            () => this.saved,
            () => this.keep(key),
            { equals: (a, b) => JSON.stringify(a) === JSON.stringify(b) }
        );
    }

    keep(key: string): void {
        writeViewState(key, this.#kept);
    }

    get #kept(): KeptTab[] {
        const here = this.tabs.map((tab, index) => ({ ...this.saved[index]!, ...(tab.recordUuid && { database: keyOfRecords(''), recordUuid: tab.recordUuid }) }));
        return [...here, ...this.#elsewhere];
    }

    /** Whether what the tab shows may go. Whoever asks again while the tab still asks the user gets the same answer. */
    mayClose(tab: ITab): Promise<boolean> {
        const asked = this.#asked.get(tab) ?? (tab.beforeAppClose?.() ?? Promise.resolve(true)).finally(() => this.#asked.delete(tab));
        this.#asked.set(tab, asked);
        return asked;
    }

    #create(id: string): ITab | undefined {
        const definition = findTabDefinition(id);
        if (definition) return this.findTab(definition.id) ?? this.addTab(definition.create());
        for (const kind of registeredTabKinds()) {
            const tab = kind.create(id);
            if (tab) return this.addTab(tab);
        }
        return;
    }

    #step(direction: number): void {
        const index = this.tabs.indexOf(this.activeTab!);
        if (index >= 0) this.makeActive(this.tabs[(index + direction + this.tabs.length) % this.tabs.length]!);
    }
}
