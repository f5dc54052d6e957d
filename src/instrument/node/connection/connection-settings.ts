import { type ConnectionParameters, DEFAULT_DELAY, DEFAULT_TIMEOUT } from '../../common/connection-parameters.ts';
import { COMMAND_LINE_ENDING, type InstrumentRecord } from '../../common/instrument-record.ts';

/** What a connection needs of its instrument. */
export type ConnectedInstrument = Pick<InstrumentRecord, 'id' | 'commandsProtocol' | 'commandLineEnding' | 'lastConnection'> & { idn?: string | undefined };

/** How an instrument is talked to: as it is stored now, and as it was connected. */
export class ConnectionSettings {
    parameters: ConnectionParameters | undefined;
    #instrument: () => ConnectedInstrument;

    constructor(instrument: () => ConnectedInstrument) {
        this.#instrument = instrument;
    }

    get isScpi(): boolean {
        return this.#instrument().commandsProtocol === 'SCPI';
    }

    get lineEnding(): string {
        return this.isScpi ? '\n' : (COMMAND_LINE_ENDING[this.#instrument().commandLineEnding] ?? '');
    }

    get timeout(): number {
        return this.parameters?.timeout ?? DEFAULT_TIMEOUT;
    }

    get delay(): number {
        return this.parameters?.delay ?? DEFAULT_DELAY;
    }
}
