import type { AssetMap } from '../../build/common/assets/asset-map.ts';
import { ObjectIds } from '../../engine/common/values/object-ids.ts';

/*
 * The JSON values and streams of each engine instance. In an engine's memory they stand as numbers: whoever needs the object itself
 * finds it here.
 */

const instances = new Map<number, ObjectIds>();

export function getObjectIds(wasmModuleId: number): ObjectIds {
    let ids = instances.get(wasmModuleId);
    if (!ids) instances.set(wasmModuleId, (ids = new ObjectIds()));
    return ids;
}

/**
 * The image refers to the constants of the build by their places, counted from 1. They come first, and stay. Those that are no objects
 * only take up their places.
 *
 * @contract
 */
export function initJSObjectsMap({ jsonValues }: AssetMap, wasmModuleId: number): void {
    for (const value of jsonValues) getJSObjectID(Object(value), wasmModuleId, true);
}

/** Whoever doesn't add a reference has to see to it that somebody does, or that the object is kept elsewhere. */
export function getJSObjectID(object: object, wasmModuleId: number, addReference = false): number {
    const ids = getObjectIds(wasmModuleId);
    const id = ids.getId(object);
    if (addReference) ids.hold(id);
    return id;
}

export const getJSObjectFromID = (id: number, wasmModuleId: number): object | undefined => instances.get(wasmModuleId)?.getObject(id);
/** @contract */
export const jsObjectIncRef = (id: number, wasmModuleId: number): void => instances.get(wasmModuleId)?.hold(id);
/** @contract */
export const jsObjectDecRef = (id: number, wasmModuleId: number): void => instances.get(wasmModuleId)?.release(id);

/** Ends the table with its run. @contract */
export const clearJSObjects = (wasmModuleId: number): void => void instances.delete(wasmModuleId);
