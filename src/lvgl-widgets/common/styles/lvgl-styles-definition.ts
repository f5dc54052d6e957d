/*
 * Keeps the style values that a widget or named style sets, as a map from part to state to
 * property, and checks them against the catalog. Edits are worked out on copies: the methods that
 * add, remove or combine return a new map, and the caller stores it through the project store.
 * Only `resetAllModifications` stores by itself. `entriesOf` flattens the map for whatever has to
 * go through the values, and `makeValueObject` gives each of them a path, so that messages and
 * searches can lead to it.
 */
import { humanize } from '../../../base/common/text.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, type EnumItem, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getKey } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { QelValueObject } from '../../../project/common/model/value-object.ts';
import { findBitmap, findFont } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { isFrom } from '../../../project/common/project/settings/lvgl-version.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { BUILT_IN_FONTS, getStylePropertyName, lvglPropertiesMap, type StylePropertyInfo, text_font_property_info } from './catalog.ts';

/** Style values by part, state and name of the property. */
export type StyleMap = { [part: string]: { [state: string]: { [property: string]: unknown } } };
/**
 * Names the place of a value without the value, which is enough to remove it.
 */
export interface StyleEntry {
    part: string;
    state: string;
    propertyName: string;
}

const SKEWS = new Set(['transform_skew_x', 'transform_skew_y']);
/**
 * The properties whose old names for spacing are brought up to date by `beforeLoadHook`.
 */
const ALIGNMENTS = new Set(['grid_column_align', 'grid_row_align', 'grid_cell_x_align', 'grid_cell_y_align']);

/** The values one after the other, in the order in which they were added. */
export function* entriesOf(definition: StyleMap | undefined): Generator<StyleEntry & { value: unknown }> {
    for (const [part, states] of Object.entries(definition ?? {}))
        for (const [state, values] of Object.entries(states))
            for (const [propertyName, value] of Object.entries(values)) yield { part, state, propertyName, value };
}

/** What is wrong with a value that names a colour, a font, a bitmap or a choice. */
export function findStyleValueProblem(project: Project, property: StylePropertyInfo, value: unknown): string | undefined {
    // Only a type assertion: the value comes from the project and needn't be a text, which is why
    // `areChoices` converts it.
    const text = value as string;
    // An empty colour is not reported.
    if (property.type === PropertyType.ThemedColor) return text && !ColorFormat.isValid(text, project) ? 'invalid color' : undefined;
    // Has to come before the test for `Enum`: the font is an enumeration too, but its items are a
    // function, which `areChoices` couldn't go through.
    if (property === text_font_property_info) return findFont(project, text) || BUILT_IN_FONTS.includes(text) ? undefined : 'Font not found';
    if (property.type === PropertyType.Enum) return areChoices(property, text) ? undefined : 'invalid value';
    // Numbers, switches and texts are not checked and end here as undefined.
    return property.type === PropertyType.ObjectReference && !findBitmap(project, text) ? 'Bitmap not found' : undefined;
}

/** Some properties take several at once: "LEFT|TOP". */
function areChoices({ enumItems }: StylePropertyInfo, text: string): boolean {
    // Relies on the items being a plain list, as `makeChoice` in the catalog makes them.
    const ids = (enumItems as EnumItem[]).map(({ id }) => id);
    return String(text)
        .split('|')
        .every(name => ids.includes(name));
}

/** The style values that a widget or a named style sets. They change as a whole: each edit makes another map. */
export class LVGLStylesDefinition extends QelObject {
    /**
     * Undefined when nothing is set. The methods that remove values return undefined too, rather
     * than an empty map.
     */
    declare definition?: StyleMap;

    /**
     * Counts the parts only. This works because removing the last value of a part also removes the
     * part.
     */
    get hasModifications(): boolean {
        return Object.keys(this.definition ?? {}).length > 0;
    }

    /**
     * Gives only what is set here, nothing inherited; undefined if it isn't set.
     */
    getPropertyValue({ name }: StylePropertyInfo, part: string, state: string): unknown {
        return this.definition?.[part]?.[state]?.[name];
    }

    /**
     * Returns the map with the value in it and stores nothing.
     */
    addPropertyToDefinition({ name }: StylePropertyInfo, part: string, state: string, value: unknown): StyleMap {
        // A grid without tracks would show nothing.
        const tracks = name === 'layout' && value === 'GRID' ? { grid_row_dsc_array: '', grid_column_dsc_array: '' } : {};
        const known = this.definition?.[part]?.[state];
        // Tracks that were set earlier stay: only those that are missing are added along with the
        // layout.
        const missing = Object.fromEntries(Object.entries(tracks).filter(([track]) => known?.[track] === undefined));
        return LVGLStylesDefinition.combineDefinitions(this.definition, { [part]: { [state]: { ...missing, [name]: value } } });
    }

    removePropertyFromDefinition({ name }: StylePropertyInfo, part: string, state: string): StyleMap | undefined {
        return LVGLStylesDefinition.removePropertyFromDefinitionByName(this.definition, name, part, state);
    }

    /**
     * Static, so that `removeModifications` can pass on the map from one step to the next without
     * storing it in between.
     */
    static removePropertyFromDefinitionByName(definition: StyleMap | undefined, name: string, part: string, state: string): StyleMap | undefined {
        const copy = structuredClone(definition ?? {});
        // If the part, the state or the property isn't there, nothing happens.
        delete copy[part]?.[state]?.[name];
        // Clears what has become empty, from the state up to the whole map: if radius was the only
        // value in MAIN and DEFAULT, the result is undefined. `hasModifications` depends on it.
        if (copy[part]?.[state] && Object.keys(copy[part][state]).length === 0) delete copy[part][state];
        if (copy[part] && Object.keys(copy[part]).length === 0) delete copy[part];
        return Object.keys(copy).length > 0 ? copy : undefined;
    }

    removeModifications(entries: readonly StyleEntry[]): StyleMap | undefined {
        // Takes out one entry after the other, each from the result of the step before. Once that
        // is undefined, the remaining steps leave it so.
        return entries.reduce(
            (rest, { propertyName, part, state }) => LVGLStylesDefinition.removePropertyFromDefinitionByName(rest, propertyName, part, state),
            this.definition
        );
    }

    /** The values of both; where both have one, that of the second. */
    static combineDefinitions(first: StyleMap | undefined, second: StyleMap): StyleMap {
        // The copy keeps the first map as it is, which undo and other holders of it rely on.
        const combined: StyleMap = structuredClone(first ?? {});
        // Makes the part and the state when they are missing, then overwrites: radius 4 and bg_opa
        // 100 with bg_opa 50 gives radius 4 and bg_opa 50.
        for (const { part, state, propertyName, value } of entriesOf(second)) ((combined[part] ??= {})[state] ??= {})[propertyName] = value;
        return combined;
    }

    resetAllModifications(): void {
        getProjectStore(this).updateObject<LVGLStylesDefinition>(this, { definition: undefined });
    }

    check(messages: Message[]): void {
        for (const entry of entriesOf(this.definition)) {
            const problem = this.findProblem(entry.part, entry.state, entry.propertyName, entry.value);
            if (problem) messages.push(new Message(MessageType.ERROR, problem, this.makeValueObject(entry)));
            // Apart from the check above: a skew can be a valid value and still deserve this
            // warning. A skew of 0 has no effect and is passed over.
            if (SKEWS.has(entry.propertyName) && Number(entry.value) !== 0 && isFrom(getLvglVersion(this), '9.3.0'))
                messages.push(new Message(MessageType.WARNING, 'LVGL\'s own renderer draws nothing of what is skewed: the device needs a graphics processor that can', this.makeValueObject(entry)));
        }
    }

    /** Stands for one value, so that messages and searches can point at it. */
    private makeValueObject({ part, state, propertyName, value }: StyleEntry & { value: unknown }): QelValueObject {
        // Gives for example `definition.MAIN.DEFAULT.bg_color`; `getPropertyDisplayName` takes
        // such a key apart again.
        const name = `definition.${part}.${state}.${propertyName}`;
        // The catalog's info tells what kind of value it is, while the name is replaced by the
        // path. This makes a copy, so it can't be compared with the catalog's own objects.
        return QelValueObject.create(this, { ...lvglPropertiesMap.get(propertyName)!, name }, value);
    }

    private findProblem(part: string, state: string, propertyName: string, value: unknown): string | undefined {
        // A property that the catalog doesn't know gives no problem.
        const property = lvglPropertiesMap.get(propertyName);
        const problem = property && findStyleValueProblem(getProject(this), property, value);
        // A wrong colour is told with the same words everywhere.
        return problem && property.type !== PropertyType.ThemedColor ? `${problem} for style property ${part} - ${state} - ${getStylePropertyName(property)}` : problem;
    }

    static override classInfo: ClassInfo<LVGLStylesDefinition> = makeClassInfo({
        label: object => humanize(getKey(object) ?? ''),
        properties: [
            {
                name: 'definition',
                type: PropertyType.Any,
                propertyGridFullRowComponent: 'lvgl-styles-definition',
                // Leaves out properties that the catalog doesn't have, as there is no info from
                // which to tell their type.
                visitProperty: object =>
                    [...entriesOf(object.definition)]
                        .filter(({ propertyName }) => lvglPropertiesMap.has(propertyName))
                        .map(entry => object.makeValueObject(entry))
            }
        ],
        defaultValue: {},
        getPropertyDisplayName: (_definition, key) => {
            // The first piece is the word `definition` and is skipped. For a state such as
            // "CHECKED|PRESSED" the label says "checked and pressed".
            const [, part = '', state = '', name = ''] = key.split('.');
            return [part.toLowerCase(), state.toLowerCase().replace('|', ' and '), name].map(humanize).join(' / ');
        },
        // Turns the older short names into those of the catalog before the object is made: EVENLY
        // becomes SPACE_EVENLY. Without it `check` would report them as invalid. The pattern
        // matches whole words only, so a value that is already right stays unchanged.
        beforeLoadHook: (_definition, json) => {
            for (const { part, state, propertyName, value } of entriesOf(json.definition))
                if (ALIGNMENTS.has(propertyName) && /^(EVENLY|AROUND|BETWEEN)$/.test(String(value))) json.definition[part][state][propertyName] = `SPACE_${value}`;
        }
    });
}
registerClass('LVGLStylesDefinition', LVGLStylesDefinition);
