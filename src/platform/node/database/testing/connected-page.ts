/*
 * Joins a `Peer` to `pages` inside one process. `connect` gets an object of callbacks through
 * which `pages` sends frames, asks how much is unread and registers its own listeners, while
 * frames from the page go to the listener that `onFrame` has handed over. Both directions pass
 * through `setImmediate`, except that frames to a page standing still are put in `unread` and
 * handed on when it reads again.
 */
import { PageDatabase } from '../../../browser/database/page-database.ts';
import { PageNotifications } from '../../../browser/database/page-notifications.ts';
import type { EventContract } from '../../../common/messages/contract.ts';
import { Endpoint } from '../../../common/messages/endpoint.ts';
import type { Frame } from '../../../common/messages/frames.ts';
import { Peer } from '../../../common/messages/peer.ts';
import type { ByteStream } from '../../../common/messages/stream.ts';
import type { Pages } from '../../messages/pages.ts';

/** A page without a browser: it speaks to `pages` in frames that arrive later, as over a socket. */
export class ConnectedPage extends Peer<ConnectedPage> {
    readonly notifications: PageNotifications;
    readonly database: PageDatabase;
    /** How many frames the main process has sent. */
    received = 0;
    readonly mirrors: Record<string, object> = {};
    /** What was sent to it while it stands still. */
    unread: Frame[] | undefined;
    #hasRead = () => {};
    #endpoint: Endpoint<ConnectedPage>;
    #lastStream = 0;
    #closeListeners: (() => void)[] = [];

    constructor(pages: Pages) {
        const endpoint = new Endpoint<ConnectedPage>();
        // Looked up when the immediate runs, so a frame goes to whichever listener `onFrame` has
        // set by then.
        let toMain: (frame: Frame) => void = () => {};
        super(endpoint, frame => setImmediate(() => toMain(frame)));
        this.#endpoint = endpoint;
        pages.connect('test', 0, {
            send: frame => void (this.unread ? this.unread.push(frame) : setImmediate(() => this.#receive(frame))),
            waiting: () => this.waiting,
            onEmpty: listener => (this.#hasRead = listener),
            close: () => this.close(),
            onFrame: listener => (toMain = listener),
            onClose: listener => this.#closeListeners.push(listener)
        });
        this.notifications = new PageNotifications(this);
        this.database = new PageDatabase(this, this.notifications);
    }

    openStream(): ByteStream {
        // The first stream gets number 1, the next one 2.
        return this.stream(++this.#lastStream);
    }

    on<Data>(contract: EventContract<Data>, listener: (data: Data) => void): () => void {
        return this.#endpoint.on<Data>(contract, (_, data) => listener(data));
    }

    get waiting(): number {
        // Adds up lengths, not frames: unread frames of lengths 3 and 5 give 8, and a page that
        // reads gives 0.
        return (this.unread ?? []).reduce((sum, { length }) => sum + length, 0);
    }

    /** Reads nothing until the returned function is called. */
    standStill(): () => void {
        const unread: Frame[] = (this.unread = []);
        return () => {
            // Cleared before the old frames are handed on, so that frames sent meanwhile take the
            // way of `setImmediate` and come after them.
            this.unread = undefined;
            for (const frame of unread) this.#receive(frame);
            this.#hasRead();
        };
    }

    close(): void {
        this.closed();
        for (const listener of this.#closeListeners) listener();
    }

    protected override changeMirror(name: string, patch: object): void {
        // Each patch makes a new object: {a: 1} and then {b: 2} give {a: 1, b: 2}, and an object
        // taken earlier keeps its content.
        this.mirrors[name] = { ...this.mirrors[name], ...patch };
    }

    #receive(frame: Frame) {
        this.received++;
        this.receive(frame);
    }
}
