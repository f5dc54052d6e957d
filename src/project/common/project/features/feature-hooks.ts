import type { Message } from '../../model/message.ts';
import type { JsonObject } from '../../model/class-info.ts';
import { findClass } from '../../model/class-registry.ts';
import type { QelObject } from '../../model/qel-object.ts';
import type { Project } from '../project.ts';
import { getProjectFeatures } from './project-features.ts';

/** What a feature does with its whole part or the whole project. Runs only once the feature's class is registered. */
export interface FeatureHooks {
    /** Checks an Array part as a whole; a part that is one object is checked by its class. */
    check?(part: QelObject[], messages: Message[]): void;
    /** Prepares the project's JSON before anything is loaded. */
    fromJsHook?(json: JsonObject): void;
    /** Runs when the whole project is there, before lines and groups follow changed ids. */
    afterLoadProject?(project: Project): void;
    /** Adjusts the plain copy of the project that is written. */
    toJsHook?(copy: JsonObject, project: Project): void;
    /** Adds what an instrument extension made of the project takes from this part. */
    collectExtensionDefinitions?(project: Project, definition: QelObject, result: JsonObject): void;
}

const hooksOfFeatures = new Map<string, FeatureHooks[]>();

/** For the owners of features. All hooks added to a feature run, the first added first. */
export function addFeatureHooks(key: string, hooks: FeatureHooks): void {
    hooksOfFeatures.set(key, [...(hooksOfFeatures.get(key) ?? []), hooks]);
}

/** The hooks of one kind that a feature has. */
export function getFeatureHooks<Name extends keyof FeatureHooks>(key: string, name: Name): NonNullable<FeatureHooks[Name]>[] {
    return (hooksOfFeatures.get(key) ?? []).flatMap(hooks => hooks[name] ?? []);
}

/** The hooks of one kind of all features whose classes are known, in the order of the features. */
export function getAllFeatureHooks<Name extends keyof FeatureHooks>(name: Name): NonNullable<FeatureHooks[Name]>[] {
    return getProjectFeatures().flatMap(({ key, typeClass }) => (findClass(typeClass) ? getFeatureHooks(key, name) : []));
}
