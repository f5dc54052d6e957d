/*
 * Turns a palette entry into a real component by layering default values and creating an object of
 * the entry's class from them.
 */
import type { Component } from '../components/component.ts';
import type { PaletteEntry } from './component-palette.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { getDefaultValue } from '../../../project/common/file/default-value.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

const AT_ORIGIN = { left: 0, top: 0, width: 0, height: 0 };

/** A component as the palette offers it, which stands nowhere yet. */
export function newComponent(store: ProjectStore, { name, objectClass, props }: PaletteEntry): Component {
    const { classInfo } = objectClass;
    // Later spreads win: class defaults replace the zeros, and the entry's `props` come last. A
    // user widget with props of 30 by 20 gets that size whatever its class says. A missing
    // `componentDefaultValue` spreads as nothing.
    const json = { ...AT_ORIGIN, ...getDefaultValue(store, classInfo), ...classInfo.componentDefaultValue?.(store), type: name, ...props };
    return createObject(store, json, objectClass as QelObjectClass<Component>);
}
