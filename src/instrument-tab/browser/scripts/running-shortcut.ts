import { makeObservable, observable, runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';

/** A script that was asked to stop has so long to end by itself, in milliseconds. */
const GRACE = 2000;

/** Why a script failed that the user has stopped. */
export const STOPPED = 'Stopped';

/** A shortcut while it runs, for those who show and stop it. */
export class RunningShortcut {
    readonly instrument: InstrumentObject;
    readonly name: string;
    isStopping = false;
    /** Fails when the shortcut goes on though it was stopped: nobody waits for it any more. */
    readonly abandoned: Promise<never>;
    #abandon!: (error: Error) => void;
    #onStop: (() => void) | undefined;

    constructor(instrument: InstrumentObject, { name }: IShortcut) {
        this.instrument = instrument;
        this.name = name;
        this.abandoned = new Promise((_, reject) => (this.#abandon = reject));
        this.abandoned.catch(() => {});
        makeObservable(this, { isStopping: observable });
    }

    /** What makes it end; called once at most. */
    set onStop(onStop: () => void) {
        if (this.isStopping) onStop();
        else this.#onStop = onStop;
    }

    stop(): void {
        if (this.isStopping) return;
        runInAction(() => (this.isStopping = true));
        this.#onStop?.();
        setTimeout(() => this.#abandon(new Error(STOPPED)), GRACE);
    }
}
