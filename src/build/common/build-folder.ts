import * as v from 'valibot';
import { defineService, method } from '../../platform/common/messages/contract.ts';

/** Files go to another process as they are. */
export type FileContent = string | Uint8Array<ArrayBuffer>;

/** A file that is going to be built, and the digest of what it will hold. */
const PLANNED_FILE = v.object({ path: v.string(), digest: v.string() });
export type PlannedFile = v.InferOutput<typeof PLANNED_FILE>;

/** What becomes of files that an earlier build wrote and this one didn't. */
export interface Orphans {
    deleted: string[];
    /** Kept: they don't hold what a build has written, so they are the user's now. */
    changed: string[];
    /** Kept: another project builds them too. */
    shared: string[];
}

/** The folder into which a project is built. One build at a time has it. */
export interface BuildFolder {
    /**
     * To be called with all files before the first one is written. Fails when one leads out of the folder, and answers the paths of
     * those that would replace what no build has written.
     */
    findOthersFiles(files: readonly PlannedFile[]): Promise<string[]>;
    /**
     * Writes a file, named by its path from the folder. One that holds this already stays untouched. Answers the other project whose work
     * this has replaced.
     */
    write(path: string, content: FileContent): Promise<string | undefined>;
    /** To be called when all is written: removes what is no longer built. */
    finish(): Promise<Orphans>;
    /** Lets the next build begin. */
    release(): Promise<void>;
}

/** The sources of the flow engine for devices, and of the library for the smallest ones. */
export const FLOW_ENGINE_FILES = [
    ...(['qel-flow.h', 'qel-flow.cpp', 'qel-flow-lz4.c', 'qel-flow-lz4.h', 'qel-flow-sha256.c', 'qel-flow-sha256.h'] as const),
    ...(['qel-gui-lite.c', 'qel-gui-lite.h'] as const)
] as const;
export type FlowEngineFile = (typeof FLOW_ENGINE_FILES)[number];

/** What a project does with a place: its build writes there, packages take what is in it, or pages of its help can load it. */
const USES = ['build folder', 'package content', 'help folder'] as const;
export type PlaceUse = (typeof USES)[number];

export interface BuildFolders {
    /** Where a place really is, when the project's own folder doesn't hold it and the user hasn't agreed to its use yet. */
    findUnexpected(path: string, projectPath: string, use: PlaceUse): Promise<string | undefined>;
    /** Remembers that a project may use the place. */
    expect(place: string, projectPath: string, use: PlaceUse): Promise<void>;
    /** Makes the folder if it's missing, and waits while another build has it. */
    open(path: string, projectPath: string): Promise<BuildFolder>;
    /** Reads a source that comes with the application. */
    readFlowEngine(name: FlowEngineFile): Promise<string>;
}

/**
 * Build folders, as a page reaches them through the main process. Each open one has a number. Files come in parts, since they can be
 * large; a call without one ends the file.
 */
export const buildFoldersService = defineService('build-folders', {
    findUnexpected: method<string | undefined>()(v.string(), v.string(), v.picklist(USES)),
    expect: method()(v.string(), v.string(), v.picklist(USES)),
    open: method<number>()(v.string(), v.string()),
    findOthersFiles: method<string[]>()(v.number(), v.array(PLANNED_FILE)),
    write: method<string | undefined>()(v.number(), v.object({ path: v.string(), part: v.optional(v.instance(Uint8Array)) })),
    finish: method<Orphans>()(v.number()),
    release: method()(v.number()),
    readFlowEngine: method<string>()(v.picklist(FLOW_ENGINE_FILES))
});
