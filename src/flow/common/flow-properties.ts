import type { FlowProperty, PropertyInfo } from '../../project/common/model/class-info.ts';
import { getClassInfo } from '../../project/common/model/object-tree.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';

/** What kind of expression the property holds in this object; nothing when it is an ordinary one. */
export function getFlowPropertyKind(object: QelObject, { flowProperty }: PropertyInfo): FlowProperty | undefined {
    return typeof flowProperty === 'function' ? flowProperty(object) : flowProperty;
}

/** The expressions that the engine evaluates for a component, in the order of their numbers. */
export function getComponentProperties(component: QelObject): PropertyInfo[] {
    const { properties, getAdditionalFlowProperties } = getClassInfo(component);
    const found: PropertyInfo[] = [];
    for (const propertyInfo of properties) {
        if (!propertyInfo.flowProperty) continue;
        const kind = getFlowPropertyKind(component, propertyInfo);
        if (kind && kind !== 'scpi-template-literal') found.push(propertyInfo);
    }
    return getAdditionalFlowProperties ? [...found, ...getAdditionalFlowProperties(component)] : found;
}
