import { makeObservable, observableRef, runInAction } from 'mobx';
import { NewestAnswers } from '../../../base/common/newest-answers.ts';
import { RemoteSamples } from '../../../charts/browser/lines/remote-samples.ts';
import type { WaveformPlace } from '../../../charts/common/samples/samples-service.ts';

type Opened = Awaited<ReturnType<typeof RemoteSamples.open>>;

/** While a recording grows faster than it is read, more questions would only make each answer later. */
const MOST_QUESTIONS = 2;

/**
 * Samples that come when a view first reads them, and come anew when they stand elsewhere, are read in another way, or have
 * become more.
 */
export class OpenedSamples {
    private current: Opened | undefined;
    private asked = '';
    private readonly answers = new NewestAnswers();
    private questions = 0;
    /** What a view has read last is still to be asked for. */
    private isBehind = false;

    constructor(
        private readonly findPlace: () => WaveformPlace | undefined,
        private readonly onOpened: (opened: Opened) => void = () => {}
    ) {
        makeObservable<this, 'current'>(this, { current: observableRef });
    }

    get value(): Opened | undefined {
        const place = this.findPlace();
        const key = JSON.stringify(place) ?? '';
        this.isBehind = key !== this.asked && this.questions >= MOST_QUESTIONS;
        if (key !== this.asked && !this.isBehind) {
            this.asked = key;
            if (place) void this.open(place, key);
        }
        return this.current;
    }

    private async open(place: WaveformPlace, key: string): Promise<void> {
        const isNewer = this.answers.ask();
        this.questions++;
        try {
            const opened = await RemoteSamples.open(place);
            if (!isNewer()) return;
            runInAction(() => (this.current = opened));
            this.onOpened(opened);
        } catch (error) {
            // Whoever reads it next asks again.
            if (key === this.asked) this.asked = '';
            console.error('The samples of a history item could not be read:', error);
        } finally {
            this.questions--;
            if (this.isBehind) void this.value;
        }
    }
}
