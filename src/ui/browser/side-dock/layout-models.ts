/*
 * Holds the docking layouts of the side docks in observable fields and picks the one that fits the
 * state of a view. The constructor makes a descriptor for each default layout, through which the
 * base class reads and replaces the field of the same name. Layouts are loaded once, on
 * construction, and reach storage only through saveToLocalStorage.
 */
import type { Model } from 'flexlayout-react';
import { makeObservable, observableRef, runInAction } from 'mobx';
import { isRecord } from '../../../base/common/is-record.ts';
import { AbstractLayoutModels, type LayoutModelDescriptor } from '../docking/abstract-layout-models.ts';
import { readViewState, writeViewState } from '../view-state.ts';
import { SIDE_DOCK_LAYOUTS } from './side-dock-layouts.ts';

type LayoutName = keyof typeof SIDE_DOCK_LAYOUTS;

const STORAGE_KEY = 'SideDockLayoutModels';

/** The layouts of the side docks of a window. */
export class LayoutModels extends AbstractLayoutModels {
    /**
     * These names must match the keys of SIDE_DOCK_LAYOUTS. The constructor fills the fields by
     * name, which TypeScript can't follow, hence the exclamation marks.
     */
    historyViewModel1!: Model;
    historyViewModel2!: Model;
    historyViewModel3!: Model;
    historyViewModel4!: Model;
    deletedHistoryViewModel1!: Model;
    deletedHistoryViewModel2!: Model;
    chartsViewModel1!: Model;
    chartsViewModel2!: Model;
    chartsViewModel3!: Model;
    chartsViewModel4!: Model;
    scrapbook!: Model;

    protected readonly models: readonly LayoutModelDescriptor[];

    constructor() {
        super();
        const names = Object.keys(SIDE_DOCK_LAYOUTS) as LayoutName[];
        // By reference: views notice when a model is replaced, while MobX leaves the inside of the
        // model alone.
        makeObservable(this, Object.fromEntries(names.map(name => [name, observableRef])) as Record<LayoutName, typeof observableRef>);
        this.models = names.map(name => ({
            name,
            ...SIDE_DOCK_LAYOUTS[name],
            get: () => this[name],
            set: model => runInAction(() => (this[name] = model))
        }));
        // Has to come last, since loading needs the descriptors and the observable fields.
        // Anything stored that is not a record counts as {}.
        this.load(readViewState(STORAGE_KEY, isRecord, {}));
    }

    /** Called when the window closes or reloads, so that the user finds every dock as it was. */
    saveToLocalStorage(): void {
        writeViewState(STORAGE_KEY, this.save());
    }

    /**
     * For example, no search but sessions gives historyViewModel3, which starts with the calendar
     * and has no search results.
     */
    getHistoryViewModel(searchActive: boolean, sessionsSupported: boolean): Model {
        if (searchActive) return sessionsSupported ? this.historyViewModel1 : this.historyViewModel2;
        return sessionsSupported ? this.historyViewModel3 : this.historyViewModel4;
    }

    getDeletedHistoryViewModel(searchActive: boolean): Model {
        return searchActive ? this.deletedHistoryViewModel1 : this.deletedHistoryViewModel2;
    }

    /**
     * Rulers without bookmarks give chartsViewModel2.
     */
    getChartsViewModel(supportsRulers: boolean, hasBookmarks: boolean): Model {
        if (supportsRulers) return hasBookmarks ? this.chartsViewModel1 : this.chartsViewModel2;
        return hasBookmarks ? this.chartsViewModel3 : this.chartsViewModel4;
    }
}

/** The one of this window. */
export const layoutModels = new LayoutModels();
