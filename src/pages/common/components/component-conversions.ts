import { takeKey } from '../../../project/common/file/take-key.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { qelClassToClassNameMap } from '../../../project/common/model/class-registry.ts';
import { getClass, getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { Component } from './component.ts';

const GEOMETRY = ['left', 'top', 'width', 'height'];

/** Brings the JSON of an older component up to date; that of a new one gets the name of its class. */
export function convertOldComponent(component: Component, json: JsonObject): void {
    if (!getClassInfo(component).isPlaceholder) json.type ??= qelClassToClassNameMap.get(getClass(component));
    if (json.x !== undefined) json.left = takeKey(json, 'x');
    if (json.y !== undefined) json.top = takeKey(json, 'y');
    for (const name of GEOMETRY)
        if (typeof json[name] === 'string') json[name] = Number.parseInt(json[name], 10) || 0;
    if (Array.isArray(json.asInputProperties)) turnIntoInputs(component, json, takeKey(json, 'asInputProperties'));
}

/** Properties that took their values from inputs of the same names have expressions that read these. */
function turnIntoInputs(component: Component, json: JsonObject, names: string[]): void {
    const { properties } = getClassInfo(component);
    json.customInputs ??= [];
    for (const name of names) {
        json[name] = name;
        const type = properties.find(propertyInfo => propertyInfo.name === name)?.expressionType ?? 'string';
        json.customInputs.push({ name, type });
    }
}
