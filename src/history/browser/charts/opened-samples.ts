import { makeObservable, observableRef, runInAction } from 'mobx';
import { LateAnswers } from '../../../base/common/late-answers.ts';
import { RemoteSamples } from '../../../charts/browser/lines/remote-samples.ts';
import type { WaveformPlace } from '../../../charts/common/samples/samples-service.ts';

type Opened = Awaited<ReturnType<typeof RemoteSamples.open>>;

/**
 * Samples that come when a view first reads them, and come anew when they stand elsewhere, are read in another way, or have
 * become more.
 */
export class OpenedSamples {
    private current: Opened | undefined;
    private asked = '';
    private readonly answers = new LateAnswers();

    constructor(
        private readonly findPlace: () => WaveformPlace | undefined,
        private readonly onOpened: (opened: Opened) => void = () => {}
    ) {
        makeObservable<this, 'current'>(this, { current: observableRef });
    }

    get value(): Opened | undefined {
        const place = this.findPlace();
        const key = JSON.stringify(place) ?? '';
        if (key !== this.asked) {
            this.asked = key;
            if (place) void this.open(place, key);
        }
        return this.current;
    }

    private async open(place: WaveformPlace, key: string): Promise<void> {
        const isNewer = this.answers.ask();
        try {
            const opened = await RemoteSamples.open(place);
            if (!isNewer()) return;
            runInAction(() => (this.current = opened));
            this.onOpened(opened);
        } catch (error) {
            // Whoever reads it next asks again.
            if (key === this.asked) this.asked = '';
            console.error('The samples of a history item could not be read:', error);
        }
    }
}
