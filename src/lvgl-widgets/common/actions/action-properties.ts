/*
 * Decides for each type of action property how its value is chosen in the editor and what stands
 * for it in the built project. `getLiteralInfo` describes the field and its choices, and
 * `getLiteralExpression` later turns the chosen value into an index, a code, a number or a quoted
 * text. For a `style-value` both depend on a second field of the same action, `property`, which
 * `getStyleProperty` looks up.
 */
import type { BuildAssets } from '../../../pages/common/build/image-writer.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { ColorFormat, ColorFormatType } from '../../../assets/common/colors/color-format.ts';
import { getEnumFromType, getEnumMemberNames } from '../../../flow/common/types/project-value-types.ts';
import { findLvglStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { EnumItem, LiteralInfo } from '../../../project/common/model/class-info.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getLvglStylePropCode } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { getLvglIdentifiers } from '../names/lvgl-identifiers.ts';
import { getObjectTable } from '../names/object-table.ts';
import { escapeCString } from '../properties/c-strings.ts';
import { getStylePropertyName, isLvglStylePropertySupported, lvglProperties, lvglPropertiesMap, type StylePropertyInfo } from '../styles/catalog.ts';

/** "widget:Tabview" is the name of a tab view, "enum:LV_ANIM_PATH" that of a member. */
export type ActionPropertyType =
    | 'screen'
    | 'widget'
    | `widget:${string}`
    | 'group'
    | 'style'
    | 'image'
    | 'style-property'
    | 'style-value'
    | `enum:${string}`
    | 'integer'
    | 'boolean'
    | 'string'
    | 'float'
    | 'double';

/**
 * Their literals are the names of objects, so their values are strings.
 */
const NAMES = ['screen', 'group', 'style', 'image'];

/**
 * "widget:Tabview" and "image" give "string", and "style-property" gives "integer", the code of
 * the property. Types without a case of their own, such as "float" or "enum:LV_ANIM_PATH", are
 * passed on as they are.
 */
export function getValueTypeFromActionPropertyType(type: ActionPropertyType): string {
    if (NAMES.includes(type) || type.startsWith('widget:')) return 'string';
    return type === 'style-property' ? 'integer' : type === 'style-value' ? 'any' : type;
}

/** Where the objects are that literals name. */
export const COLLECTIONS = { screen: 'userPages', group: 'lvglGroups/groups', style: 'allLvglStyles', image: 'bitmaps' } as const;
/**
 * Looked up last in `getLiteralInfo`, when the types with choices of their own have been dealt
 * with.
 */
const PLAIN: { [type: string]: PropertyType } = {
    integer: PropertyType.Number,
    float: PropertyType.Number,
    double: PropertyType.Number,
    boolean: PropertyType.Boolean,
    string: PropertyType.MultilineText
};

/** The items are listed only when they are shown, because searches ask everywhere what kind of value it is. */
const choose = (enumItems: () => EnumItem[]): LiteralInfo => ({ type: PropertyType.Enum, enumItems, enumDisallowUndefined: true });
/**
 * The name is both what is stored and what is shown.
 */
const chooseName = (findNames: () => string[]): LiteralInfo => choose(() => findNames().map(id => ({ id, label: id })));

/** The style property that another field of the action names. */
export const getStyleProperty = (action: QelObject): StylePropertyInfo | undefined => lvglPropertiesMap.get((action as { property?: string }).property ?? '');

/** How a value is chosen that isn't an expression. */
export function getLiteralInfo(type: ActionPropertyType, action: QelObject): LiteralInfo {
    if (type in COLLECTIONS) return { type: PropertyType.ObjectReference, referencedObjectCollectionPath: COLLECTIONS[type as keyof typeof COLLECTIONS] };
    // Covers "widget" as well as "widget:Tabview"; `isWidgetOfType` tells them apart.
    if (type.startsWith('widget')) return chooseName(() => getWidgetNames(type, action));
    if (type.startsWith('enum:')) return chooseName(() => getEnumMemberNames(getProject(action), type));
    // Takes back what `choose` sets: a style property may be left undefined.
    if (type === 'style-property') return { ...choose(() => getStylePropertyItems(action)), enumDisallowUndefined: false };
    if (type !== 'style-value') return { type: PLAIN[type]! };
    const info = getStyleProperty(action);
    // As long as no known style property is named, there is nothing to choose from.
    if (!info) return { type: PropertyType.Enum, enumItems: [] };
    // Colours, references and enums are chosen as they are in a style. Values of other types are
    // entered as numbers.
    const keepsType = [PropertyType.ThemedColor, PropertyType.ObjectReference, PropertyType.Enum].includes(info.type);
    const { enumItems, referencedObjectCollectionPath } = info;
    return {
        type: keepsType ? info.type : PropertyType.Number,
        ...(enumItems && { enumItems }),
        ...(referencedObjectCollectionPath && { referencedObjectCollectionPath }),
        enumDisallowUndefined: false
    };
}

/**
 * Offers only the properties that are supported for this action, under the headings of the
 * catalog. The id is the name by which `lvglPropertiesMap` finds the property again.
 */
const getStylePropertyItems = (action: QelObject): EnumItem[] =>
    lvglProperties.flatMap(({ groupName, properties }) =>
        properties.filter(info => isLvglStylePropertySupported(action, info)).map(info => ({ id: info.name, label: getStylePropertyName(info), group: groupName }))
    );

function getWidgetNames(type: ActionPropertyType, action: QelObject): string[] {
    return getLvglIdentifiers(action).getWidgetNames(action, widget => isWidgetOfType(widget, type));
}

/**
 * Compares class names: "widget:Tabview" fits a widget of the class `LVGLTabviewWidget`, while
 * plain "widget" fits every one.
 */
export const isWidgetOfType = (widget: QelObject, type: ActionPropertyType): boolean =>
    type === 'widget' || getClassName(widget) === `LVGL${type.slice('widget:'.length)}Widget`;

/** The expression that stands in the built project for a value that was chosen. */
export function getLiteralExpression(assets: BuildAssets, action: QelObject, name: string, type: ActionPropertyType): string {
    const value = (action as unknown as Record<string, unknown>)[name];
    // Only undefined and null become an empty text; 0 and false are kept as "0" and "false".
    const text = value === undefined || value === null ? '' : String(value);
    const project = getProject(action);
    if (type === 'screen') return String(assets.getPageIndex(action, name));
    // The position in the list of groups, or -1 for a name that none of them has.
    if (type === 'group') return String(project.lvglGroups.groups.findIndex(group => group.name === text));
    if (type === 'style') return String(getLvglIdentifiers(action).styles.indexOf(findLvglStyle(project, text)!));
    if (type === 'image' || type === 'string') return escapeCString(text);
    if (type === 'style-property') {
        const info = lvglPropertiesMap.get(text);
        // The code is asked for with the action, because it depends on the LVGL version. An
        // unknown property, or one without a code there, gives 0.
        return String((info && getLvglStylePropCode(action, info.lvglStyleProp.code)) ?? 0);
    }
    if (type === 'style-value') return getStyleValueExpression(action, value, text);
    // The number of the member, not its name; 0 when the enum or the member is not found.
    if (type.startsWith('enum:')) return String(getEnumFromType(project, type)?.membersMap.get(text)?.value ?? 0);
    if (type.startsWith('widget')) {
        // The name is looked up together with the flow in which the action stands.
        const index = getObjectTable(assets, project).getIndexByName(text, getFlow(action));
        if (index < 0) assets.reportError(action, `Widget index not found for "${text}"`);
        // The error is reported above; 0 takes the place of -1 so that the expression still holds
        // an index.
        return String(Math.max(index, 0));
    }
    // A boolean that was not set is written as "false". The numeric types are written just as they
    // were entered.
    return type === 'boolean' ? String(Boolean(value)) : text;
}

/**
 * The order of the cases counts: a property with a `valueToNum` of its own is converted by it,
 * whatever its type. After that come colours, then what is written as a quoted string, and the
 * rest stays as it was entered.
 */
function getStyleValueExpression(action: QelObject, value: unknown, text: string): string {
    const info = getStyleProperty(action);
    if (!info) return '0';
    const { valueToNum } = info.lvglStyleProp;
    if (valueToNum) return String(valueToNum(value, action));
    if (info.type === PropertyType.ThemedColor) return getColorExpression(action, text);
    return info.type === PropertyType.ObjectReference || info.name === 'text_font' ? escapeCString(text) : text;
}

/** Colours of themes follow the theme. */
function getColorExpression(action: QelObject, text: string): string {
    const project = getProject(action);
    // Calls itself for a colour that is derived from another. A lighter form of the theme colour
    // with index 3, with a `levelByte` of 40, becomes `LVGL.colorLighten(Flow.getThemeColor(3),
    // 40)`.
    const write = (color: ColorFormat): string => {
        // A colour that does not use the theme is fixed, so its number can be written at once.
        if (!color.isUsingThemeColor) return color.getHexNumString();
        const { innerColor, formatType, levelByte, name } = color;
        if (innerColor) return `LVGL.color${formatType === ColorFormatType.DARKEN ? 'Darken' : 'Lighten'}(${write(innerColor)}, ${levelByte})`;
        const index = project.projectWithThemes.colorToIndexMap.get(name);
        // The index is written instead of the colour, so the colour is looked up when the
        // expression is evaluated. A name that the themes don't have gives 0.
        return index === undefined ? '0' : `Flow.getThemeColor(${index})`;
    };
    return write(ColorFormat.parse(text, project));
}
