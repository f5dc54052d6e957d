import { runInAction } from 'mobx';
import { type PageNotice, noticesEvent, noticesService } from '../../common/database/stores-service.ts';
import type { StoreWatch } from '../../common/database/store.ts';
import type { EventContract, ServiceClient, ServiceContract } from '../../common/messages/contract.ts';

/** What the database needs of the page's connection to the main process. */
export interface MainProcessConnection {
    client<Contract extends ServiceContract<any>>(contract: Contract): ServiceClient<Contract>;
    on<Data>(contract: EventContract<Data>, listener: (data: Data) => void): () => void;
}

interface Watcher {
    callback: (messages: any[]) => void;
    readAnew?: () => void;
}

/** The page's watchers of what the main process announces: tables, connections, extensions. */
export class PageNotifications {
    #service: ServiceClient<typeof noticesService>;
    #watchers = new Map<number, Watcher>();
    #lastWatcher = 0;

    constructor(mainProcess: MainProcessConnection) {
        this.#service = mainProcess.client(noticesService);
        mainProcess.on(noticesEvent, notices => this.#receive(notices));
    }

    /**
     * Calls back with the source's messages that fit the filter, in order; what came in one moment comes as one list and
     * in one action of the observable state. `ready` completes after the first messages.
     *
     * Who follows something that may stream gives `readAnew`: when the page doesn't keep up, messages are left out, and this is
     * called instead of them.
     */
    watch<Message = any>(sourceId: string, filter: unknown, callback: (messages: Message[]) => void, readAnew?: () => void): StoreWatch {
        const watcher = ++this.#lastWatcher;
        this.#watchers.set(watcher, { callback, readAnew });
        const unwatch = () => {
            if (this.#watchers.delete(watcher)) this.#service.unwatch(watcher).catch(ignoreLostConnection);
        };
        return { ready: this.#service.watch(watcher, sourceId, filter, readAnew !== undefined), unwatch };
    }

    #receive(notices: PageNotice[]) {
        const messages = new Map<number, unknown[]>();
        const behind = new Set<number>();
        for (const [watcher, ...message] of notices) {
            const list = messages.get(watcher);
            if (message.length === 0) {
                // What came before it will be read too.
                behind.add(watcher);
                messages.delete(watcher);
            } else if (list) list.push(message[0]);
            else messages.set(watcher, message);
        }
        runInAction(() => {
            for (const watcher of behind) this.#call(watcher, ({ readAnew }) => readAnew?.());
            messages.forEach((list, watcher) => this.#call(watcher, ({ callback }) => callback(list)));
        });
    }

    #call(watcher: number, tell: (watcher: Watcher) => void) {
        const known = this.#watchers.get(watcher);
        try {
            if (known) tell(known);
        } catch (error) {
            console.error('A watcher failed:', error);
        }
    }
}

/** With the connection all watchers of this page are gone anyway. */
function ignoreLostConnection() {}
