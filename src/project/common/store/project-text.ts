import { reaction } from 'mobx';
import { parseInSteps } from '../../../base/common/parse-in-steps.ts';
import { stringifyInPieces } from '../../../base/common/stringify-in-pieces.ts';
import '../project/features/built-in-hooks.ts';
import { getAllFeatureHooks } from '../project/features/feature-hooks.ts';
import { loadRoot, type Unreadable } from '../file/create-object.ts';
import { isJsonObject } from '../file/object-loader.ts';
import { objectToJSInSteps } from '../file/object-writer.ts';
import type { JsonObject } from '../model/class-info.ts';
import { projectExtensions } from '../project/project-extensions.ts';
import type { ProjectStore } from './project-store.ts';
import { atOnce, inSlices } from '../work-in-slices.ts';
import { Project } from '../project/project.ts';

/**
 * Makes a project of its text, or of its parsed JSON, which is taken over. It isn't the store's project yet. An element that can't be
 * read keeps no text from opening: it stays as it is, and the checks tell why.
 */
export function loadProject(store: ProjectStore, json: string | JsonObject, folder?: string): Project {
    return atOnce(load(store, json, AT_ONCE, folder));
}

/** The same in steps, for a page that goes on meanwhile. */
export function loadProjectInSteps(store: ProjectStore, text: string): Generator<void, Project> {
    return load(store, text, IN_STEPS);
}

interface Pace {
    parse(text: string): Generator<void, unknown>;
    /** Pauses come between the elements of lists down to this depth. */
    depth: number;
}

const AT_ONCE: Pace = {
    *parse(text) {
        return JSON.parse(text) as unknown;
    },
    depth: 0
};
const IN_STEPS: Pace = { parse: parseInSteps, depth: 2 };

function* load(store: ProjectStore, json: string | JsonObject, pace: Pace, folder?: string): Generator<void, Project> {
    const unreadable: Unreadable = new Map();
    let project = yield* loadOnce(store, json, pace, unreadable, folder);
    while (!project) {
        const [error] = unreadable.values();
        if (typeof json !== 'string') throw error;
        project = yield* loadOnce(store, json, pace, unreadable, folder);
    }
    for (const error of unreadable.values()) console.error(error);
    return project;
}

function* loadOnce(store: ProjectStore, json: string | JsonObject, { parse, depth }: Pace, unreadable: Unreadable, folder: string | undefined): Generator<void, Project | undefined> {
    const value: unknown = typeof json === 'string' ? yield* parse(json) : json;
    // Any other JSON would load as an empty project, and be spoilt when that is saved.
    if (!isJsonObject(value) || !value.settings) throw new Error('The file holds no project.');
    for (const prepare of getAllFeatureHooks('fromJsHook')) prepare(value);
    const steps = {
        afterSettings: (project: Project) => {
            project._folder = folder;
            projectExtensions().buildImportedExtensions(project);
        },
        afterLoad: (project: Project) => {
            for (const complete of getAllFeatureHooks('afterLoadProject')) complete(project);
        }
    };
    return yield* loadRoot(store, value, Project, unreadable, steps, depth);
}

/** The text of the store's project as files hold it. */
export function getJSON(store: ProjectStore, indentation = 2): string {
    return JSON.stringify(atOnce(copy(store, AT_ONCE)), undefined, indentation);
}

/** The bytes of that text, made while the page goes on. They hold what the project is when `onCopied` gets its copy. */
export async function encodeInSlices(store: ProjectStore, indentation = 2, onCopied?: (copy: JsonObject) => void): Promise<Uint8Array[]> {
    const content = await copyInSlices(store);
    onCopied?.(content);
    const encoder = new TextEncoder();
    const pieces: Uint8Array[] = [];
    await inSlices(
        (function* () {
            for (const piece of stringifyInPieces(content, indentation)) yield pieces.push(encoder.encode(piece));
        })()
    );
    return pieces;
}

/** How often a copy is begun again when the user changes the project meanwhile. */
const TRIES = 5;

async function copyInSlices(store: ProjectStore): Promise<JsonObject> {
    for (let tries = 0; tries < TRIES; tries++) {
        let isChanged = false;
        // Comparing revisions isn't enough: undo brings the old one back, and the copy may hold what was undone.
        const stop = reaction(() => store.lastRevision, () => (isChanged = true));
        const content = await inSlices(copy(store, IN_STEPS)).finally(stop);
        if (!isChanged) return content;
    }
    return atOnce(copy(store, AT_ONCE));
}

function* copy({ project }: ProjectStore, { depth }: Pace): Generator<void, JsonObject> {
    if (!project) throw new Error('No project is open.');
    const content = yield* objectToJSInSteps(project, depth);
    for (const adjust of getAllFeatureHooks('toJsHook')) adjust(content, project);
    return content;
}
