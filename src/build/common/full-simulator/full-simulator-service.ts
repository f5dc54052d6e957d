import * as v from 'valibot';
import { defineEvent, defineService, method } from '../../../platform/common/messages/contract.ts';

/** What the simulator must know of a project, beside the code that was built. Paths are whole. */
const simulatorProject = v.object({
    lvglVersion: v.string(),
    flowSupport: v.boolean(),
    displayWidth: v.number(),
    displayHeight: v.number(),
    /** The folder of the generated code. */
    uiDir: v.string(),
    /** Font files that the device draws itself, and where it has them. */
    fonts: v.array(v.object({ localPath: v.string(), targetPath: v.string() })),
    /** Groups, as the code names them. */
    encoderGroup: v.optional(v.string()),
    keyboardGroup: v.optional(v.string())
});
export type SimulatorProject = v.InferOutput<typeof simulatorProject>;

export type LogType = 'info' | 'success' | 'warning' | 'error';

export interface LogLine {
    message: string;
    type: LogType;
}

/** What a job tells while it is at work. */
export type SimulatorNews = { job: number } & ({ phase: string } | { lines: LogLine[] });

/** More lines than these are of no use to a reader. */
export const MAX_BUILD_LOG_ENTRIES = 10_000;

export const simulatorNewsEvent = defineEvent<SimulatorNews>('full-simulator-news');

/**
 * Compiles the code of projects into web pages, in Docker. All windows share one volume there, so there is one job at a time: a build, or
 * a clean-up. Each has a number.
 */
export const fullSimulatorService = defineService('full-simulator', {
    /** Begins a job for a project; the path of the project that has one already, if there is one. */
    begin: method<{ job: number } | { busyWith: string }>()(v.string()),
    /** Completes when Docker can be used. */
    checkDocker: method()(v.number()),
    /** Leaves the page beside the project. */
    build: method()(v.number(), simulatorProject),
    /** Removes what was compiled, or everything. */
    clean: method()(v.number(), v.picklist(['build', 'all'])),
    /** To be called after each job, however it went. One that is still at work is stopped. */
    end: method()(v.number()),
    /** Gives the page of a project's last build an address, until it is closed. Nothing when there is none. */
    openPreview: method<string | undefined>()(v.string()),
    closePreview: method()(v.string())
});
