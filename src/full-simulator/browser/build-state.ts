import { action, makeObservable, observable, observableRef, observableShallow, runInAction } from 'mobx';
import { type LogType, MAX_BUILD_LOG_ENTRIES } from '../../build/common/full-simulator/full-simulator-service.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';

export const MAX_PREVIEW_LOG_ENTRIES = 1000;

export interface LogEntry<Type extends string = string> {
    id: number;
    message: string;
    type: Type;
    timestamp: Date;
}

/** In milliseconds. What comes in a flood is pushed out again at once: nobody could read it. */
const [TIME_BETWEEN_CHANGES, TIME_IN_FLOOD] = [40, 500];
const FLOOD = 100;
/** Drawing more lines would hold the window. */
const MOST_AT_ONCE = 500;

/** The latest lines of a log, each with a number of its own. Views see those that come quickly together: a page can write thousands at once. */
export class LogEntries<Type extends string> {
    readonly entries: LogEntry<Type>[] = [];
    private arriving: LogEntry<Type>[] = [];
    private nextId = 1;
    private pause = TIME_BETWEEN_CHANGES;

    constructor(private readonly max: number) {
        makeObservable(this, { entries: observableShallow, clear: action });
    }

    add(message: string, type: Type): void {
        if (this.arriving.length === 0) setTimeout(() => this.show(), this.pause);
        this.arriving.push({ id: this.nextId++, message, type, timestamp: new Date() });
    }

    clear(): void {
        this.entries.splice(0);
        this.arriving = [];
        this.nextId = 1;
    }

    private show(): void {
        this.arriving.splice(0, this.arriving.length - this.max);
        const arrived = this.arriving.splice(0, MOST_AT_ONCE);
        this.pause = arrived.length > FLOOD ? TIME_IN_FLOOD : TIME_BETWEEN_CHANGES;
        if (this.arriving.length > 0) setTimeout(() => this.show(), this.pause);
        runInAction(() => {
            this.entries.push(...arrived);
            this.entries.splice(0, this.entries.length - this.max);
        });
    }
}

/** How the full simulator of one project stands. */
export class DockerBuildProjectState {
    state: 'idle' | 'building' | 'running' | 'error' = 'idle';
    /** The address of the page, while it is shown. */
    previewUrl: string | undefined = undefined;
    errorMessage: string | undefined = undefined;
    buildPhase = '';
    /** What the volume holds is being removed. */
    isCleaning = false;
    /** The project as it was built last. */
    lastBuildRevision: object | undefined = undefined;
    readonly logs = new LogEntries<LogType>(MAX_BUILD_LOG_ENTRIES);
    /** What the page writes to its console. */
    readonly previewLogs = new LogEntries<string>(MAX_PREVIEW_LOG_ENTRIES);

    constructor() {
        makeObservable<this, 'set'>(this, {
            state: observable,
            previewUrl: observable,
            errorMessage: observable,
            buildPhase: observable,
            isCleaning: observable,
            lastBuildRevision: observableRef,
            set: action
        });
    }

    readonly addLog = (message: string, type: LogType = 'info'): void => this.logs.add(message, type);

    setBuilding = (phase: string): void => this.set('building', { buildPhase: phase });
    setRunning = (address: string): void => this.set('running', { previewUrl: address });
    setError = (message: string): void => this.set('error', { errorMessage: message });
    setIdle = (): void => this.set('idle');

    get isLoading(): boolean {
        return this.state === 'building';
    }

    hasProjectChangedSinceBuild(revision: object | undefined): boolean {
        return revision === undefined || revision !== this.lastBuildRevision;
    }

    private set(state: this['state'], { previewUrl, errorMessage, buildPhase = '' }: Partial<Pick<this, 'previewUrl' | 'errorMessage' | 'buildPhase'>> = {}): void {
        Object.assign(this, { state, previewUrl, errorMessage, buildPhase });
    }
}

const states = new WeakMap<ProjectStore, DockerBuildProjectState>();

export function getProjectState(store: ProjectStore): DockerBuildProjectState {
    let state = states.get(store);
    if (!state) states.set(store, (state = new DockerBuildProjectState()));
    return state;
}
