import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { Assets } from './asset-collector.ts';
import type { AssetMap, FlowEntry } from './asset-map.ts';

/** The map of a build whose image has been written. */
export function finishMap(assets: Assets): AssetMap {
    const { project, map, lists, constants, typesStore, componentTypeIds } = assets;
    const { displayWidth = 0, displayHeight = 0 } = project.settings.general;
    const flows = Array.from(lists.flows, (flow, index) => (flow ? finishFlow(assets, map.flows[index]!) : null));
    const flowIndexes = Object.fromEntries(flows.flatMap(flow => (flow ? [[flow.path, flow.flowIndex]] : [])));
    const actions = partsOf(project).actions ?? [];
    return {
        flows,
        flowIndexes,
        actionFlowIndexes: Object.fromEntries(
            actions.flatMap(action => {
                const index = assets.getFlowIndex(action);
                return index < 0 ? [] : [[action.name, index]];
            })
        ),
        jsonValues: constants.jsonValues,
        constants: constants.constants,
        globalVariables: map.globalVariables,
        dashboardComponentTypeToNameMap: componentTypeIds.typeToNameMap,
        types: typesStore.types,
        typeIndexes: typesStore.typeIndexes,
        displayWidth,
        displayHeight,
        bitmaps: lists.bitmaps.map(({ name }) => name ?? '')
    };
}

function finishFlow(assets: Assets, entry: FlowEntry): FlowEntry {
    const { flowIndex } = entry;
    const { widgetDataItems, widgetActions } = assets.getFlowNumbers(assets.lists.flows[flowIndex]!);
    entry.componentIndexes = Object.fromEntries(entry.components.map(({ path, componentIndex }) => [path, componentIndex]));
    entry.widgetDataItems = widgetDataItems.items.map(({ componentIndex, position }, widgetDataItemIndex) => ({
        widgetDataItemIndex,
        flowIndex,
        componentIndex,
        propertyValueIndex: position
    }));
    entry.widgetActions = widgetActions.items.map(({ componentIndex, position }, widgetActionIndex) => ({
        widgetActionIndex,
        flowIndex,
        componentIndex,
        outputIndex: position
    }));
    return entry;
}
