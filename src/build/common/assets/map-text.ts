import { indent, TAB } from '../code/code-text.ts';
import type { AssetMap } from './asset-map.ts';

/** The map as it stands in a file, with or without lines. Each flow is worked out on its own, because there can be many. */
export function* writeMapText(map: AssetMap, isReadable: boolean): Generator<void, string> {
    const indentation = isReadable ? 2 : 0;
    const flows: string[] = [];
    for (const flow of map.flows) {
        const text = JSON.stringify(flow, undefined, indentation);
        flows.push(isReadable ? indent(TAB, text) : text);
        yield;
    }
    const list = isReadable && flows.length > 0 ? `[\n${flows.join(',\n')}\n  ]` : `[${flows.join()}]`;
    return JSON.stringify({ ...map, flows: [] }, undefined, indentation).replace('[]', () => list);
}
