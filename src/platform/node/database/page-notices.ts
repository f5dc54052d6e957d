import { type PageNotice, noticesEvent, noticesService } from '../../common/database/stores-service.ts';
import type { PageConnection, Pages } from '../messages/pages.ts';
import type { NotificationHub } from './notification-hub.ts';

/** A page gets its messages at once when it has been quiet, and about once per frame when many come. */
const GATHERING_TIME = 16;
/** After so many in quick succession something streams. Drawing each step would leave the page no time for anything else. */
const STREAMING = 10;
const STREAMING_TIME = 100;

/** Messages on their way to one page. They leave in a later turn of the loop, so answers to calls come before them. */
class Outbox {
    #page: PageConnection;
    #notices: PageNotice[] = [];
    /** They will read anew. */
    #left = new Set<number>();
    #lastSent = 0;
    #dueAt = Infinity;
    #timer: NodeJS.Timeout | undefined;
    /** How often in a row it has sent something soon after the time before. */
    #streak = 0;

    constructor(page: PageConnection) {
        this.#page = page;
    }

    /** The page doesn't read, so this watcher is told nothing until it does. */
    leavesOut(watcher: number): boolean {
        if (!this.#left.has(watcher)) {
            if (!this.#page.isBehind) return false;
            this.#left.add(watcher);
            this.#page.whenRead(this, () => this.#tellLeft());
        }
        return true;
    }

    add(watcher: number, message: unknown, canWait = false): void {
        this.#notices.push([watcher, message]);
        const dueAt = this.#lastSent + (canWait && this.#streak >= STREAMING ? STREAMING_TIME : GATHERING_TIME);
        if (dueAt >= this.#dueAt) return;
        this.#dueAt = dueAt;
        clearTimeout(this.#timer);
        const wait = dueAt - performance.now();
        if (wait > 0) this.#timer = setTimeout(() => this.send(), wait);
        else setImmediate(() => this.send());
    }

    send(): void {
        clearTimeout(this.#timer);
        this.#dueAt = Infinity;
        if (this.#notices.length === 0) return;
        const notices = this.#notices;
        this.#notices = [];
        const now = performance.now();
        this.#streak = now - this.#lastSent < 2 * STREAMING_TIME ? this.#streak + 1 : 0;
        this.#lastSent = now;
        this.#page.emit(noticesEvent, notices);
    }

    #tellLeft(): void {
        for (const watcher of this.#left) this.#notices.push([watcher]);
        this.#left.clear();
        this.send();
    }
}

/** Lets pages watch the sources of the hub. A page's watchers fall with its socket. */
export function serveNotices(pages: Pages, hub: NotificationHub): void {
    const pageWatchers = new Map<PageConnection, { outbox: Outbox; targets: Map<number, number> }>();

    const watchersOf = (page: PageConnection) => {
        let watchers = pageWatchers.get(page);
        if (!watchers) {
            const targets = new Map<number, number>();
            watchers = { outbox: new Outbox(page), targets };
            pageWatchers.set(page, watchers);
            page.own(() => {
                pageWatchers.delete(page);
                for (const target of targets.values()) hub.unwatch(target);
            });
        }
        return watchers;
    };
    const unwatch = (page: PageConnection, watcher: number) => {
        const { targets } = watchersOf(page);
        hub.unwatch(targets.get(watcher) ?? 0);
        targets.delete(watcher);
    };

    pages.serve(noticesService, {
        watch: (page, watcher, sourceId, filter, canReadAnew) => {
            unwatch(page, watcher);
            const { outbox, targets } = watchersOf(page);
            const target = hub.addTarget({
                sourceId,
                filter,
                deliver: (message, source) => {
                    if (canReadAnew && outbox.leavesOut(watcher)) return;
                    outbox.add(watcher, source.toPlain ? source.toPlain(message) : message, source.canWait?.(message));
                }
            });
            targets.set(watcher, target);
            // The first rows reach the page before the answer does.
            outbox.send();
        },
        unwatch
    });
}
