import { inheritedStyles, styleDefaults, type StyleName, type StyleValue, type StyleValues } from '../constants/style-properties.ts';

/** A set of style values that objects share or own. */
export interface Style {
    values: StyleValues;
}

/** A style on an object: for one part, in one state. */
export interface StyleUse {
    style: Style;
    part: number;
    state: number;
    isLocal?: boolean;
}

/**
 * The value that wins for a part in a state. Only styles count whose whole state is there; among them the one with the
 * highest state, and among equal ones the first.
 */
export function findStyle<Name extends StyleName>(uses: StyleUse[], name: Name, part: number, state: number): StyleValue<Name> | undefined {
    let best = -1;
    let value: StyleValue<Name> | undefined;
    for (const use of uses) {
        if (use.part !== part || (use.state & ~state) !== 0 || use.state <= best) continue;
        const found = use.style.values[name] as StyleValue<Name> | undefined;
        if (found === undefined) continue;
        value = found;
        best = use.state;
        if (best === state) break;
    }
    return value;
}

export const isInherited = (name: StyleName) => inheritedStyles.has(name);
export const defaultStyle = <Name extends StyleName>(name: Name) => (styleDefaults[name] ?? 0) as StyleValue<Name>;
