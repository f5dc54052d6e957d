import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { RunningProject } from '../../common/running-project.ts';
import { letRunUnasked, mayRunUnasked } from '../../common/runtime-settings.ts';

/** A dashboard that came with the extension of an instrument. It runs while that is connected. */
export class InstrumentDashboard {
    running: RunningProject | undefined = undefined;
    error: string | undefined = undefined;
    /** It has not run here yet, and waits for the user. */
    private waiting: RunningProject | undefined = undefined;
    /** The loading that counts: one that was given up may still end. */
    private attempt: object | undefined;

    constructor(
        private readonly instrument: InstrumentObject,
        private readonly filePath: string
    ) {
        makeObservable<this, 'waiting'>(this, { running: observableRef, error: observable, waiting: observableRef, isUnknown: computed });
    }

    get isUnknown(): boolean {
        return this.waiting !== undefined;
    }

    /** Loads and starts it, once, however often it is asked for. */
    load(): void {
        if (this.attempt) return;
        const attempt = (this.attempt = {});
        void this.open(() => this.attempt === attempt);
    }

    close(): void {
        this.attempt = undefined;
        this.running?.unmount();
        this.waiting?.unmount();
        runInAction(() => (this.running = this.waiting = this.error = undefined));
    }

    reload(): void {
        this.close();
        this.load();
    }

    /** The user has agreed to what it does. */
    async runUnknown(): Promise<void> {
        const { waiting } = this;
        if (!waiting) return;
        await letRunUnasked(waiting.store);
        if (this.waiting === waiting) this.start(waiting);
    }

    private async open(isWanted: () => boolean): Promise<void> {
        try {
            await initProjectEditor();
            const opened = await RunningProject.load(this.filePath, { type: 'instrument-dashboard', instrument: this.instrument });
            const isKnown = await mayRunUnasked(opened.store);
            if (!isWanted()) opened.unmount();
            else if (isKnown) this.start(opened);
            else runInAction(() => (this.waiting = opened));
        } catch (error) {
            console.error(error);
            if (isWanted()) runInAction(() => (this.error = 'Failed to load file!'));
        }
    }

    private start(opened: RunningProject): void {
        opened.start();
        runInAction(() => {
            this.waiting = undefined;
            this.running = opened;
        });
    }
}
