import { LVGL_REACTIVE_FLAGS, LVGL_REACTIVE_STATES, LVGL_STATES, flagsOf } from '../../lvgl/common/constants/object-codes.ts';
import { LVGLWidget } from '../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { ActionComponent } from '../../pages/common/components/action-component.ts';
import { Component } from '../../pages/common/components/component.ts';
import { Widget } from '../../pages/common/widgets/widget.ts';
import type { ClassInfo, PropertyInfo } from '../../project/common/model/class-info.ts';
import { getObjectPropertyDisplayName } from '../../project/common/model/property-flags.ts';
import { PropertyType } from '../../project/common/model/property-type.ts';

/** The base classes whose properties are explained once, for all components. */
export type BaseKey = 'Component' | 'Widget' | 'ActionComponent' | 'LVGLWidget';

const BASES = new Map<ClassInfo, BaseKey>([
    [Component.classInfo, 'Component'],
    [Widget.classInfo, 'Widget'],
    [ActionComponent.classInfo, 'ActionComponent'],
    [LVGLWidget.classInfo, 'LVGLWidget']
]);

/** Something with a name that readers look up. */
export interface Documented<Info> {
    readonly name: string;
    readonly metaInfo: Info;
}
export type DocumentedProperty = Documented<PropertyInfo>;

/** The nearest of the base classes above a class, and its name. Others in between only save code. */
export function getDocumentedBase(classInfo: ClassInfo): { key: BaseKey; classInfo: ClassInfo } | undefined {
    for (let base = classInfo.parentClassInfo; base; base = base.parentClassInfo) {
        const key = BASES.get(base);
        if (key) return { key, classInfo: base };
    }
    return undefined;
}

/** The properties that a class has for an object, without those of its base. */
export function getOwnDocumentedProperties(classInfo: ClassInfo, object: Component): DocumentedProperty[] {
    const properties = getDocumentedProperties(classInfo, object);
    const base = getDocumentedBase(classInfo);
    if (!base) return properties;
    const inherited = new Set(getDocumentedProperties(base.classInfo, object).map(({ name }) => name));
    return properties.filter(({ name }) => !inherited.has(name));
}

const asSwitches = (names: readonly string[], reactive: readonly string[], propertyGridGroup: string): PropertyInfo[] =>
    names.filter(name => !reactive.includes(name)).map(name => ({ name, type: PropertyType.Boolean, propertyGridGroup }));

/** What LVGL's widgets keep as one text, and show as a switch for each name. */
const LVGL_SWITCHES: { [name: string]: PropertyInfo[] } = {
    widgetFlags: asSwitches(Object.keys(flagsOf('8.4.0')), LVGL_REACTIVE_FLAGS, 'lvgl-flags'),
    states: asSwitches(LVGL_STATES, LVGL_REACTIVE_STATES, 'lvgl-states')
};
const ONLY_IN_LVGL_BASE = ['widgetFlags', 'states', 'localStyles'];

function getDocumentedProperties(classInfo: ClassInfo, object: Component): DocumentedProperty[] {
    let { properties } = classInfo;
    if (classInfo === LVGLWidget.classInfo) properties = properties.flatMap(info => LVGL_SWITCHES[info.name] ?? [info]);
    else if (getDocumentedBase(classInfo)?.key === 'LVGLWidget') properties = properties.filter(({ name }) => !ONLY_IN_LVGL_BASE.includes(name));
    return properties
        .filter(({ hideInDocumentation }) => hideInDocumentation !== 'all')
        .map(metaInfo => ({ name: getObjectPropertyDisplayName(object, metaInfo), metaInfo }));
}
