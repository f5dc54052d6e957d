import type { FlowProperty, PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { convertToInputMenu } from './convert-to-input.ts';
import { expressionBuilder } from './expression-builder.ts';

/* The properties of components that hold expressions. Each function keeps the type of the property's name. */

type Own<Name extends string> = Partial<Omit<PropertyInfo, 'name'>> & { name: Name };

/** Whether the property's text is an expression of one of the kinds; without an object, for the class. @contract */
export function isFlowProperty(object: QelObject | undefined, propertyInfo: PropertyInfo, kinds: readonly FlowProperty[]): boolean {
    const kind = getFlowPropertyKind(object as QelObject, propertyInfo);
    return kind !== undefined && kinds.includes(kind);
}

/** A property whose text is an expression that gives a value of the type. */
export function makeExpressionProperty<Name extends string>(property: Own<Name>, expressionType: string) {
    const isScpi = property.flowProperty === 'scpi-template-literal';
    return {
        type: PropertyType.MultilineText,
        flowProperty: 'input' as PropertyInfo['flowProperty'],
        expressionType,
        monospaceFont: true,
        disableSpellcheck: true,
        onSelect: ((object, propertyInfo, params) => {
            const options = { title: isScpi ? 'SCPI Builder' : 'Expression Builder', assignableExpression: property.flowProperty === 'assignable' };
            return expressionBuilder(object, propertyInfo, options, params);
        }) as PropertyInfo['onSelect'],
        ...(!property.flowProperty && { propertyMenu: convertToInputMenu }),
        ...property
    };
}

/** A property whose text names a place to assign to. */
export function makeAssignableExpressionProperty<Name extends string>(property: Own<Name>, expressionType: string) {
    return makeExpressionProperty({ flowProperty: 'assignable', ...property }, expressionType);
}

/** A property with plain text in which expressions stand in braces. */
export function makeTemplateLiteralProperty<Name extends string>(property: Own<Name>, expressionType = 'string') {
    return makeExpressionProperty({ flowProperty: 'template-literal', ...property }, expressionType);
}

/** What a widget shows: an expression or, in projects without flows, the name of a global variable. */
export function makeDataPropertyInfo<Name extends string>(name: Name, own: Partial<Omit<PropertyInfo, 'name'>> = {}, expressionType = 'any') {
    return makeExpressionProperty(
        {
            name,
            type: PropertyType.ObjectReference,
            referencedObjectCollectionPath: 'variables/globalVariables',
            propertyGridGroup: 'specific',
            isOnSelectAvailable: object => hasFlowSupport(object),
            ...own
        },
        expressionType
    );
}
