/*
 * Holds the docking layouts of three pages and keeps them in the view state. A descriptor joins
 * each layout's default and version to the field with its current model. The constructor makes the
 * fields observable and then loads what was saved; saveToLocalStorage writes it back under the
 * same key. Users read the fields afresh, as a model can be replaced.
 */
import type { IJsonModel, Model } from 'flexlayout-react';
import { makeObservable, observableRef, runInAction } from 'mobx';
import { isRecord } from '../../../base/common/is-record.ts';
import { AbstractLayoutModels, GLOBAL_OPTIONS, type LayoutModelDescriptor } from '../../../ui/browser/docking/abstract-layout-models.ts';
import { fixedTabSet, tab } from '../../../ui/browser/docking/layout-parts.ts';
import { readViewState, writeViewState } from '../../../ui/browser/view-state.ts';

const KEY = 'homeLayoutModels';

const pane = (weight: number, name: string) => fixedTabSet(weight, tab(name, undefined, name));

/**
 * The weights are relative: 55 and 55 halve the row, 33 and 67 give the left pane a third.
 */
const sideBySide = (left: [number, string], right: [number, string]): IJsonModel => ({
    global: GLOBAL_OPTIONS,
    borders: [],
    layout: { type: 'row', children: [pane(...left), pane(...right)] }
});

/** The docking layouts of the home window's own pages. */
class HomeLayoutModels extends AbstractLayoutModels {
    /**
     * These have no value until a descriptor's set assigns one.
     */
    extensionManager!: Model;
    documentationBrowser!: Model;
    databaseSettings!: Model;

    /**
     * Fields are initialized right after super() returns, so the descriptors are there when the
     * constructor calls load.
     */
    protected readonly models: readonly LayoutModelDescriptor[] = [
        this.#describe('extensionManager', 1, sideBySide([55, 'Master'], [55, 'Details'])),
        this.#describe('documentationBrowser', 3, sideBySide([33, 'TOC'], [67, 'Content'])),
        this.#describe('databaseSettings', 5, sideBySide([33, 'list'], [67, 'details']))
    ];

    constructor() {
        super();
        // Comes before load, so that the models go into fields that are already observed. Only the
        // replacement of a model is noticed, not a change within it.
        makeObservable(this, { extensionManager: observableRef, documentationBrowser: observableRef, databaseSettings: observableRef });
        this.load(readViewState(KEY, isRecord, {}));
    }

    /** Called when the window closes, so that the user finds the panes as they were. */
    saveToLocalStorage(): void {
        writeViewState(KEY, this.save());
    }

    #describe(name: 'extensionManager' | 'documentationBrowser' | 'databaseSettings', version: number, json: IJsonModel): LayoutModelDescriptor {
        // Both functions go to the field by its name at the time of the call, so get returns the
        // model that was set last.
        return { name, version, json, get: () => this[name], set: model => runInAction(() => (this[name] = model)) };
    }
}

export const homeLayoutModels = new HomeLayoutModels();
