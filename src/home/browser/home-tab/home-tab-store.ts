import { makeObservable, observableRef, runInAction } from 'mobx';
import { isRecord } from '../../../base/common/is-record.ts';
import { readViewState, writeViewState } from '../../../ui/browser/view-state.ts';
import { type HomePage, homePages } from '../home-pages.ts';

const KEY = 'home-tab-options';
const VERSION = 1;

/** Which page the Home tab shows; it is remembered. */
class HomeTabStore {
    selectedId: string;

    constructor() {
        const saved = readViewState(KEY, isRecord, {});
        this.selectedId = saved['version'] === VERSION ? String(saved['activeTab']) : 'open';
        makeObservable(this, { selectedId: observableRef });
    }

    /** The selected page, or the first one when that page isn't there. */
    get activePage(): HomePage | undefined {
        return homePages.find(page => page.id === this.selectedId) ?? homePages[0];
    }

    /** False when there is no such page. */
    select(id: string): boolean {
        if (!homePages.some(page => page.id === id)) return false;
        runInAction(() => (this.selectedId = id));
        writeViewState(KEY, { version: VERSION, activeTab: id });
        return true;
    }
}

export const homeTabStore = new HomeTabStore();
