/*
 * Translates the property definitions of actions into the property records that the object model
 * works with. A list gets a class for its elements, whose own properties pass through the same
 * translation, so lists can be nested. Rules about a property, such as whether it is disabled, are
 * written against an array of values and are wrapped here to accept an object instead. The
 * expressions inside list elements are checked by this code, through the check of the element
 * class.
 */
import { checkAssignableExpression, checkExpression } from '../../../flow/common/expression/expression.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { checkPart } from '../components/check-part.ts';
import { getComponent } from '../components/component-around.ts';
import {
    makeAssignableExpressionProperty,
    makeExpressionProperty,
    makeTemplateLiteralProperty
} from '../components/expression-properties.ts';
import type { PropertyDefinition, PropertyValues } from './action-definition.ts';

const LANGUAGES = {
    JSON: PropertyType.JSON,
    JavaScript: PropertyType.JavaScript,
    CSS: PropertyType.CSS,
    Python: PropertyType.Python,
    'C/C++': PropertyType.CPP
};

/** The records of defined properties. What is of no known type makes none; its stored value is kept. */
export function getProperties(definitions: readonly PropertyDefinition[]): PropertyInfo[] {
    // For an unknown type, undefined becomes an empty array, which flatMap drops from the result.
    return definitions.flatMap(definition => makeProperty(definition, definitions) ?? []);
}

/**
 * A property that isn't set still takes its place as undefined, so that callbacks can destructure
 * by position.
 */
export const getPropertyValues = (object: QelObject, definitions: readonly PropertyDefinition[]): PropertyValues =>
    definitions.map(({ name }) => (object as unknown as Record<string, unknown>)[name]);

/**
 * The second parameter holds the definition together with its siblings, because a rule may depend
 * on any of them: body can be disabled while method is "get". For an element of a list the rule
 * gets an empty array, so each value it destructures is undefined.
 */
function makeProperty(definition: PropertyDefinition, all: readonly PropertyDefinition[]): PropertyInfo | undefined {
    const { name, displayName, formText, disabled, optional, valueType = 'any' } = definition;
    // Elements of a list have no such values.
    const ask = (rule: (values: PropertyValues) => boolean) => (object: QelObject) =>
        rule(object instanceof ListElement ? [] : getPropertyValues(object, all));
    // The keys disabled and isOptional are present only if the definition has such a rule;
    // spreading undefined adds nothing.
    const common = {
        name,
        displayName,
        formText,
        propertyGridGroup: 'specific',
        ...(disabled && { disabled: ask(disabled) }),
        ...(optional && { isOptional: ask(optional) })
    };
    switch (definition.type) {
        case 'expression':
            return makeExpressionProperty(common, valueType);
        case 'assignable-expression':
            return makeAssignableExpressionProperty(common, valueType);
        case 'template-literal':
            return makeTemplateLiteralProperty(common);
        case 'enum':
            return { ...common, type: PropertyType.Enum, enumItems: definition.enumItems ?? [] };
        case 'inline-code':
            // Code without a stated language is treated as JSON.
            return { ...common, type: LANGUAGES[definition.language ?? 'JSON'] };
        case 'list':
            return {
                ...common,
                type: PropertyType.Array,
                typeClass: makeElementClass(definition),
                partOfNavigation: false,
                enumerable: false,
                defaultValue: []
            };
        case 'boolean':
            return { ...common, type: PropertyType.Boolean };
        // Definitions can come from extensions as plain data, which the compiler never saw, so a
        // type outside the union can reach this point.
        default:
            return undefined;
    }
}

/** The base of the elements of defined lists. */
abstract class ListElement extends QelObject {}

/**
 * Each list definition gets a class of its own, since label, properties, defaults and migration
 * belong to the class and differ from list to list.
 */
function makeElementClass({ name, properties = [], defaults = {}, migrateProperties }: PropertyDefinition): QelObjectClass {
    return class extends ListElement {
        static override classInfo: ClassInfo = makeClassInfo<any>({
            label: () => name,
            properties: getProperties(properties),
            defaultValue: defaults,
            // Runs for each element with that element's own JSON, apart from the migration of the
            // component around it.
            beforeLoadHook: (_element, json) => migrateProperties?.(json),
            check: (element, messages) => checkElement(element, properties, messages)
        });
    };
}

/** Empty expressions are wrong here: the engine evaluates each of them. */
function checkElement(element: QelObject, definitions: readonly PropertyDefinition[], messages: Message[]): void {
    for (const { name, type } of definitions) {
        // Enums, booleans and the other kinds pass unchecked.
        if (type !== 'expression' && type !== 'assignable-expression') continue;
        const [what, check] =
            type === 'expression' ? (['expression', checkExpression] as const) : (['assignable expression', checkAssignableExpression] as const);
        // Expressions are checked against the component that holds the list, as an element is no
        // component itself. The callback brings the component in, while checkPart is told the
        // element and the property's name.
        checkPart(element, name, what, (_, text, onWarning) => check(getComponent(element)!, text, onWarning), messages);
    }
}
