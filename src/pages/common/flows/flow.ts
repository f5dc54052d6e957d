/*
 * Holds a flow's components, lines, variables and groups, and offers the queries and edits that
 * the editor builds on them. Component kinds are found by filtering the flow's own list by class
 * id, so what stands inside widgets doesn't count there. Lines of a component come from the
 * lookups in line-ends.ts, not from a search through connectionLines. Edits go through the project
 * store or the delete command instead of writing to the objects. Several getters are cached by the
 * calls below the class.
 */
import { COMPONENT_TYPE_END_ACTION, COMPONENT_TYPE_INPUT_ACTION, COMPONENT_TYPE_OUTPUT_ACTION, COMPONENT_TYPE_START_ACTION } from '../../../flow/common/component-type-ids.ts';
import { NumberedNames } from '../../../flow/common/expression/expression-scope.ts';
import { Variable } from '../../../flow/common/variables/variable.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { isSubclassOf } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { deleteObjects } from '../../../project/common/undo/commands.ts';
import { ActionComponent } from '../components/action-component.ts';
import type { FlowAround } from '../components/component-around.ts';
import { Component } from '../components/component.ts';
import { ComponentGroup } from './component-group.ts';
import { ConnectionLine } from './connection-line.ts';
import { convertOldFlow } from './flow-conversions.ts';
import { flowObjectsToClipboardData } from './flow-fragment.ts';
import { getLinesAround, getLinesFrom, getLinesTo } from './line-ends.ts';
import { userPropertiesProperty, type UserProperty } from './user-property.ts';

/** Components and the lines between them: the program of a page, a user widget or a user action. */
export abstract class Flow extends QelObject implements FlowAround {
    /** Those that stand in the flow itself; widgets may hold others. */
    declare components: Component[];
    declare connectionLines: ConnectionLine[];
    declare localVariables: Variable[];
    /**
     * A group refers to its members by objID and doesn't contain them, so a component that goes
     * has to be taken out with removeComponentFromGroups.
     */
    declare componentGroups: ComponentGroup[];
    declare userProperties: UserProperty[];

    /** Where the components stand, in page coordinates. */
    abstract get rect(): ObjectRect;

    /** The list of the widgets that are in no other. Nothing: the flow has no screen beside its program. */
    get widgetPlace(): Component[] | undefined {
        // With undefined here, findPastePlaceInside refuses widgets; a subclass that returns a
        // list lets them in.
        return undefined;
    }

    get userPropertiesAndLocalVariables(): readonly (UserProperty | Variable)[] {
        return [...this.userProperties, ...this.localVariables];
    }

    /**
     * User properties and local variables share one set of names, so both go in.
     */
    get variableNames(): NumberedNames {
        return new NumberedNames(this.userPropertiesAndLocalVariables);
    }

    /** At any depth. */
    get actionComponents(): readonly ActionComponent[] {
        return [...visitObjects(this.components)].filter(object => object instanceof ActionComponent);
    }

    /**
     * The first in list order if there are several, undefined if there is none.
     */
    get startComponent(): Component | undefined {
        return this.componentsOfType(COMPONENT_TYPE_START_ACTION)[0];
    }

    get endComponent(): Component | undefined {
        return this.componentsOfType(COMPONENT_TYPE_END_ACTION)[0];
    }

    /** The parameters of the flow, in the order in which its callers see them. */
    get inputComponents(): readonly Component[] {
        // Sorting in place is harmless here, since componentsOfType returns a fresh array and the
        // flow's own list keeps its order.
        return this.componentsOfType(COMPONENT_TYPE_INPUT_ACTION).sort(byTop);
    }

    get outputComponents(): readonly Component[] {
        return this.componentsOfType(COMPONENT_TYPE_OUTPUT_ACTION).sort(byTop);
    }

    /** What stands in the flow as the user sees it. */
    get topComponents(): readonly Component[] {
        return this.components;
    }

    /** Whether the component stands in the flow itself, not in a widget. */
    isTopLevel(component: Component): boolean {
        // The parent of a listed object is the array that holds it, not the flow, hence the
        // comparison with the list.
        return getParent(component) === this.components;
    }

    /** The text that a clipboard holds of the objects: their components, the lines between them and their groups. */
    objectsToClipboardData(objects: readonly QelObject[]): string {
        return flowObjectsToClipboardData(this, objects);
    }

    /** Deletes every line that ends at the component or inside it. */
    deleteConnectionLines(component: Component): void {
        this.deleteConnectionLinesOfAll([component]);
    }

    /**
     * A line between two of the components is found from both, once as leaving and once as
     * entering; deleteLines drops the repeats.
     */
    deleteConnectionLinesOfAll(components: readonly Component[]): void {
        deleteLines(components.flatMap(getLinesAround));
    }

    /**
     * Looks at lines to the component itself; those that end at something inside it stay, unlike
     * in deleteConnectionLines.
     */
    deleteConnectionLinesToInput(component: Component, inputName: string): void {
        deleteLines(getLinesTo(component).filter(({ input }) => input === inputName));
    }

    deleteConnectionLinesFromOutput(component: Component, outputName: string): void {
        deleteLines(getLinesFrom(component).filter(({ output }) => output === outputName));
    }

    /**
     * Keeps the lines attached when an input gets another name: their target stays and just the
     * name of the input is replaced.
     */
    rerouteConnectionLinesInput(component: Component, oldName: string, newName: string): void {
        const store = getProjectStore(component);
        for (const line of getLinesTo(component)) if (line.input === oldName) store.updateObject(line, { input: newName });
    }

    rerouteConnectionLinesOutput(component: Component, oldName: string, newName: string): void {
        const store = getProjectStore(component);
        for (const line of getLinesFrom(component)) if (line.output === oldName) store.updateObject(line, { output: newName });
    }

    /** A group that loses its last member goes too. */
    removeComponentFromGroups(component: Component): void {
        const store = getProjectStore(component);
        // Loops over a copy, because deleting a group takes it out of componentGroups during the
        // loop. Removing a from the groups [a] and [a, b] deletes the first and leaves [b] in the
        // second.
        for (const group of [...this.componentGroups]) {
            if (!group.components.includes(component.objID)) continue;
            // A new array goes to the store; the group's present one isn't changed in place.
            const components = group.components.filter(id => id !== component.objID);
            if (components.length) store.updateObject(group, { components });
            else store.deleteObject(group);
        }
    }

    /**
     * Looks at direct members of the flow alone, whereas actionComponents goes to any depth.
     */
    private componentsOfType(type: number): Component[] {
        return this.components.filter(component => getClassInfo(component).flowComponentId === type);
    }

    /**
     * The empty list for userProperties comes from userPropertiesProperty itself, so defaultValue
     * leaves it out.
     */
    static override classInfo: ClassInfo<Flow> = makeClassInfo({
        isFlow: true,
        defaultValue: { components: [], connectionLines: [], localVariables: [], componentGroups: [] },
        properties: [
            { name: 'components', type: PropertyType.Array, typeClass: Component, hideInPropertyGrid: true },
            { name: 'connectionLines', type: PropertyType.Array, typeClass: ConnectionLine, hideInPropertyGrid: true },
            { name: 'localVariables', type: PropertyType.Array, typeClass: Variable, hideInPropertyGrid: true },
            { name: 'componentGroups', type: PropertyType.Array, typeClass: ComponentGroup, hideInPropertyGrid: true },
            userPropertiesProperty
        ],
        // Gets the raw JSON, before objects are made from it.
        beforeLoadHook: (_flow, json) => convertOldFlow(json),
        findPastePlaceInside: (flow, pastedClass) => {
            // widgetPlace merely decides whether a widget may be pasted; the list that receives it
            // is still components.
            if (pastedClass.isWidget && !flow.widgetPlace) return undefined;
            return isSubclassOf(pastedClass, Component.classInfo) ? flow.components : undefined;
        }
    });
}
// The getters are named by strings, so one that is renamed has to be renamed here too.
cacheGetters(Flow, ['userPropertiesAndLocalVariables', 'actionComponents', 'startComponent', 'endComponent', 'inputComponents', 'outputComponents']);
cacheGetters(Flow, ['variableNames'], { isKept: true });

/**
 * Tops of 40 and 10 give 30, which puts the second first. Components at the same height keep their
 * list order, as the sort is stable. The constant may stand below the class because it is read
 * when a getter runs, not while the class is defined.
 */
const byTop = (a: Component, b: Component) => a.top - b.top;

/**
 * Takes lists with repeats, such as a line from a component to itself, and hands each line over
 * once. With no lines the delete command isn't called at all.
 */
function deleteLines(lines: readonly ConnectionLine[]): void {
    if (lines.length) deleteObjects([...new Set(lines)]);
}
