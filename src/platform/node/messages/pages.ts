import type { EventContract, MirrorContract } from '../../common/messages/contract.ts';
import { Endpoint } from '../../common/messages/endpoint.ts';
import type { Frame } from '../../common/messages/frames.ts';
import { Peer } from '../../common/messages/peer.ts';
import { Mirrors, type MirrorSource } from './mirrors.ts';

/** In bytes. Above this a page counts as one that doesn't read: it stands still, or what it is told comes faster than it can take it. */
const MOST_WAITING = 8 << 20;

/** The part of a WebSocket that a connection needs. */
export interface PageSocket {
    send(frame: Frame): void;
    /** So many bytes were sent and are still here. */
    waiting(): number;
    /** Calls back each time when nothing waits any more. */
    onEmpty(listener: () => void): void;
    close(code: number, reason: string): void;
    onFrame(listener: (frame: Frame) => void): void;
    onClose(listener: () => void): void;
}

/** One open page. What it has opened or locked in the main process is released when its socket goes. */
export class PageConnection extends Peer<PageConnection> {
    readonly id: number;
    /** The window that shows the page; it stays when the page is loaded again. */
    readonly windowId: string;
    #socket: PageSocket;
    #releases = new Set<() => void>();
    #whenRead = new Map<unknown, () => void>();
    #gone = false;

    constructor(id: number, windowId: string, socket: PageSocket, endpoint: Endpoint<PageConnection>) {
        super(endpoint, frame => socket.send(frame));
        this.id = id;
        this.windowId = windowId;
        this.#socket = socket;
        socket.onEmpty(() => this.#tellLeftOut());
        socket.onFrame(frame => {
            try {
                this.receive(frame);
            } catch (error) {
                console.error(`A message of page ${id} was refused:`, error);
                socket.close(1008, 'Malformed message');
            }
        });
        socket.onClose(() => this.#release());
    }

    /** Runs `release` when this page's socket goes, the last owned first. The returned function takes it back. */
    own(release: () => void): () => void {
        if (this.#gone) release();
        else this.#releases.add(release);
        return () => this.#releases.delete(release);
    }

    /**
     * The page doesn't read. Whatever could go on without an end is left out then, and told as it stands by `whenRead`:
     * what waits here costs the main process memory.
     */
    get isBehind(): boolean {
        return this.#socket.waiting() > MOST_WAITING;
    }

    /** Runs `tell` when the page has taken all that waits; of those with one key, only the last. */
    whenRead(key: unknown, tell: () => void): void {
        this.#whenRead.set(key, tell);
    }

    changed(mirror: string, patch: object, state: object): void {
        if (this.isBehind) this.whenRead(mirror, () => this.sendMirror(mirror, state));
        else this.sendMirror(mirror, patch);
    }

    #tellLeftOut() {
        const left = [...this.#whenRead.values()];
        this.#whenRead.clear();
        for (const tell of left) tell();
    }

    #release() {
        this.#gone = true;
        this.closed();
        for (const release of [...this.#releases].reverse()) {
            try {
                release();
            } catch (error) {
                console.error('Releasing what a page had opened failed:', error);
            }
        }
        this.#releases.clear();
        this.#whenRead.clear();
    }
}

/** The main process's side of all pages: it answers their calls, hears their events and keeps their mirrors current. */
export class Pages extends Endpoint<PageConnection> {
    #all = new Set<PageConnection>();
    #connectListeners = new Set<(page: PageConnection) => void>();
    #lastId = 0;
    readonly mirrors = new Mirrors((name, patch, state) => {
        for (const page of this.#all) page.changed(name, patch, state);
    });

    get all(): ReadonlySet<PageConnection> {
        return this.#all;
    }

    emit<Data>(contract: EventContract<Data>, data: Data): void {
        for (const page of this.#all) page.emit(contract, data);
    }

    mirror<State extends object>(contract: MirrorContract<State>): MirrorSource<State> {
        return this.mirrors.create(contract);
    }

    onConnect(listener: (page: PageConnection) => void): () => void {
        this.#connectListeners.add(listener);
        return () => this.#connectListeners.delete(listener);
    }

    /** For the server: a page has connected; `revision` tells how current its start record was. */
    connect(windowId: string, revision: number, socket: PageSocket): PageConnection {
        const page = new PageConnection(++this.#lastId, windowId, socket, this);
        this.#all.add(page);
        page.own(() => this.#all.delete(page));
        for (const [name, state] of this.mirrors.changedSince(revision)) page.changed(name, state, state);
        for (const listener of this.#connectListeners) listener(page);
        return page;
    }
}
