import { Page } from '../../../../pages/common/pages/page.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { QelNode } from '../../../../project/common/model/object-tree.ts';
import { TreeAdapter } from '../../trees/tree-adapter.ts';
import type { FlowTabState } from '../flow-tab-state.ts';

const trees = new WeakMap<FlowTabState, TreeAdapter>();

const isShown = (object: QelNode): boolean => (Array.isArray(object) ? object.some(isShown) : object instanceof Widget);

/** The widgets of a page, one inside the other. Whoever shows them has the same branches open, and the canvas's selection. */
export function getPageTree(tabState: FlowTabState): TreeAdapter {
    const { flow } = tabState;
    let tree = trees.get(tabState);
    if (!tree) {
        tree = new TreeAdapter({
            root: flow.components,
            filter: isShown,
            collapsable: true,
            hideRootItem: flow instanceof Page && flow.lvglScreenWidget !== undefined,
            sharedSelection: { get: () => tabState.selectedObjects, set: objects => tabState.selectObjects(objects) }
        });
        trees.set(tabState, tree);
    }
    return tree;
}
