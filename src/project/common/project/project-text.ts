import '../features/built-in-hooks.ts';
import { getAllFeatureHooks } from '../features/feature-hooks.ts';
import { loadRoot, type Unreadable } from '../file/create-object.ts';
import { isJsonObject } from '../file/object-loader.ts';
import { objectToJson } from '../file/object-writer.ts';
import type { JsonObject } from '../model/class-info.ts';
import { projectExtensions } from '../store/project-extensions.ts';
import type { ProjectStore } from '../store/project-store.ts';
import { Project } from './project.ts';

/**
 * Makes a project of its text, or of its parsed JSON, which is taken over. It isn't the store's project yet. An element that can't be
 * read keeps no text from opening: it stays as it is, and the checks tell why.
 */
export function loadProject(store: ProjectStore, json: string | JsonObject): Project {
    const unreadable: Unreadable = new Map();
    let project = loadOnce(store, json, unreadable);
    while (!project) {
        const [error] = unreadable.values();
        if (typeof json !== 'string') throw error;
        project = loadOnce(store, json, unreadable);
    }
    for (const error of unreadable.values()) console.error(error);
    return project;
}

function loadOnce(store: ProjectStore, json: string | JsonObject, unreadable: Unreadable): Project | undefined {
    const value: unknown = typeof json === 'string' ? JSON.parse(json) : json;
    // Any other JSON would load as an empty project, and be spoilt when that is saved.
    if (!isJsonObject(value) || !value.settings) throw new Error('The file holds no project.');
    for (const prepare of getAllFeatureHooks('fromJsHook')) prepare(value);
    return loadRoot(store, value, Project, unreadable, {
        afterSettings: project => projectExtensions().buildImportedExtensions(project),
        afterLoad: project => {
            for (const complete of getAllFeatureHooks('afterLoadProject')) complete(project);
        }
    });
}

/** The text of the store's project as files hold it. */
export function getJSON(store: ProjectStore, indentation = 2): string {
    const { project } = store;
    if (!project) throw new Error('No project is open.');
    return objectToJson(project, indentation, copy => {
        for (const adjust of getAllFeatureHooks('toJsHook')) adjust(copy, project);
    });
}
