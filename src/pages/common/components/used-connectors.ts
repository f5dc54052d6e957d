import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Component } from './component.ts';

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

/** A line, as the components at its ends know it. */
type Line = QelObject & { output: string; input: string };

const linesWith = (end: PropertyInfo, component: Component) => getProject(component)._objectsMap.getHolders(end, component.objID) as readonly Line[];

/** The names of the outputs that lines leave: those of the component itself, not of what is inside it. */
export const getUsedOutputs = (component: Component): ReadonlySet<string> => new Set(linesWith(sourceProperty, component).map(({ output }) => output));

export const getUsedInputs = (component: Component): ReadonlySet<string> => new Set(linesWith(targetProperty, component).map(({ input }) => input));
