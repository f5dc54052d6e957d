import { humanize } from '../../../base/common/text.ts';
import type { BuildAssets } from '../../../pages/common/build/image-writer.ts';
import { makeAssignableExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { propertyNotFoundMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, type EnumItem, type Hook, makeClassInfo, makeDerivedClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { isExpression, makeLvglExpressionProperty } from '../properties/lvgl-expression-property.ts';
import { type ActionPropertyType, getLiteralInfo, getLiteralExpression, getValueTypeFromActionPropertyType } from './action-properties.ts';

export interface LVGLActionPropertyDefinition {
    name: string;
    type: ActionPropertyType;
    /** The action stores a result there. */
    isAssignable?: boolean;
    helpText: string;
}

/** Something that a flow can do with LVGL's objects. The engine knows it by its number, and gets the properties in this order. */
export interface LVGLActionDefinition {
    id: number;
    name: string;
    group: string;
    properties: LVGLActionPropertyDefinition[];
    defaults: { [property: string]: unknown };
    helpText: string;
}

/** In the order in which the dialog offers them. */
export const actionDefinitions: LVGLActionDefinition[] = [];
const actionClasses = new Map<string, QelObjectClass>();
export const findActionDefinition = (name: string): LVGLActionDefinition | undefined => actionDefinitions.find(definition => definition.name === name);
export const findActionDefinitionById = (id: number): LVGLActionDefinition | undefined => actionDefinitions.find(definition => definition.id === id);

/** "Change to Previous Screen". */
export const getActionDisplayName = ({ name }: LVGLActionDefinition): string =>
    humanize(name).replace(/\b[a-z]\w*/g, word => (word === 'to' ? word : word[0]!.toUpperCase() + word.slice(1)));

const fieldOf = (action: QelObject, name: string) => (action as unknown as Record<string, unknown>)[name];

/** One of the things that a step of a flow does, one after the other. */
export class LVGLActionType extends QelObject {
    declare action: string;

    get definition(): LVGLActionDefinition | undefined {
        return findActionDefinition(this.action);
    }

    /** What the engine evaluates for a property, and where it stores a result. */
    getExpression(assets: BuildAssets, { name, type, isAssignable }: LVGLActionPropertyDefinition): string {
        const value = fieldOf(this, name);
        if (isAssignable || isExpression(this, name)) return value === undefined || value === null ? '' : String(value);
        return getLiteralExpression(assets, this, name, type);
    }

    /** "Anim X object=panel1, start=0". */
    get summary(): string {
        const { definition } = this;
        if (!definition) return this.action;
        const texts = definition.properties.map(({ name, isAssignable }) => {
            const value = fieldOf(this, name);
            const text = typeof value === 'boolean' ? (value ? 'ON' : 'OFF') : String(value ?? '');
            return `${humanize(name)} ${isAssignable ? '→' : '='} ${isAssignable || isExpression(this, name) ? `{${text}}` : text}`;
        });
        return `${getActionDisplayName(definition)}\u00a0${texts.join(', ')}`;
    }

    static override classInfo: ClassInfo<LVGLActionType> = makeClassInfo({
        properties: [{ name: 'action', type: PropertyType.Enum, enumItems: () => actionDefinitions.map(({ name }) => ({ id: name })), hideInPropertyGrid: true }],
        defaultValue: { action: '' },
        getClass: (_store, json) => {
            if (json.action === 'ObjectSetX') json.action = 'objSetX';
            return actionClasses.get(json.action as string) ?? LVGLActionType;
        },
        label: action => (action.definition ? getActionDisplayName(action.definition) : action.action),
        listLabel: (action, isCollapsed) => (isCollapsed ? action.summary : LVGLActionType.classInfo.label!(action)),
        newItem: async list => {
            const store = getProjectStore(list);
            const enumItems = actionDefinitions.map(definition => ({ id: definition.name, label: `${definition.group}: ${getActionDisplayName(definition)}` }));
            const { values } = await showGenericDialog(store, {
                dialogDefinition: { title: 'Add a New LVGL Action', fields: [{ name: 'action', type: 'enum', enumItems }] },
                values: { action: enumItems[0]!.id },
                modal: true,
                backdrop: 'static'
            });
            const action = String(values.action);
            return createObject(store, { ...actionClasses.get(action)!.classInfo.defaultValue, action }, LVGLActionType);
        },
        check: (action, messages) => {
            for (const { name, type, isAssignable } of action.definition?.properties ?? []) {
                if (isAssignable || isExpression(action, name)) continue;
                const value = fieldOf(action, name);
                if (value === undefined || value === null || (value === '' && type !== 'string')) messages.push(propertyNotSetMessage(action, name));
                else if (type.startsWith('widget') || type.startsWith('enum:')) {
                    const enumItems = getLiteralInfo(type, action).enumItems as Hook<[object: QelObject], EnumItem[]>;
                    if (!enumItems(action).some(({ id }) => id === value)) messages.push(propertyNotFoundMessage(action, name));
                }
            }
        }
    });
}
registerClass('LVGLActionType', LVGLActionType);

function makeProperties({ name, type, isAssignable, helpText }: LVGLActionPropertyDefinition): PropertyInfo[] {
    const expressionType = getValueTypeFromActionPropertyType(type);
    if (isAssignable) return [makeAssignableExpressionProperty({ name, displayName: `Store ${name} into`, formText: helpText }, expressionType)];
    const properties = makeLvglExpressionProperty(name, expressionType, 'input', ['literal', 'expression'], { literal: action => getLiteralInfo(type, action) });
    return [...properties];
}

/** Called by the catalog while it loads. */
export function registerAction(definition: LVGLActionDefinition): void {
    const { id, name, properties, defaults } = definition;
    if (actionDefinitions.some(other => other.name === name || other.id === id)) throw new Error(`duplicate LVGL action ${name} or number ${id}`);
    actionDefinitions.push(definition);
    const types = properties.filter(({ isAssignable }) => !isAssignable).map(property => [`${property.name}Type`, 'literal']);
    const className = `LVGLAction_${name}`;
    const classes = {
        [className]: class extends LVGLActionType {
            static override classInfo: ClassInfo<LVGLActionType> = makeDerivedClassInfo(LVGLActionType.classInfo, {
                properties: properties.flatMap(makeProperties) as never,
                defaultValue: { action: name, ...defaults, ...Object.fromEntries(types) }
            });
        }
    };
    registerClass(className, classes[className]!);
    actionClasses.set(name, classes[className]!);
}
