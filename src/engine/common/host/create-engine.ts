/*
 * Puts an engine together from the image of a built project and the map that describes it. The
 * image supplies what is run, and the map supplies types and list counts, which the engine asks
 * for through small lookup functions. Where the map has no entry, these give undefined, an empty
 * list or 0 instead of failing.
 */
import type { AssetMap } from '../../../build/common/assets/asset-map.ts';
import { readImage } from '../image/flow-image.ts';
import type { Clock } from '../run/clock.ts';
import type { EngineHost } from '../run/engine-host.ts';
import { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import { FlowTypes } from '../values/flow-types.ts';

export interface BuiltProject {
    image: Uint8Array<ArrayBuffer>;
    map: AssetMap;
}

/** An engine for a built project, in which nothing runs yet. */
export function createEngine({ image, map }: BuiltProject, host: EngineHost, clock?: Clock): Engine {
    const types = new FlowTypes(map.types);
    const getInputTypes = (flowIndex: number) => {
        const inputTypes: string[] = [];
        // Types are placed by input index, not by their order in the map. If the only entry has
        // index 3, the list has length 4 and its first three places are empty.
        for (const { inputIndex, inputType } of map.flows[flowIndex]?.componentInputs ?? []) inputTypes[inputIndex] = inputType;
        return inputTypes;
    };
    const entryOf = ({ flowIndex, index }: FlowComponent) => map.flows[flowIndex]?.components[index];
    // A missing entry leads to index -1, where an array has no element, so the result is
    // undefined.
    const typeOf = (entry: { valueTypeIndex: number } | undefined) => map.types[entry?.valueTypeIndex ?? -1]?.valueType;
    return new Engine(readImage(image, types, map.jsonValues), types, host, clock, {
        getInputTypes,
        getPlaceType: (component, property) => entryOf(component)?.properties[property]?.placeType,
        getPropertyType: (component, property) => typeOf(entryOf(component)?.properties[property]),
        getOutputType: (component, output) => typeOf(entryOf(component)?.outputs[output]),
        getListCount: component => entryOf(component)?.listCount ?? 0
    });
}
