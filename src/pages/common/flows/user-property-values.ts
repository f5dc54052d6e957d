import { checkAssignableExpression, checkExpression, type OnWarning } from '../../../flow/common/expression/expression.ts';
import { translateType } from '../../../flow/common/types/types-of-imports.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { QelValueObject } from '../../../project/common/model/value-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getComponent } from '../components/component-around.ts';
import '../components/component-class-info.ts';
import { expressionBuilder } from '../components/expression-builder.ts';
import { makeAssignableExpressionProperty, makeExpressionProperty } from '../components/expression-properties.ts';
import type { Flow } from './flow.ts';
import type { UserProperty } from './user-property.ts';

declare module '../../../project/common/model/class-info.ts' {
    interface ClassInfo<T> {
        /** The page that a user widget shows, or the action that a component calls: its user properties are this one's parameters. */
        getReferencedFlow?(object: T): Flow | undefined;
    }
}

/** The page or action that the component around the object shows or calls. */
export function getReferencedFlow(object: QelNode): Flow | undefined {
    for (let node: QelNode | undefined = object; node; node = getParent(node)) {
        const flow = Array.isArray(node) ? undefined : getClassInfo(node).getReferencedFlow?.(node);
        if (flow) return flow;
    }
    return undefined;
}

const userPropertiesSeenBy = (object: QelNode): readonly UserProperty[] => getReferencedFlow(object)?.userProperties ?? [];

/** As the project of the caller names it. */
const typeSeenBy = (object: QelObject, userProperty: UserProperty): string =>
    translateType(userProperty.type, getProject(userProperty), getProject(object));

const pathOf = ({ id }: UserProperty) => `values.${id}`;

/** How the value of a user property is edited by a caller. The expression may name what the context object sees. */
export function getPropertyInfoForUserProperty(userProperty: UserProperty, context: QelObject): PropertyInfo {
    const { id, label, assignable, description } = userProperty;
    const make = assignable ? makeAssignableExpressionProperty : makeExpressionProperty;
    const options = { title: 'Expression Builder', assignableExpression: assignable };
    return make(
        {
            name: id,
            displayName: label,
            formText: description,
            propertyGridGroup: 'specific',
            onSelect: (_values, propertyInfo, params) => expressionBuilder(context, propertyInfo, options, params)
        },
        typeSeenBy(context, userProperty)
    );
}

/** Expressions for the user properties of what a component shows or calls, by the ids of these. */
export class UserPropertyValues extends QelObject {
    declare values: Record<string, string>;

    /** Each value by itself, so that messages and searches can point at it. */
    get valueObjects(): QelValueObject[] {
        const present = userPropertiesSeenBy(this).filter(({ id }) => id in this.values);
        return present.map(userProperty => makeValueObject(this, userProperty));
    }

    /** Forgets the values of user properties that are no longer there. */
    removeUnusedPropertyValues(): void {
        const ids = new Set(userPropertiesSeenBy(this).map(({ id }) => id));
        const values = Object.fromEntries(Object.entries(this.values).filter(([id]) => ids.has(id)));
        getProjectStore(this).updateObject<UserPropertyValues>(this, { values });
    }

    static override classInfo: ClassInfo<UserPropertyValues> = makeClassInfo({
        label: () => 'User Properties',
        defaultValue: { values: {} },
        properties: [{ name: 'values', type: PropertyType.Any, visitProperty: ({ valueObjects }) => valueObjects }],
        beforeLoadHook: (_values, json) => {
            json.values ??= {};
        },
        getPropertyDisplayName: (object, key) => userPropertiesSeenBy(object).find(userProperty => pathOf(userProperty) === key)?.label ?? key,
        check: checkValues
    });
}
registerClass('UserPropertyValues', UserPropertyValues);

export const userPropertyValuesProperty: PropertyInfo & { name: 'userPropertyValues' } = {
    name: 'userPropertyValues',
    type: PropertyType.Object,
    typeClass: UserPropertyValues,
    propertyGridGroup: 'specific',
    propertyGridFullRowComponent: 'user-property-values',
    enumerable: false,
    disabled: hasNotFlowSupport
};

const VALUE_NAME = 'userPropertyValues.';
/** Whether a property of a component is the value for a user property of what it shows or calls. */
export const isUserPropertyValue = ({ name }: PropertyInfo): boolean => name.startsWith(VALUE_NAME);

/** The engine evaluates each value as a property of the component. */
export function getAdditionalFlowPropertiesForUserProperties(component: QelObject): PropertyInfo[] {
    return userPropertiesSeenBy(component).map(userProperty => {
        const make = userProperty.assignable ? makeAssignableExpressionProperty : makeExpressionProperty;
        return make({ name: VALUE_NAME + pathOf(userProperty) }, typeSeenBy(component, userProperty));
    });
}

function makeValueObject(object: UserPropertyValues, userProperty: UserProperty): QelValueObject {
    const propertyInfo = { ...getPropertyInfoForUserProperty(userProperty, object), name: pathOf(userProperty) };
    return QelValueObject.create(object, propertyInfo, object.values[userProperty.id]);
}

function checkValues(object: UserPropertyValues, messages: Message[]): void {
    const component = getComponent(object) ?? object;
    for (const userProperty of userPropertiesSeenBy(object)) {
        const { id, label, assignable } = userProperty;
        const report = (text: string, type = MessageType.ERROR) => void messages.push(new Message(type, `${label}: ${text}`, makeValueObject(object, userProperty)));
        const warn: OnWarning = ({ message }) => report(message, MessageType.WARNING);
        const text = object.values[id];
        if (!text) {
            report('not set');
            continue;
        }
        try {
            if (assignable) checkAssignableExpression(component, text, warn);
            else checkExpression(component, text, warn, typeSeenBy(object, userProperty));
        } catch (error) {
            report(`invalid ${assignable ? 'assignable ' : ''}expression (${(error as Error).message})`);
        }
    }
}
