/*
 * Describes properties that hold either a literal or an expression. `makeLvglExpressionProperty`
 * returns two property infos, one for the value and one for its kind, which is stored on the
 * object under the same name with "Type" behind it. `getValueKind` reads that field at each call,
 * so whether a value belongs to the flow follows from the object alone. `getExpressionsInside`
 * lifts such values out of a nested object for the component around it.
 */
import type { EnumItem, LiteralInfo, PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';

/** What the property holds: a value, a text that is translated on the device, or an expression. */
export type ValueKind = 'literal' | 'translated-literal' | 'expression';

/**
 * `name` is an argument of its own, and `literal` must be a function here, because labels and
 * icons call it with the object.
 */
type Options = Partial<Omit<PropertyInfo, 'name' | 'literal'>> & { literal?: (object: any) => LiteralInfo };

/**
 * An expression type that isn't listed gets a plain `String` literal.
 */
const LITERAL_TYPES: { [expressionType: string]: PropertyType } = {
    integer: PropertyType.Number,
    float: PropertyType.Number,
    double: PropertyType.Number,
    boolean: PropertyType.Boolean,
    string: PropertyType.MultilineText,
    'array:string': PropertyType.MultilineText
};
/**
 * Numbers are missing here because their label comes from the expression type instead.
 */
const NAMES: { [type: number]: string } = { [PropertyType.ThemedColor]: 'Color', [PropertyType.Enum]: 'Enumeration', [PropertyType.Boolean]: 'Boolean' };
const ICONS: { [type: number]: string } = {
    [PropertyType.ThemedColor]: 'material:palette',
    [PropertyType.Enum]: 'material:list',
    [PropertyType.Boolean]: 'material:toggle_on',
    [PropertyType.Number]: 'material:pin'
};
const inWords = (text: string) => text[0]!.toUpperCase() + text.slice(1);

/**
 * An object without the field counts as a literal: if `textType` isn't set, `text` is one.
 */
export const getValueKind = (object: QelObject, name: string): ValueKind => (object as unknown as Record<string, ValueKind>)[`${name}Type`] ?? 'literal';
export const isExpression = (object: QelObject, name: string): boolean => getValueKind(object, name) === 'expression';

/** The expressions of an object inside a component, as properties of the component: "spans[0].text". */
export const getExpressionsInside = (object: QelObject, path: string): PropertyInfo[] =>
    getClassInfo(object)
        .properties.filter(({ name, literal }) => literal && isExpression(object, name))
        .map(info => ({ ...info, name: `${path}.${info.name}`, flowProperty: 'input', isFlowPropertyBuildable: () => true }));

/**
 * A property that holds a value or an expression, and the one beside it that says which of the two. In projects without flows the
 * expression is the name of a global variable.
 */
export function makeLvglExpressionProperty<Name extends string>(
    name: Name,
    expressionType: string,
    flowKind: 'input' | 'assignable',
    kinds: readonly ValueKind[],
    options: Options
) {
    const { propertyGridGroup } = options;
    const literal = options.literal ?? ((): LiteralInfo => ({ type: LITERAL_TYPES[expressionType] ?? PropertyType.String }));
    const labelOf = (object: QelObject, kind: ValueKind): string => {
        if (kind === 'translated-literal') return 'Translated Literal';
        // The literal's type decides first, then the expression type: an enumeration gives
        // "Literal - Enumeration", a number of type "integer" gives "Literal - Integer", and
        // "array:string" falls through to "Literal - String".
        if (kind === 'literal') return `Literal - ${NAMES[literal(object).type] ?? (/^(integer|float|double)$/.test(expressionType) ? inWords(expressionType) : 'String')}`;
        if (!hasFlowSupport(object)) return 'Variable';
        return flowKind === 'assignable' ? 'Assignable - Variable' : 'Expression';
    };
    // Unlike the label, the icon doesn't depend on flow support: an "input" expression keeps the
    // function icon where its label is "Variable".
    const iconOf = (object: QelObject, kind: ValueKind): string => {
        if (kind === 'translated-literal') return 'material:translate';
        if (kind === 'literal') return ICONS[literal(object).type] ?? 'material:text_fields';
        return flowKind === 'assignable' ? 'material:sync_alt' : 'material:functions';
    };
    // Options come after the defaults and may replace them. `literal` and `name` come last, so an
    // option that is undefined can't take the default literal away.
    return [
        {
            type: PropertyType.ObjectReference,
            referencedObjectCollectionPath: 'variables/globalVariables',
            propertyGridColumnComponent: 'lvgl-value',
            flowProperty: object => (isExpression(object, name) ? flowKind : undefined),
            // Without flows the expression only names a variable, so there is nothing to build
            // although `flowProperty` is set.
            isFlowPropertyBuildable: object => isExpression(object, name) && hasFlowSupport(object),
            expressionType,
            disableSpellcheck: true,
            ...options,
            literal,
            name
        } as PropertyInfo & { name: Name },
        {
            name: `${name}Type`,
            type: PropertyType.Enum,
            enumDisallowUndefined: true,
            hideInPropertyGrid: true,
            ...(propertyGridGroup && { propertyGridGroup }),
            // Worked out for each object, since labels and icons depend on its literal and labels
            // also on its project.
            enumItems: object => kinds.map((id): EnumItem => ({ id, label: labelOf(object, id), icon: iconOf(object, id) }))
            // Only `getValueKind` reads it, so classes don't declare it.
        } as PropertyInfo as PropertyInfo & { name: Name }
    ] as const;
}
