import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { isKnownFile, letFileRun } from '../../../project/common/store/known-dashboards.ts';
import { RunningProject } from '../../common/running-project.ts';

/** A dashboard that came with the extension of an instrument. It runs while that is connected. */
export class InstrumentDashboard {
    running: RunningProject | undefined = undefined;
    error: string | undefined = undefined;
    /** It has not run here yet, and waits for the user. */
    isUnknown = false;
    /** The loading that counts: one that was given up may still end. */
    private attempt: object | undefined;

    constructor(
        private readonly instrument: InstrumentObject,
        private readonly filePath: string
    ) {
        makeObservable(this, { running: observableRef, error: observable, isUnknown: observable });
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
        runInAction(() => {
            this.running = this.error = undefined;
            this.isUnknown = false;
        });
    }

    reload(): void {
        this.close();
        this.load();
    }

    /** The user has agreed to what it does. */
    async runUnknown(): Promise<void> {
        await letFileRun(this.filePath);
        this.reload();
    }

    private async open(isWanted: () => boolean): Promise<void> {
        try {
            if (!(await isKnownFile(this.filePath))) {
                if (isWanted()) runInAction(() => (this.isUnknown = true));
                return;
            }
            await initProjectEditor();
            const running = await RunningProject.open(this.filePath, { type: 'instrument-dashboard', instrument: this.instrument });
            if (isWanted()) runInAction(() => (this.running = running));
            else running.unmount();
        } catch (error) {
            console.error(error);
            if (isWanted()) runInAction(() => (this.error = 'Failed to load file!'));
        }
    }
}
