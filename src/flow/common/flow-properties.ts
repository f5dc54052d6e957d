/*
 * Selects the properties of a component whose expressions the engine evaluates; the position in
 * the answer is the number, so changing the filter or the order renumbers them.
 */
import type { PropertyInfo } from '../../project/common/model/class-info.ts';
import { getClassInfo } from '../../project/common/model/object-tree.ts';
import { getFlowPropertyKind } from '../../project/common/model/property-flags.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';

/** The expressions that the engine evaluates for a component, in the order of their numbers. */
export function getComponentProperties(component: QelObject): PropertyInfo[] {
    const { properties, getAdditionalFlowProperties } = getClassInfo(component);
    const found: PropertyInfo[] = [];
    for (const propertyInfo of properties) {
        if (!propertyInfo.flowProperty) continue;
        // Asked for each component, since the kind may be missing although the class marks the
        // property.
        const kind = getFlowPropertyKind(component, propertyInfo);
        if (kind && kind !== 'scpi-template-literal') found.push(propertyInfo);
    }
    // Appended last, they leave the numbers before them unchanged.
    return getAdditionalFlowProperties ? [...found, ...getAdditionalFlowProperties(component)] : found;
}
