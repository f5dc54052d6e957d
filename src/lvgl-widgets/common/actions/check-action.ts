/*
 * Checks one action against its definition and adds what it finds to the list of messages it is
 * given. An unknown or disabled action ends the check at once. Otherwise the properties are taken
 * in turn: expressions and variables to store into go to the general property check, plain values
 * to `checkLiteral`, which picks a test by the property's type. References are looked up in the
 * project's collections, its enumerations or the widgets of the flow.
 */
import { getLvglStylePropCode, getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { getEnumMemberNames } from '../../../flow/common/types/project-value-types.ts';
import { getComponent } from '../../../pages/common/components/component-around.ts';
import { checkProperty } from '../../../pages/common/components/component-check.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotFoundMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { findAllReferencedObjects } from '../../../project/common/project/asset-checks.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { checkTurnedImage } from '../widgets/check-lvgl-widget.ts';
import { getLvglIdentifiers } from '../names/lvgl-identifiers.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { findGroupName, getStylePropertyName, lvglPropertiesMap } from '../styles/catalog.ts';
import { findStyleValueProblem } from '../styles/lvgl-styles-definition.ts';
import { COLLECTIONS, getStyleProperty, isWidgetOfType } from './action-properties.ts';
import type { LVGLActionPropertyDefinition, LVGLActionType } from './lvgl-action-type.ts';

/** Finds what an action can't do: values that aren't there, and names that lead nowhere. */
export function checkAction(action: LVGLActionType, messages: Message[]): void {
    const { definition } = action;
    // The file is from a newer version, or damaged: the flow would go on as if nothing had been asked for.
    if (!definition) return void messages.push(new Message(MessageType.ERROR, `Unknown action "${action.action}"`, action));
    // `disabled` answers with the reason as text; no function or no text means that the project
    // can use the action.
    const reason = definition.disabled?.(getProject(action));
    if (reason) return void messages.push(new Message(MessageType.ERROR, reason, action));
    if (definition.turnsImages) checkTurnedImage(action, undefined, messages);
    const component = getComponent(action);
    // The general property check needs the component around the action, so without one the
    // properties aren't looked at.
    if (!component) return;
    for (const property of definition.properties) {
        const { name, isAssignable } = property;
        // The `!` relies on the class having a property of the same name for each one in the
        // definition.
        const propertyInfo = getClassInfo(action).properties.find(info => info.name === name)!;
        if (isAssignable || isExpression(action, name)) checkProperty(component, messages, action, propertyInfo);
        else checkLiteral(action, property, messages);
    }
}

function checkLiteral(action: LVGLActionType, { name, type }: LVGLActionPropertyDefinition, messages: Message[]): void {
    const value = (action as unknown as Record<string, unknown>)[name];
    // An empty text is a valid text for a label, and for a style value the style's own check
    // decides. 0 and false pass the next line too, since it asks for `undefined`, `null` and the
    // empty text one by one.
    const mayBeEmpty = type === 'string' || type === 'style-value';
    if (value === undefined || value === null || (value === '' && !mayBeEmpty)) return void messages.push(propertyNotSetMessage(action, name));
    const text = String(value);
    const report = (problem: string | undefined) => problem && messages.push(propertyMessage(action, name, problem));
    // Gives `true` or, after adding the message, the new length of the list, which is truthy as
    // well. That is why the widget branch compares with `true`.
    const isFound = (found: boolean) => found || messages.push(propertyNotFoundMessage(action, name));
    if (type in COLLECTIONS) isFound(Boolean(findAllReferencedObjects(getProject(action), COLLECTIONS[type as keyof typeof COLLECTIONS], text)?.length));
    else if (type.startsWith('enum:')) isFound(getEnumMemberNames(getProject(action), type).includes(text));
    else if (type === 'style-property') report(findStylePropertyProblem(action, text));
    else if (type === 'style-value') report(findValueProblem(action, value));
    else if (type.startsWith('widget')) {
        // A name that nothing in the flow has gives no identifier, and the empty list then leads
        // to "not found".
        const { widgets } = getLvglIdentifiers(action).getIdentifierByName(getFlow(action), text) ?? { widgets: [] };
        if (isFound(widgets.length > 0) !== true) return;
        if (widgets.length > 1) report('Multiple widgets with the same name');
        else if (!isWidgetOfType(widgets[0]!, type)) report('Invalid widget type');
    }
}

function findValueProblem(action: LVGLActionType, value: unknown): string | undefined {
    const info = getStyleProperty(action);
    // Without a known style property there is nothing to hold the value against; the unknown name
    // is reported for `property` itself.
    return info && findStyleValueProblem(getProject(action), info, value);
}

function findStylePropertyProblem(action: LVGLActionType, name: string): string | undefined {
    const info = lvglPropertiesMap.get(name);
    if (!info) return `Unknown style property "${name}"`;
    // A property can be in the catalog and still have no code in the project's LVGL version, as
    // `pad_radial` in 8.4.0.
    if (getLvglStylePropCode(action, info.lvglStyleProp.code) !== undefined) return undefined;
    return `Style property "${findGroupName(info)} / ${getStylePropertyName(info)}" doesn't exist in LVGL version ${getLvglVersion(action)}`;
}
