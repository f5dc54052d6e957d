/*
 * Pairs the name of a style with a condition, and tells the object model how to label and check
 * the pair. The check looks up the name first, then tries the condition against the component
 * around it. The class is registered as the module loads, so it has to be imported before anything
 * looks for it by name.
 */
import { checkExpression } from '../../../flow/common/expression/expression.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { getComponent } from '../components/component-around.ts';
import { conditionalStyleConditionProperty } from './style-properties.ts';

/** A named style that applies while an expression holds. */
export class ConditionalStyle extends QelObject {
    /**
     * `declare` emits no field, so these two lines inform the type checker and put nothing on an
     * instance.
     */
    declare style: string;
    declare condition: string;

    static override classInfo: ClassInfo<ConditionalStyle> = makeClassInfo({
        defaultValue: {},
        properties: [
            { name: 'style', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'allStyles' },
            conditionalStyleConditionProperty
        ],
        label: ({ style, condition }) => `${style}: ${condition}`,
        check: (conditional, messages) => {
            checkObjectReference(conditional, 'style', messages);
            const component = getComponent(conditional);
            // Without a component the condition has nothing to be checked against, so only the
            // reference was looked at.
            if (!component) return;
            try {
                checkExpression(component, conditional.condition);
            } catch (error) {
                messages.push(propertyMessage(conditional, 'condition', `Invalid condition: ${(error as Error).message}`));
            }
        }
    });
}
registerClass('ConditionalStyle', ConditionalStyle);
