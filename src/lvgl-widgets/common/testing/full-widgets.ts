import { findClass, getClassesDerivedFrom, getTypeClass, qelClassToClassNameMap } from '../../../project/common/model/class-registry.ts';
import type { JsonObject, PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { LVGLWidget } from '../widgets/lvgl-widget.ts';

/** What the widgets name: these things have to be in their project. */
export interface Named {
    /** The expression for a type: "integer", "boolean", "string" or "array:string". */
    expressionOf(type: string): string;
    color: string;
    bitmap: string;
    font: string;
    hasFlows: boolean;
}

/** What all widgets of all projects have, and what LVGL's say nothing by. */
const inherited = new Set(Widget.classInfo.properties.map(({ name }) => name));

/** The classes of a list's items; those that only others are made of have none. */
function itemsOf(info: PropertyInfo): QelObjectClass[] {
    const base = getTypeClass(info)!;
    const derived = getClassesDerivedFrom(undefined, base).map(({ objectClass }) => objectClass);
    return derived.length > 0 ? derived : [base];
}

function fill({ classInfo }: QelObjectClass, named: Named, isOn: boolean): JsonObject {
    const json = structuredClone(classInfo.defaultValue ?? {}) as JsonObject;
    for (const info of classInfo.properties) {
        const { name, type, enumItems, expressionType = '', literal, referencedObjectCollectionPath: path } = info;
        if (literal) Object.assign(json, { [name]: named.expressionOf(expressionType), [`${name}Type`]: 'expression' });
        else if (inherited.has(name) || name === 'children' || name === 'newLine' || name.endsWith('Unit')) continue;
        else if (expressionType) Object.assign(json, named.hasFlows && { [name]: named.expressionOf(expressionType) });
        else if (type === PropertyType.Array && info.typeClass) json[name] = itemsOf(info).map(itemClass => fill(itemClass, named, isOn));
        else if (type === PropertyType.ThemedColor) json[name] = named.color;
        else if (path === 'bitmaps') json[name] = named.bitmap;
        else if (path === 'fonts') json[name] = named.font;
        else if (type === PropertyType.Boolean) json[name] = isOn;
        else if (type === PropertyType.Enum && Array.isArray(enumItems) && !isOn && name !== 'type') json[name] = enumItems.at(-1)!.id;
        else if (type === PropertyType.Number) json[name] ??= 3;
    }
    return json;
}

/** The kinds of widgets that the palette offers in some version, as its classes are called. */
export const getOfferedWidgets = (): string[] =>
    getClassesDerivedFrom(undefined, LVGLWidget)
        .map(({ objectClass }) => qelClassToClassNameMap.get(objectClass)!)
        .filter(name => !/^LVGL(Screen|Tab|UserWidget)Widget$/.test(name));

/**
 * A widget with all of its lists filled, and an expression wherever one can stand: with each switch on, or with each off and the last of all
 * choices made.
 */
export const describeFullWidget = (type: string, named: Named, isOn = true): JsonObject => ({ ...fill(findClass(type)!, named, isOn), type });
