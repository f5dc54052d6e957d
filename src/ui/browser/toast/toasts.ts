import { action, makeObservable, observableShallow } from 'mobx';
import type { CSSProperties, ReactNode } from 'react';

export const INFO = 'info';
export const SUCCESS = 'success';
export const WARNING = 'warning';
export const ERROR = 'error';

export type ToastType = typeof INFO | typeof SUCCESS | typeof WARNING | typeof ERROR;

/** Opaque to callers. */
export type ToastId = number & { readonly toast: unique symbol };

export interface ToastOptions {
    /** Milliseconds; false: stays until it is closed. */
    autoClose?: number | false | undefined;
    /** False shows the bar: the remaining time, or `progress`. */
    hideProgressBar?: boolean | undefined;
    /** 0 to 1. */
    progress?: number | undefined;
    progressStyle?: CSSProperties | undefined;
    closeButton?: boolean | undefined;
    closeOnClick?: boolean | undefined;
    isLoading?: boolean | undefined;
    /**
     * What the toast is about, such as the path of a file: it goes when that is settled, or told anew. Of "file-part" nothing is
     * told beside "file".
     */
    matter?: string | undefined;
}

export interface ToastUpdate extends ToastOptions {
    render?: ReactNode;
    type?: ToastType | undefined;
}

export interface Toast extends ToastOptions {
    readonly id: ToastId;
    readonly type: ToastType;
    readonly render: ReactNode;
    /** The time until closing starts anew whenever this changes. */
    readonly clock: number;
}

const DEFAULTS: ToastOptions = { autoClose: 3000, hideProgressBar: true, closeButton: true, closeOnClick: true };
/** Errors have to be read. */
export const ERROR_TIME = 10_000;
/** So many are kept at once. */
const MOST = 300;
/** Callers close a toast with this time, whether the pointer is over it or not. */
const AT_ONCE = 1;

const isPart = (part: string, whole: string): boolean => part.startsWith(`${whole}-`);

/** What callers leave open counts as not given. */
const given = <Options extends object>(options: Options): Options =>
    Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined)) as Options;

/** The toasts of one window and their closing times; the pointer over a toast stops its clock. */
export class Toasts {
    /** Oldest first. */
    readonly list: Toast[] = [];
    private readonly clocks = new Map<ToastId, { left: number; since: number; timer?: ReturnType<typeof setTimeout> | undefined }>();
    private created = 0;
    /** Those under the pointer. */
    private readonly held = new Set<ToastId>();

    constructor() {
        makeObservable(this, { list: observableShallow, add: action, update: action, dismiss: action, settle: action });
    }

    add(type: ToastType, render: ReactNode, options: ToastOptions = {}): ToastId {
        const id = ++this.created as ToastId;
        const { matter } = options;
        if (matter !== undefined) {
            if (this.list.some(other => other.matter !== undefined && isPart(matter, other.matter))) return id;
            this.settle(matter);
        }
        const toast = { ...DEFAULTS, ...(type === ERROR && { autoClose: ERROR_TIME }), ...given(options), id, type, render, clock: 0 };
        this.list.push(toast);
        this.start(id, toast.autoClose);
        // A loop that fails would fill the memory with messages.
        const oldest = this.list.length > MOST && this.list.find(toast => !toast.isLoading);
        if (oldest) this.dismiss(oldest.id);
        return id;
    }

    /** Changes an open toast; a closed one is left alone. A new `autoClose` counts from now. */
    update(id: ToastId, changes: ToastUpdate): void {
        const at = this.list.findIndex(toast => toast.id === id);
        if (at < 0) return;
        if (changes.autoClose === AT_ONCE) return this.dismiss(id);
        const toast = this.list[at]!;
        const restarts = changes.autoClose !== undefined;
        this.list[at] = { ...toast, ...given(changes), clock: toast.clock + (restarts ? 1 : 0) };
        if (restarts) this.start(id, changes.autoClose);
    }

    dismiss(id: ToastId): void {
        this.stop(id);
        this.clocks.delete(id);
        this.held.delete(id);
        const at = this.list.findIndex(toast => toast.id === id);
        if (at >= 0) this.list.splice(at, 1);
    }

    /** What was told of the matter, and of its parts, isn't true any more. */
    settle(matter: string): void {
        for (const toast of [...this.list]) if (toast.matter === matter || (toast.matter !== undefined && isPart(toast.matter, matter))) this.dismiss(toast.id);
    }

    /** The pointer came over these. */
    hold(...ids: ToastId[]): void {
        for (const id of ids) {
            this.held.add(id);
            this.stop(id);
        }
    }

    /** The pointer left: the rest of the time runs on. */
    resume(...ids: ToastId[]): void {
        for (const id of ids) {
            this.held.delete(id);
            this.run(id);
        }
    }

    private start(id: ToastId, time: number | false | undefined): void {
        this.stop(id);
        this.clocks.delete(id);
        if (time === false || time === undefined) return;
        this.clocks.set(id, { left: time, since: 0 });
        if (!this.held.has(id)) this.run(id);
    }

    private stop(id: ToastId): void {
        const clock = this.clocks.get(id);
        if (!clock?.timer) return;
        clearTimeout(clock.timer);
        clock.timer = undefined;
        clock.left -= performance.now() - clock.since;
    }

    private run(id: ToastId): void {
        const clock = this.clocks.get(id);
        if (!clock || clock.timer) return;
        clock.since = performance.now();
        clock.timer = setTimeout(() => this.dismiss(id), clock.left);
    }
}

/** Toasts that say the same, shown as one. Each still belongs to its caller, who may change or close it. */
export interface ToastGroup {
    /** The latest of them. */
    toast: Toast;
    ids: ToastId[];
}

export function groupToasts(list: readonly Toast[]): ToastGroup[] {
    const groups: ToastGroup[] = [];
    const byText = new Map<string, ToastGroup>();
    for (const toast of list) {
        const isNote = typeof toast.render === 'string' && !toast.isLoading && toast.progress === undefined;
        const text = `${toast.type} ${String(toast.render)}`;
        const group = isNote ? byText.get(text) : undefined;
        if (group) {
            group.toast = toast;
            group.ids.push(toast.id);
            continue;
        }
        const added = { toast, ids: [toast.id] };
        groups.push(added);
        if (isNote) byText.set(text, added);
    }
    return groups;
}

/** The groups with the latest toasts, in the order in which they stand. */
export function latestGroups(groups: readonly ToastGroup[], count: number): ToastGroup[] {
    const latest = new Set(groups.toSorted((a, b) => b.toast.id - a.toast.id).slice(0, count));
    return groups.filter(group => latest.has(group));
}
