/*
 * Describes the attributes of styles as data: name, type, default, and the projects in which each
 * is disabled. Small factories supply what attributes of a kind have in common, and
 * `styleAttributes` lists the results. The type `StyleAttribute` is derived from that list, and
 * the list of colours is checked against the type. Menus find the attributes through the
 * `inheritable` flag, while the style checks walk the colours.
 */
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isDashboardProject, isNotDashboardProject, isQelFlowLiteProject, isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import { makeExpressionProperty } from '../components/expression-properties.ts';
import { backgroundColorPropertyMenu } from './style-menus.ts';

/* The attributes of styles. Each is the style's own, or comes from the style that it begins with. */

type Own = Partial<Omit<PropertyInfo, 'name' | 'type'>>;

/**
 * `Name` keeps the literal type of each name; with plain `string` the union `StyleAttribute` would
 * shrink to `string`. `own` is spread last, so it can override the flags set here, but its type
 * shuts out the name and the type.
 */
const attribute = <Name extends string>(name: Name, type: PropertyType, own: Own = {}) => ({
    name,
    type,
    inheritable: true,
    propertyGridGroup: 'style',
    ...own
});

/**
 * Each of these three objects holds the single key `disabled`. Spread two of them into one
 * attribute and only the last counts, which is why `margin`, with two conditions, writes its own
 * function.
 */
const forDashboards: Own = { disabled: (object: QelObject) => isNotDashboardProject(object) };
const notForLite: Own = { disabled: (object: QelObject) => isQelFlowLiteProject(object) };
const forDevices: Own = { disabled: (object: QelObject) => isDashboardProject(object) };

const text = <Name extends string>(name: Name, own?: Own) => attribute(name, PropertyType.String, own);
/**
 * Ties the colour to the project's `colors` collection; options of the single attribute come after
 * and may replace that.
 */
const color = <Name extends string>(name: Name, own?: Own) =>
    attribute(name, PropertyType.ThemedColor, { referencedObjectCollectionPath: 'colors', ...own });
/**
 * Turns ids into the items of an enum: 'ltr' becomes `{ id: 'ltr' }`.
 */
const choice = <Name extends string>(name: Name, ids: string[], own?: Own) =>
    attribute(name, PropertyType.Enum, { enumItems: ids.map(id => ({ id })), ...own });

/**
 * A default here isn't a value that the style sets: a new style still has `undefined` as its own
 * `color`. Devices fall back to these defaults after the parents, dashboards don't. `font` has
 * none, so a device style without one anywhere is reported by the check. The widths are text
 * because they may hold several numbers, such as '2 4'.
 */
export const styleAttributes = [
    attribute('font', PropertyType.ObjectReference, { referencedObjectCollectionPath: 'fonts', ...forDevices }),
    text('fontFamily', forDashboards),
    text('fontSize', forDashboards),
    text('fontWeight', forDashboards),
    text('fontStyle', forDashboards),
    choice('alignHorizontal', ['left', 'center', 'right'], { defaultValue: 'center' }),
    choice('alignVertical', ['top', 'center', 'bottom'], { defaultValue: 'center' }),
    choice('direction', ['ltr', 'rtl', 'initial', 'inherit'], { defaultValue: 'ltr', ...forDashboards }),
    color('color', { defaultValue: '#000000' }),
    color('backgroundColor', { defaultValue: '#ffffff', propertyMenu: backgroundColorPropertyMenu }),
    attribute('backgroundImage', PropertyType.ObjectReference, { referencedObjectCollectionPath: 'bitmaps', ...notForLite }),
    color('activeColor', { defaultValue: '#ffffff' }),
    color('activeBackgroundColor', { defaultValue: '#000000' }),
    color('focusColor', { defaultValue: '#ffffff', ...notForLite }),
    color('focusBackgroundColor', { defaultValue: '#000000', ...notForLite }),
    text('borderSize', { defaultValue: '0' }),
    text('borderRadius', { defaultValue: '0', ...notForLite }),
    color('borderColor', { defaultValue: '#000000' }),
    text('borderStyle', forDashboards),
    text('padding', { defaultValue: '0' }),
    // Devices of today leave no room around widgets.
    text('margin', { defaultValue: '0', disabled: (object: QelObject) => isDashboardProject(object) || isV3OrNewerProject(object) }),
    attribute('opacity', PropertyType.Number, { defaultValue: 255, ...notForLite }),
    text('boxShadow', forDashboards),
    attribute('blink', PropertyType.Boolean, { defaultValue: false })
];

/**
 * Grows with the list above; there is no second place to add a name.
 */
export type StyleAttribute = (typeof styleAttributes)[number]['name'];

/**
 * `satisfies` makes a renamed or misspelt entry fail to compile, but a colour that is missing here
 * goes unnoticed and is then never checked. The names matter beyond this list: the check tells
 * state colours by their beginning, "active" or "focus".
 */
export const COLOR_ATTRIBUTES = [
    'color',
    'backgroundColor',
    'activeColor',
    'activeBackgroundColor',
    'focusColor',
    'focusBackgroundColor',
    'borderColor'
] as const satisfies readonly StyleAttribute[];

/**
 * The name must stay equal to the field that the style check and "Create New Style" read.
 */
export const dynamicCssProperty = makeExpressionProperty({ name: 'dynamicCSS', displayName: 'Dynamic CSS', propertyGridGroup: 'style', ...forDashboards }, 'string');

/**
 * Stands in the property list of `ConditionalStyle`, whose check reads the field of this name.
 */
export const conditionalStyleConditionProperty = makeExpressionProperty({ name: 'condition' }, 'boolean');
