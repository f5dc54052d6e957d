/*
 * Keeps a catalogue of what LVGL steps can do and gives each entry a class of its own.
 * `registerAction` adds a definition to the list and builds a subclass of `LVGLActionType` with
 * properties made from that definition. When JSON is read, `getClass` picks the subclass by the
 * name in `action`, so the registrations have to come before it. A name without a registration
 * gets the base class, which has no definition and shows the bare name. Labels, summaries and
 * expressions are worked out from the definition, looked up by name when it is needed.
 */
import { providedFunction } from '../../../base/common/provided.ts';
import { humanize } from '../../../base/common/text.ts';
import type { BuildAssets } from '../../../pages/common/build/image-writer.ts';
import { makeAssignableExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { isExpression, makeLvglExpressionProperty } from '../properties/lvgl-expression-property.ts';
import { getStylePropertyName, lvglPropertiesMap } from '../styles/catalog.ts';
import { type ActionPropertyType, getLiteralInfo, getLiteralExpression, getValueTypeFromActionPropertyType } from './action-properties.ts';
import { followChange } from './change-action.ts';
import { checkAction } from './check-action.ts';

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
    /**
     * Merged into the subclass's default value before the `…Type` entries, so a default can't
     * replace the type `literal` that a property starts with.
     */
    defaults: { [property: string]: unknown };
    helpText: string;
    /** In place of "Property=value, …", what stands behind the name where the action is folded. It gets the values by their names. */
    summarize?: (values: Readonly<Record<string, string>>) => string;
    /** It rotates or scales an image. */
    turnsImages?: boolean;
    /** Why a project can't have the action. */
    disabled?: (project: Project) => string | false;
}

/** Lets the user choose one of the actions; nothing when he cancels. */
export const [selectLvglAction, provideLvglActionDialog] = providedFunction<(project: Project) => Promise<LVGLActionDefinition | undefined>>(async () => undefined);

/** In the order in which the dialog offers them. */
export const actionDefinitions: LVGLActionDefinition[] = [];
/**
 * By the action's name. `registerAction` fills it along with `actionDefinitions`, and `newItem`
 * relies on that when it takes the class of a chosen definition without checking for it.
 */
const actionClasses = new Map<string, QelObjectClass>();
export const findActionDefinition = (name: string): LVGLActionDefinition | undefined => actionDefinitions.find(definition => definition.name === name);
export const findActionDefinitionById = (id: number): LVGLActionDefinition | undefined => actionDefinitions.find(definition => definition.id === id);

/**
 * A definition without `disabled` is offered. Any non-empty reason takes the action out; `false`
 * and an empty string leave it in.
 */
export const getOfferedActions = (project: Project): LVGLActionDefinition[] => actionDefinitions.filter(({ disabled }) => !disabled?.(project));

/** "Change to Previous Screen". */
export const getActionDisplayName = ({ name }: LVGLActionDefinition): string =>
    humanize(name).replace(/\b[a-z]\w*/g, word => (word === 'to' ? word : word[0]!.toUpperCase() + word.slice(1)));

/**
 * The properties are made at registration, so TypeScript doesn't know them as members of the
 * class.
 */
const fieldOf = (action: QelObject, name: string) => (action as unknown as Record<string, unknown>)[name];

/** One of the things that a step of a flow does, one after the other. */
export class LVGLActionType extends QelObject {
    /**
     * `declare` gives only the type. A real field could be defined anew as undefined after the
     * base constructor has run.
     */
    declare action: string;

    get definition(): LVGLActionDefinition | undefined {
        return findActionDefinition(this.action);
    }

    /** What the engine evaluates for a property, and where it stores a result. */
    getExpression(assets: BuildAssets, { name, type, isAssignable }: LVGLActionPropertyDefinition): string {
        // A target for a result and an expression go out as they were typed, with an empty string
        // for a missing value. Only a literal has to be turned into an expression according to its
        // type.
        const value = fieldOf(this, name);
        if (isAssignable || isExpression(this, name)) return value === undefined || value === null ? '' : String(value);
        return getLiteralExpression(assets, this, name, type);
    }

    /** "panel1 Start=0 End=100": what stands behind the name. */
    get details(): string {
        const { definition } = this;
        if (!definition) return '';
        // `summarize` gets the same display texts as the plain list: ON or OFF, braces around
        // expressions, names of style properties. Its answer stands even when it is an empty
        // string, since `??` passes on only for null and undefined.
        const values = Object.fromEntries(definition.properties.map(property => [property.name, this.textOf(property)]));
        return (
            definition.summarize?.(values) ??
            definition.properties.map(({ name, isAssignable }) => `${humanize(name)}${isAssignable ? ' → ' : '='}${values[name]}`).join(', ')
        );
    }

    get summary(): string {
        const { definition, details } = this;
        // The no-break space keeps the name and the start of the details on one line.
        return definition ? `${getActionDisplayName(definition)}\u00a0${details}` : this.action;
    }

    /**
     * Order matters: booleans are told first, then expressions get braces, and only a literal is
     * looked up as a style property. So true gives `ON`, the expression `count + 1` gives `{count
     * + 1}`, the literal 100 gives `100`, and null gives an empty text.
     */
    private textOf({ name, type, isAssignable }: LVGLActionPropertyDefinition): string {
        const value = fieldOf(this, name);
        if (typeof value === 'boolean') return value ? 'ON' : 'OFF';
        const text = String(value ?? '');
        if (isAssignable || isExpression(this, name)) return `{${text}}`;
        if (type !== 'style-property') return text;
        const info = lvglPropertiesMap.get(text);
        return info ? getStylePropertyName(info) : '<unknown>';
    }

    static override classInfo: ClassInfo<LVGLActionType> = makeClassInfo({
        properties: [{ name: 'action', type: PropertyType.Enum, enumItems: () => actionDefinitions.map(({ name }) => ({ id: name })), hideInPropertyGrid: true }],
        defaultValue: { action: '' },
        getClass: (_store, json) => {
            // The JSON itself is changed, before the lookup below, so that the class and the
            // stored name agree.
            if (json.action === 'ObjectSetX') json.action = 'objSetX';
            return actionClasses.get(json.action as string) ?? LVGLActionType;
        },
        label: action => (action.definition ? getActionDisplayName(action.definition) : action.action),
        // A folded action shows its details too; an open one has just the label.
        listLabel: (action, isCollapsed) => (isCollapsed ? action.summary : LVGLActionType.classInfo.label!(action)),
        newItem: async list => {
            const store = getProjectStore(list);
            const definition = await selectLvglAction(store.project!);
            if (!definition) return undefined;
            const { name: action } = definition;
            // `action` comes after the defaults and is the name that `getClass` goes by, which is
            // why the base class can be given here.
            return createObject(store, { ...actionClasses.get(action)!.classInfo.defaultValue, action }, LVGLActionType);
        },
        updateObjectValueHook: followChange,
        check: checkAction
    });
}
registerClass('LVGLActionType', LVGLActionType);

/**
 * A result has a single property, the place to store it. An input has several, because the user
 * can switch between a literal and an expression; the editor of the literal is asked for with the
 * action at hand, so it can depend on the action's other values.
 */
function makeProperties({ name, type, isAssignable, helpText }: LVGLActionPropertyDefinition): PropertyInfo[] {
    const expressionType = getValueTypeFromActionPropertyType(type);
    if (isAssignable) return [makeAssignableExpressionProperty({ name, displayName: `Store ${name} into`, formText: helpText }, expressionType)];
    const properties = makeLvglExpressionProperty(name, expressionType, 'input', ['literal', 'expression'], { literal: action => getLiteralInfo(type, action) });
    return [...properties];
}

/** Called by the catalog while it loads. */
export function registerAction(definition: LVGLActionDefinition): void {
    const { id, name, properties, defaults } = definition;
    // Names lead to classes and numbers to the engine's actions, so both must be unique. The check
    // comes before the first change, and a refused definition leaves the catalogue as it was.
    if (actionDefinitions.some(other => other.name === name || other.id === id)) throw new Error(`duplicate LVGL action ${name} or number ${id}`);
    actionDefinitions.push(definition);
    // An input `start` gives the entry `startType: 'literal'`. Results have no such entry, as they
    // are treated as assignable whatever their type says.
    const types = properties.filter(({ isAssignable }) => !isAssignable).map(property => [`${property.name}Type`, 'literal']);
    const className = `LVGLAction_${name}`;
    // An anonymous class takes its name from the key it is assigned to, so for `objSetX` the class
    // is really called `LVGLAction_objSetX`.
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
