/** Anything that announces changes under an id: each table under its name, a connection, the extensions. */
export interface NotificationSource<Message = any, Filter = any> {
    readonly id: string;
    /** What of the message reaches a watcher with this filter? Without it, everything does. */
    filterMessage?(message: Message, filter: Filter): Message | undefined;
    /** A watcher is there: send it what it must know first, by `sendMessage` with its id. */
    onNewTarget?(targetId: number, filter: Filter): void;
    /** The message as plain data, for watchers in pages; without it, messages are plain data already. */
    toPlain?(message: Message): unknown;
    /** Whether the message only adds to a stream, which is as good a moment later. */
    canWait?(message: Message): boolean;
}

export interface Target {
    readonly sourceId: string;
    readonly filter: any;
    deliver(message: any, source: NotificationSource): void;
}

/** Carries change messages from their source to whoever watches it, in the main process or in a page. */
export class NotificationHub {
    #sources = new Map<string, NotificationSource>();
    #targets = new Map<number, Target>();
    #targetsOfSource = new Map<string, Set<number>>();
    #lastId = 0;

    registerSource(source: NotificationSource): () => void {
        this.#sources.set(source.id, source);
        return () => this.unregisterSource(source.id);
    }

    unregisterSource(id: string): void {
        this.#sources.delete(id);
    }

    /** Calls back with every message of the source that fits the filter, the first ones before this returns. */
    watch<Message = any>(sourceId: string, filter: unknown, callback: (message: Message) => void): number {
        return this.addTarget({ sourceId, filter, deliver: callback });
    }

    addTarget(target: Target): number {
        const id = ++this.#lastId;
        this.#targets.set(id, target);
        const ofSource = this.#targetsOfSource.get(target.sourceId) ?? new Set();
        this.#targetsOfSource.set(target.sourceId, ofSource.add(id));
        if (!target.filter?.skipInitialQuery) {
            try {
                this.#sources.get(target.sourceId)?.onNewTarget?.(id, target.filter);
            } catch (error) {
                this.unwatch(id);
                throw error;
            }
        }
        return id;
    }

    unwatch(targetId: number): void {
        const target = this.#targets.get(targetId);
        if (!target) return;
        this.#targets.delete(targetId);
        this.#targetsOfSource.get(target.sourceId)!.delete(targetId);
    }

    isWatched(sourceId: string): boolean {
        return !!this.#targetsOfSource.get(sourceId)?.size;
    }

    /** To every watcher of the source, or to the one named. */
    sendMessage<Message>(source: NotificationSource<Message>, message: Message, targetId?: number): void {
        const ids = targetId === undefined ? this.#targetsOfSource.get(source.id) : [targetId];
        for (const id of ids ?? []) {
            const target = this.#targets.get(id);
            if (target?.sourceId !== source.id) continue;
            try {
                const passed = source.filterMessage ? source.filterMessage(message, target.filter) : message;
                if (passed !== undefined) target.deliver(passed, source);
            } catch (error) {
                console.error(`A watcher of "${source.id}" failed:`, error);
            }
        }
    }
}
