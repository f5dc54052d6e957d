import type { FlowProperty, PropertyInfo } from '../../project/common/model/class-info.ts';
import { getClassInfo } from '../../project/common/model/object-tree.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';

/** What kind of expression the property holds in this object; nothing when it is an ordinary one. */
export function getFlowPropertyKind(object: QelObject, { flowProperty }: PropertyInfo): FlowProperty | undefined {
    return typeof flowProperty === 'function' ? flowProperty(object) : flowProperty;
}

/** The expressions that the engine evaluates for a component, in the order of their numbers. */
export function getComponentProperties(component: QelObject): PropertyInfo[] {
    const classInfo = getClassInfo(component);
    const own = classInfo.properties.filter(propertyInfo => {
        const kind = getFlowPropertyKind(component, propertyInfo);
        return kind !== undefined && kind !== 'scpi-template-literal';
    });
    return [...own, ...(classInfo.getAdditionalFlowProperties?.(component) ?? [])];
}
