import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';

type Own<Name extends string> = Partial<Omit<PropertyInfo, 'name'>> & { name: Name };

/** A property whose text is an expression that gives a value of the type. */
export function makeExpressionProperty<Name extends string>(property: Own<Name>, expressionType: string) {
    return { type: PropertyType.MultilineText, flowProperty: 'input' as const, expressionType, monospaceFont: true, ...property };
}

/** A property whose text names a place to assign to. */
export function makeAssignableExpressionProperty<Name extends string>(property: Own<Name>, expressionType: string) {
    return makeExpressionProperty({ flowProperty: 'assignable', ...property }, expressionType);
}

/** A property with plain text in which expressions stand in braces. */
export function makeTemplateLiteralProperty<Name extends string>(property: Own<Name>, expressionType: string) {
    return makeExpressionProperty({ flowProperty: 'template-literal', ...property }, expressionType);
}
