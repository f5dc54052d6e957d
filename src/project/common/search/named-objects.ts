import { expressionServices } from '../expression-services.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { getFlowPropertyKind, getPresentInfo } from '../model/property-flags.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import type { TextRange } from '../model/value-object.ts';
import { findAllReferencedObjects } from '../project/asset-checks.ts';
import { IMPORT_AS_PREFIX } from '../project/assets.ts';
import { getProject } from '../project/project-helpers.ts';
import { hasFlowSupport } from '../project/project-types.ts';
import type { PropertyValue } from './visit-values.ts';

/** Something that a value names, with the place of the name when the value holds more than it. */
export interface NamedObject {
    object: unknown;
    place?: TextRange;
}

/**
 * What a value names now: the one answer for search, references, renaming and pasting. It depends on the place as well as on the
 * text: the same word can be a variable in one property and plain text in the next.
 */
export function findNamedObjects({ object, propertyInfo, value }: PropertyValue): NamedObject[] {
    if (!value) return [];
    const present = getPresentInfo(object, propertyInfo);
    const collectionPath = getNamedCollection(object, present);
    if (collectionPath) return namesIn(present.type, value).flatMap(name => findByName(object, collectionPath, name));
    if (typeof value !== 'string' || !(getFlowPropertyKind(object, present) || present.isValueType || present.givesVariables)) return [];
    return expressionServices()
        .resolveNames(object, present, value)
        .map(({ start, end, object }) => ({ object, place: { start, end } }));
}

/** The collection of which the property names an object, or several; nothing for one that holds anything else. */
export function getNamedCollection(object: QelObject, propertyInfo: PropertyInfo): string | undefined {
    const { type, referencedObjectCollectionPath } = propertyInfo;
    if (type === PropertyType.ThemedColor) return 'colors';
    if (type === PropertyType.ConfigurationReference) return 'settings/build/configurations';
    if (type !== PropertyType.ObjectReference && type !== PropertyType.Enum) return undefined;
    // In projects with flows a property that can hold an expression does so, even where it refers to an object.
    return getFlowPropertyKind(object, propertyInfo) && hasFlowSupport(object) ? undefined : referencedObjectCollectionPath;
}

interface Name {
    text: string;
    /** Present when the value holds more than the name. */
    start?: number;
}

function namesIn(type: PropertyType, value: unknown): Name[] {
    if (type === PropertyType.ConfigurationReference) return Array.isArray(value) ? value.map(name => ({ text: String(name) })) : [];
    const text = String(value);
    return type === PropertyType.ThemedColor ? [{ text }, ...findInnerColor(text)] : [{ text }];
}

const MIXED_COLOR = /^(\s*(?:darken|lighten)\s*\(\s*)(\S.*?)[\s,]+[^\s,()]+\s*\)\s*$/is;

/** The colour from which another is made: "darken(lighten(accent, 10%), 20%)". */
function findInnerColor(color: string): Name[] {
    let start = 0;
    let text = color;
    for (let match = MIXED_COLOR.exec(text); match; match = MIXED_COLOR.exec(text)) {
        start += match[1].length;
        text = match[2];
    }
    return start ? [{ text, start }] : [];
}

/** "lib.Main" names the import "lib" too. */
function findByName(owner: QelObject, collectionPath: string, { text, start }: Name): NamedObject[] {
    const project = getProject(owner);
    const end = text.indexOf(IMPORT_AS_PREFIX);
    const directive = end > 0 ? project.settings.general.imports.find(({ importAs }) => importAs === text.slice(0, end)) : undefined;
    const placeOf = (length: number) => ({ start: start ?? 0, end: (start ?? 0) + length });
    return [
        ...(directive ? [{ object: directive, place: placeOf(end) }] : []),
        ...(findAllReferencedObjects(project, collectionPath, text) ?? []).map(object =>
            start === undefined ? { object } : { object, place: placeOf(text.length) }
        )
    ];
}
