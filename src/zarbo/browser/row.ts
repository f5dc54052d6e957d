import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import type { Talker } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

/** A row of the start page. It is made anew whenever what it shows has changed, and is busy by its name. */
export abstract class Row implements Talker {
    readonly zarboInstrument: ZarboInstrument;
    abstract readonly key: string;

    constructor(zarboInstrument: ZarboInstrument) {
        this.zarboInstrument = zarboInstrument;
    }

    get instrument(): InstrumentObject {
        return this.zarboInstrument.instrument;
    }

    get busy(): boolean {
        return this.zarboInstrument.busyRows.has(this.key);
    }

    setBusy(isBusy: boolean): void {
        this.zarboInstrument.setRowBusy(this.key, isBusy);
    }
}
