import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Component } from '../components/component.ts';
import type { ConnectionLine } from './connection-line.ts';

/*
 * Lines name the components at their ends by `objID`. The project's index leads from a component to its lines as fast as from a
 * line to its components.
 */

const endProperty = <Name extends string>(name: Name): PropertyInfo & { name: Name } => ({
    name,
    type: PropertyType.String,
    hideInPropertyGrid: true,
    indexed: true
});

export const sourceProperty = endProperty('source');
export const targetProperty = endProperty('target');

/** The lines that leave the component itself, not what is inside it. */
export function getLinesFrom(component: Component): readonly ConnectionLine[] {
    return linesWith(sourceProperty, component);
}

/** The lines that enter the component itself. */
export function getLinesTo(component: Component): readonly ConnectionLine[] {
    return linesWith(targetProperty, component);
}

function linesWith(end: PropertyInfo, component: Component): readonly ConnectionLine[] {
    return getProject(component)._objectsMap.getHolders(end, component.objID) as readonly ConnectionLine[];
}
