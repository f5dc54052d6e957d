import { action, computed, makeObservable, observable, observableRef, reaction } from 'mobx';
import type { Notebook } from '../../common/notebook-stores.ts';
import { notebooks } from '../notebooks.ts';
import { AppStore } from './app-store.ts';

/** Which notebook this window shows. */
class NotebooksHomeSectionStore {
    /** The notebook may be on its way to this window. */
    private selectedId: string | undefined = undefined;
    /** Of the selected notebook. */
    appStore: AppStore | undefined = undefined;

    constructor() {
        makeObservable<this, 'selectedId' | 'follow'>(this, {
            selectedId: observable,
            appStore: observableRef,
            selectedNotebook: computed,
            selectItem: action,
            follow: action
        });
        reaction(
            () => this.selectedNotebook?.id,
            (id, before) => this.follow(id, before)
        );
    }

    get selectedNotebook(): Notebook | undefined {
        return this.selectedId === undefined ? undefined : notebooks.get(this.selectedId);
    }

    selectItem(id: string | undefined): void {
        this.selectedId = id;
    }

    private follow(id: string | undefined, before: string | undefined): void {
        // One that was removed isn't selected when it comes back.
        if (id === undefined && before === this.selectedId) this.selectedId = undefined;
        this.appStore?.onTerminate();
        this.appStore = id === undefined ? undefined : new AppStore(id);
    }
}

export const notebooksHomeSectionStore = new NotebooksHomeSectionStore();
