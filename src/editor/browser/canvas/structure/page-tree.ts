import { ActionComponent } from '../../../../pages/common/components/action-component.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { getClassInfo, type QelNode } from '../../../../project/common/model/object-tree.ts';
import { TreeAdapter, type TreeOptions } from '../../trees/tree-adapter.ts';
import type { FlowTabState } from '../flow-tab-state.ts';

/** One tree for each canvas: whoever shows it has the same branches open, and the canvas's selection. */
function keepTrees(isListed: (object: QelNode) => boolean, optionsOf?: (tabState: FlowTabState) => Partial<TreeOptions>) {
    const trees = new WeakMap<FlowTabState, TreeAdapter>();
    const isShown = (object: QelNode): boolean => (Array.isArray(object) ? object.some(isShown) : isListed(object));
    return (tabState: FlowTabState): TreeAdapter => {
        let tree = trees.get(tabState);
        if (!tree) {
            tree = new TreeAdapter({
                root: tabState.flow.components,
                filter: isShown,
                collapsable: true,
                sharedSelection: { get: () => tabState.selectedObjects, set: objects => tabState.selectObjects(objects) },
                ...optionsOf?.(tabState)
            });
            trees.set(tabState, tree);
        }
        return tree;
    };
}

/** The widgets of a page, one inside the other. */
export const getPageTree = keepTrees(
    object => object instanceof Widget,
    ({ flow }) => ({ hideRootItem: flow instanceof Page && flow.lvglScreenWidget !== undefined })
);

/** The steps of a flow, without its comments. */
export const getActionsTree = keepTrees(object => object instanceof ActionComponent && getClassInfo(object).isFlowExecutableComponent !== false);
