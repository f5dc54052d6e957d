/*
 * Builds the map that goes with an image from the numbers, plans and lists the build has gathered.
 * `finishMap` makes an entry for each flow out of its components' plans, and takes constants, JSON
 * values and types straight from their stores. Paths and plans are fixed at once, while most
 * fields of a flow entry wait until they are first read. It has to run after the image is written,
 * when the numbers have been given out.
 */
import { getObjectTable } from '../../../lvgl-widgets/common/names/object-table.ts';
import { getHumanReadableObjectPath } from '../../../project/common/model/labels.ts';
import { rawElements } from '../../../project/common/model/object-list.ts';
import { getKey, getParentNotObservable, type QelNode } from '../../../project/common/model/object-tree.ts';
import { getPathThroughImports } from '../../../project/common/project/path-through-imports.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { Assets } from './asset-collector.ts';
import type { AssetMap, ComponentEntry, FlowEntry } from './asset-map.ts';
import type { ComponentPlan } from './component-plan.ts';
import type { FlowNumbers } from './flow-numbers.ts';

/** The map of a build whose image has been written. */
export function finishMap(assets: Assets): AssetMap {
    const { project, lists, constants, typesStore, componentTypeIds } = assets;
    const { displayWidth = 0, displayHeight = 0 } = project.settings.general;
    // Array.from also visits the holes of a sparse list, which `map` would skip, so that a gap
    // becomes null and each flow stays at its index.
    const flows = Array.from(lists.flows, flow => (flow ? makeFlowEntry(assets, assets.getFlowNumbers(flow)) : null));
    // An action without a flow has a negative index here and is filtered out below.
    const actions = (partsOf(project).actions ?? []).map(action => [action.name, assets.getFlowIndex(action)] as const);
    // Reading `path` and `flowIndex` for the index of flows works out these two fields of every
    // entry right away. The other fields stay pending.
    return {
        flows,
        flowIndexes: Object.fromEntries(flows.flatMap(flow => (flow ? [[flow.path, flow.flowIndex]] : []))),
        actionFlowIndexes: Object.fromEntries(actions.filter(([, index]) => index >= 0)),
        jsonValues: constants.jsonValues,
        constants: constants.constants,
        globalVariables: lists.globalVariables.map((variable, index) => ({ index, name: variable.fullName, type: assets.variables.getType(variable) })),
        dashboardComponentTypeToNameMap: componentTypeIds.typeToNameMap,
        types: typesStore.types,
        typeIndexes: typesStore.typeIndexes,
        displayWidth,
        displayHeight,
        bitmaps: lists.bitmaps.map(({ name }) => name ?? ''),
        ...(project.projectTypeTraits.isLVGL && numberLvglObjects(assets))
    };
}

/**
 * The number of an object is its place among the identifiers of the screens.
 */
function numberLvglObjects(assets: Assets): Pick<AssetMap, 'lvglWidgetIndexes' | 'lvglWidgetGeneratedIdentifiers'> {
    const { screens, generatedIdentifiers } = getObjectTable(assets, assets.project);
    return {
        lvglWidgetIndexes: Object.fromEntries(screens.identifiers.map((identifier, index) => [identifier, index])),
        lvglWidgetGeneratedIdentifiers: generatedIdentifiers
    };
}

function makeFlowEntry(assets: Assets, numbers: FlowNumbers): FlowEntry {
    const { flow, index: flowIndex, components, widgetDataItems, widgetActions } = numbers;
    // The document may change before somebody looks.
    const { project } = assets;
    // The path of the flow starts that of each component: the third element of a list with the key
    // "components" gets the flow's path followed by "/components/2".
    const flowPath = getPathThroughImports(project, flow);
    const pathsInFlow = new PathsInside(flow);
    const paths = components.map(({ component }) => `${flowPath}/${pathsInFlow.get(component)}`);
    // `components`, `paths` and `plans` run in parallel: one position means the same component in
    // all three, and is also its index in the flow.
    const plans = components.map(component => assets.getPlan(component));
    return whenAsked<FlowEntry>({
        flowIndex: () => flowIndex,
        path: () => flowPath,
        readablePath: () => getHumanReadableObjectPath(flow),
        components: () =>
            plans.map((plan, index) => makeComponentEntry(plan, paths[index]!, () => getHumanReadableObjectPath(components[index]!.component))),
        // If two components had the same path, the later index would win.
        componentIndexes: () => Object.fromEntries(paths.map((path, index) => [path, index])),
        componentInputs: () =>
            plans.flatMap(({ index: componentIndex, inputs }) =>
                inputs.map(({ name, type, index }) => ({ inputIndex: index, componentIndex, inputName: name, inputType: type }))
            ),
        // The index is the place in the joined list of user properties and local variables, not a
        // count for each kind.
        localVariables: () => flow.userPropertiesAndLocalVariables.map(({ name }, index) => ({ index, name })),
        widgetDataItems: () =>
            widgetDataItems.items.map(({ componentIndex, position }, widgetDataItemIndex) => ({
                widgetDataItemIndex,
                flowIndex,
                componentIndex,
                propertyValueIndex: position
            })),
        // An item of an event that calls an action has -1 as its component and the index of the
        // action's flow as `outputIndex`.
        widgetActions: () =>
            widgetActions.items.map(({ componentIndex, position }, widgetActionIndex) => ({
                widgetActionIndex,
                flowIndex,
                componentIndex,
                outputIndex: position
            }))
    });
}

/**
 * Inputs and outputs are numbered differently. An input's index counts through the whole flow, so
 * a component's first input may have 7, while outputs and properties count from 0 in each
 * component.
 */
function makeComponentEntry({ index, inputs, properties, outputs, listCount }: ComponentPlan, path: string, getReadablePath: () => string): ComponentEntry {
    const positionsOf = (named: readonly { name: string }[]) => Object.fromEntries(named.map(({ name }, position) => [name, position]));
    return {
        componentIndex: index,
        path,
        // Unlike the fields made by `whenAsked`, this one is worked out anew at each read. A
        // getter in an object literal is enumerable, so JSON.stringify writes it like any other
        // field.
        get readablePath() {
            return getReadablePath();
        },
        inputIndexes: Object.fromEntries(inputs.map(({ name, index: inputIndex }) => [name, inputIndex])),
        outputs: outputs.map(({ name, actionFlowIndex, valueTypeIndex, connectionLines }) => ({
            outputName: name,
            actionFlowIndex,
            valueTypeIndex,
            connectionLines: connectionLines.map(({ targetComponentIndex, targetInputIndex }) => ({ targetComponentIndex, targetInputIndex }))
        })),
        outputIndexes: positionsOf(outputs),
        properties: properties.map(({ valueTypeIndex, placeType }) => ({ valueTypeIndex, ...(placeType && { placeType }) })),
        propertyIndexes: positionsOf(properties),
        ...(listCount > 0 && { listCount })
    };
}

/** The paths of many objects inside one: what they have in common is worked out once. */
class PathsInside {
    /**
     * Holds lists and other nodes on the way as well as the ones asked for. Entries aren't
     * renewed, so an instance serves only while the document stays as it is.
     */
    private readonly paths = new Map<QelNode, string>();

    constructor(private readonly root: QelNode) {}

    /**
     * Climbs by recursion from the node to the root, so the node must lie inside the root. For the
     * third element of the root's list "components", the list gives "components", and then its
     * elements are stored as "components/0", "components/1" and so on.
     */
    get(node: QelNode): string {
        let path = this.paths.get(node);
        if (path === undefined) {
            const parent = getParentNotObservable(node)!;
            const place = parent === this.root ? '' : `${this.get(parent)}/`;
            // All elements at once: to look for each in its list takes longer the longer that is.
            if (Array.isArray(parent)) for (const [index, element] of rawElements(parent).entries()) this.paths.set(element, `${place}${index}`);
            else this.paths.set(node, `${place}${getKey(node) ?? ''}`);
            // Filled by either branch above; for an element of a list this relies on the list
            // really containing the node.
            path = this.paths.get(node)!;
        }
        return path;
    }
}

/** A record whose fields are worked out when they are first read: a run looks at the flows that it shows, and files have all. */
function whenAsked<T extends object>(fields: { [Key in keyof T]: () => T[Key] }): T {
    // The cast is true only after the loop has defined a getter for every key.
    const record = {} as T;
    for (const key of Object.keys(fields) as (keyof T)[])
        Object.defineProperty(record, key, {
            enumerable: true,
            configurable: true,
            // If the function throws, the getter stays in place and the next read tries again.
            get() {
                const value = fields[key]();
                // Replaces the getter with its result, which `configurable` above allows. The
                // value can't be assigned to afterwards, since `writable` defaults to false, and
                // the function isn't called again.
                Object.defineProperty(record, key, { value, enumerable: true });
                return value;
            }
        });
    return record;
}
