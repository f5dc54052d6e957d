import { makeObservable, observableRef, runInAction } from 'mobx';
import { createContext } from 'react';

/** In milliseconds. Nobody has to be told of what is done sooner. */
const PATIENCE = 500;

interface ListProgress {
    /** How many were there when more began to come. */
    before: number;
    shown: number;
    all: number;
    areLines: boolean;
}

/** Those that aren't done yet. */
const underWay = new Set<Drawing>();

/** Whether a canvas of the window is drawing in pieces. */
export const isDrawingUnderWay = () => underWay.size > 0;

/** How far a canvas is with all that it draws in pieces. */
export class Drawing {
    /** How much of what came is there, from 0 to 1; nothing where it takes a moment only. */
    share: number | undefined = undefined;
    readonly #lists = new Map<object, ListProgress>();
    #start = 0;

    constructor() {
        makeObservable(this, { share: observableRef });
    }

    /** Lines wait for the components at their ends. */
    get lacksComponents(): boolean {
        return [...this.#lists.values()].some(({ shown, all, areLines }) => !areLines && shown < all);
    }

    note(list: object, now: Omit<ListProgress, 'before'>): void {
        const known = this.#lists.get(list);
        if (!known && now.shown === now.all) return;
        if (this.#lists.size === 0) this.#start = performance.now();
        this.#lists.set(list, { ...now, before: known?.before ?? now.shown });
        this.#update();
    }

    forget(list: object): void {
        if (this.#lists.delete(list)) this.#update();
    }

    #update(): void {
        let [drawn, missing] = [0, 0];
        for (const { before, shown, all } of this.#lists.values()) {
            drawn += Math.max(shown - before, 0);
            missing += all - shown;
        }
        if (missing === 0) {
            this.#lists.clear();
            underWay.delete(this);
        } else underWay.add(this);
        const share = missing > 0 ? drawn / (drawn + missing) : undefined;
        // When as much is still to come as there was before: else it would flicker.
        const isLong = this.share !== undefined || (share !== undefined && share < 0.5 && performance.now() - this.#start > PATIENCE);
        if (isLong) runInAction(() => (this.share = share));
    }
}

/** That of the canvas around a view. */
export const DrawingContext = createContext(new Drawing());
