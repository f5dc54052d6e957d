import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { RunningProject } from '../../common/running-project.ts';
import type { RuntimeBase } from '../../common/runtime-base.ts';

/** A dashboard that runs inside something else: at once if the user has agreed to what it does, otherwise when he does. */
export abstract class DashboardInside {
    running: RunningProject | undefined = undefined;
    error: string | undefined = undefined;
    /** The run that began with it. One that could not begin tells why, though it has gone. */
    firstRun: RuntimeBase | undefined = undefined;
    /** It has not run here as it is now, and waits for the user. */
    private waiting: RunningProject | undefined = undefined;

    constructor() {
        makeObservable<this, 'waiting'>(this, { running: observableRef, error: observable, firstRun: observableRef, waiting: observableRef, isUnknown: computed });
    }

    get isUnknown(): boolean {
        return this.waiting !== undefined;
    }

    /** Keeps that the user has agreed. */
    protected abstract agree(store: ProjectStore): Promise<void>;

    async runUnknown(): Promise<void> {
        const { waiting } = this;
        if (!waiting) return;
        await this.agree(waiting.store);
        if (this.waiting === waiting) this.start(waiting);
    }

    protected take(opened: RunningProject, mayRun: boolean): void {
        if (mayRun) this.start(opened);
        else runInAction(() => (this.waiting = opened));
    }

    protected start(opened: RunningProject): void {
        opened.start();
        runInAction(() => {
            this.waiting = undefined;
            this.running = opened;
            this.firstRun = opened.runModes.runtime;
        });
    }

    close(): void {
        this.running?.unmount();
        this.waiting?.unmount();
        runInAction(() => (this.running = this.firstRun = this.waiting = this.error = undefined));
    }
}
