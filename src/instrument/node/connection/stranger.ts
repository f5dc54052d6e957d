import type { ConnectionParameters } from '../../common/connection-parameters.ts';

/** Flows try to connect each second. Another instrument isn't asked that often who it is, in milliseconds. */
const RESPITE = 10_000;
/** Who comes after such a pause doesn't go on trying: the user may have changed something and begun again. In milliseconds. */
const PAUSE_OF_NEW_START = 2000;

/** Another instrument that has answered in place of the known one, by these parameters. It belongs to somebody else. */
export class Stranger {
    readonly #parameters: ConnectionParameters | undefined;
    readonly #answeredAt = performance.now();
    /** When somebody has last wanted to connect. */
    #wantedAt = this.#answeredAt;

    constructor(parameters: ConnectionParameters | undefined) {
        this.#parameters = parameters;
    }

    /** To be asked each time that somebody wants to connect. */
    isLeftAlone(parameters: ConnectionParameters | undefined): boolean {
        if (parameters !== this.#parameters) return false;
        const now = performance.now();
        const goesOnTrying = now < this.#wantedAt + PAUSE_OF_NEW_START;
        this.#wantedAt = now;
        return goesOnTrying && now < this.#answeredAt + RESPITE;
    }
}
