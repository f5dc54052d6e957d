import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Component } from '../components/component.ts';
import { sourceProperty, targetProperty } from '../components/used-connectors.ts';
import type { ConnectionLine } from './connection-line.ts';

type Lines = readonly ConnectionLine[];

/** The lines that leave the component itself, not what is inside it. */
export function getLinesFrom(component: Component): Lines {
    return linesWith(sourceProperty, component, component.objID);
}

/** The lines that enter the component itself. */
export function getLinesTo(component: Component): Lines {
    return linesWith(targetProperty, component, component.objID);
}

/** The lines that leave or enter the component or anything inside it; those from it to itself come twice. */
export function getLinesAround(component: Component): Lines {
    return component.idsInside.flatMap(id => [...linesWith(sourceProperty, component, id), ...linesWith(targetProperty, component, id)]);
}

function linesWith(end: PropertyInfo, component: Component, id: string): Lines {
    return getProject(component)._objectsMap.getHolders(end, id) as Lines;
}
