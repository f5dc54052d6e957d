import { runInAction } from 'mobx';
import { noticesEvent, noticesService } from '../../common/database/stores-service.ts';
import type { StoreWatch } from '../../common/database/store.ts';
import type { EventContract, ServiceClient, ServiceContract } from '../../common/messages/contract.ts';

/** What the database needs of the page's connection to the main process. */
export interface MainProcessConnection {
    client<Contract extends ServiceContract<any>>(contract: Contract): ServiceClient<Contract>;
    on<Data>(contract: EventContract<Data>, listener: (data: Data) => void): () => void;
}

/** The page's watchers of what the main process announces: tables, connections, extensions. */
export class PageNotifications {
    #service: ServiceClient<typeof noticesService>;
    #watchers = new Map<number, (messages: any[]) => void>();
    #lastWatcher = 0;

    constructor(mainProcess: MainProcessConnection) {
        this.#service = mainProcess.client(noticesService);
        mainProcess.on(noticesEvent, notices => this.#receive(notices));
    }

    /**
     * Calls back with the source's messages that fit the filter, in order; what came in one moment comes as one list and
     * in one action of the observable state. `ready` completes after the first messages.
     */
    watch<Message = any>(sourceId: string, filter: unknown, callback: (messages: Message[]) => void): StoreWatch {
        const watcher = ++this.#lastWatcher;
        this.#watchers.set(watcher, callback);
        const unwatch = () => {
            if (this.#watchers.delete(watcher)) this.#service.unwatch(watcher).catch(ignoreLostConnection);
        };
        return { ready: this.#service.watch(watcher, sourceId, filter), unwatch };
    }

    #receive(notices: [watcher: number, message: unknown][]) {
        const messages = new Map<number, unknown[]>();
        for (const [watcher, message] of notices) {
            const list = messages.get(watcher);
            if (list) list.push(message);
            else messages.set(watcher, [message]);
        }
        runInAction(() => messages.forEach((list, watcher) => this.#call(watcher, list)));
    }

    #call(watcher: number, messages: unknown[]) {
        try {
            this.#watchers.get(watcher)?.(messages);
        } catch (error) {
            console.error('A watcher failed:', error);
        }
    }
}

/** With the connection all watchers of this page are gone anyway. */
function ignoreLostConnection() {}
