import { noticesEvent, noticesService } from '../../common/database/stores-service.ts';
import type { EventContract } from '../../common/messages/contract.ts';
import type { PageConnection, Pages } from '../messages/pages.ts';
import type { NotificationHub } from './notification-hub.ts';

/** A page gets its messages at once when it has been quiet, and about once per frame when many come. */
const GATHERING_TIME = 16;

/** Messages on their way to one page. They leave in a later turn of the loop, so answers to calls come before them. */
class Outbox {
    #page: { emit<Data>(contract: EventContract<Data>, data: Data): void };
    #notices: [watcher: number, message: unknown][] = [];
    #lastSent = 0;
    #isScheduled = false;

    constructor(page: PageConnection) {
        this.#page = page;
    }

    add(watcher: number, message: unknown): void {
        this.#notices.push([watcher, message]);
        if (this.#isScheduled) return;
        this.#isScheduled = true;
        const wait = this.#lastSent + GATHERING_TIME - performance.now();
        if (wait > 0) setTimeout(() => this.#sendScheduled(), wait);
        else setImmediate(() => this.#sendScheduled());
    }

    send(): void {
        if (this.#notices.length === 0) return;
        const notices = this.#notices;
        this.#notices = [];
        this.#lastSent = performance.now();
        this.#page.emit(noticesEvent, notices);
    }

    #sendScheduled() {
        this.#isScheduled = false;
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
        watch: (page, watcher, sourceId, filter) => {
            unwatch(page, watcher);
            const { outbox, targets } = watchersOf(page);
            const target = hub.addTarget({
                sourceId,
                filter,
                deliver: (message, source) => outbox.add(watcher, source.toPlain ? source.toPlain(message) : message)
            });
            targets.set(watcher, target);
            // The first rows reach the page before the answer does.
            outbox.send();
        },
        unwatch
    });
}
