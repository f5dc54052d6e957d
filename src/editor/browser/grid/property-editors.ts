import type { ComponentType } from 'react';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { PropertyProps } from '../../../ui/browser/property/property-list.tsx';

/** What the editor of a property is given: a row of the kit, and the property for one object or several. */
export interface PropertyEditorProps extends Omit<PropertyProps<any>, 'onChange'> {
    propertyInfo: PropertyInfo;
    objects: readonly QelObject[];
    /** Writes the new value to all objects. */
    onChange(value: unknown): void;
    /** Writes several properties in one step. */
    updateObject(values: Record<string, unknown>): void;
}

export type PropertyEditor = ComponentType<PropertyEditorProps>;

const byType = new Map<PropertyType, PropertyEditor>();
const byName = new Map<string, PropertyEditor>();

/** The editor of all properties of a type. */
export function registerPropertyEditor(type: PropertyType, editor: PropertyEditor): void {
    byType.set(type, editor);
}

/** The editor of the properties whose records name it, by `propertyGridRowComponent` or `propertyGridColumnComponent`. */
export function registerNamedPropertyEditor(name: string, editor: PropertyEditor): void {
    byName.set(name, editor);
}

export function findPropertyEditor(propertyInfo: PropertyInfo): PropertyEditor | undefined {
    const { propertyGridFullRowComponent, propertyGridRowComponent, propertyGridColumnComponent, type } = propertyInfo;
    const name = propertyGridFullRowComponent ?? propertyGridRowComponent ?? propertyGridColumnComponent;
    return (name ? byName.get(name) : undefined) ?? byType.get(type);
}
