import { runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import type { InstrumentSettings } from '../../../project/common/store/project-store.ts';
import { RunningProject } from '../../common/running-project.ts';
import { letRunUnasked, mayRunUnasked } from '../../common/settings/runtime-settings.ts';
import { DashboardInside } from './dashboard-inside.ts';

/** A dashboard that came with the extension of an instrument. It runs while that is connected. */
export class InstrumentDashboard extends DashboardInside {
    /** The loading that counts: one that was given up may still end. */
    private attempt: object | undefined;

    constructor(
        private readonly instrument: InstrumentObject,
        private readonly filePath: string,
        private readonly findSettings: () => Promise<InstrumentSettings | undefined>
    ) {
        super();
    }

    protected agree = letRunUnasked;

    /** Loads and starts it, once, however often it is asked for. */
    load(): void {
        if (this.attempt) return;
        const attempt = (this.attempt = {});
        void this.open(() => this.attempt === attempt);
    }

    override close(): void {
        this.attempt = undefined;
        super.close();
    }

    reload(): void {
        this.close();
        this.load();
    }

    private async open(isWanted: () => boolean): Promise<void> {
        try {
            const settings = await this.findSettings();
            const opened = await RunningProject.load(this.filePath, { type: 'instrument-dashboard', instrument: this.instrument, settings });
            const isKnown = await mayRunUnasked(opened.store);
            if (isWanted()) this.take(opened, isKnown);
            else opened.unmount();
        } catch (error) {
            console.error(error);
            if (isWanted()) runInAction(() => (this.error = 'Failed to load file!'));
        }
    }
}
