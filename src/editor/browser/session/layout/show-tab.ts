import { Actions, BorderNode, DockLocation, type IJsonTabNode, type Model, type Node } from 'flexlayout-react';

/**
 * Adds a tab to a layout that lacks it, or removes it. It goes to the end of the border on that side, or beside the tab of that id;
 * where there is neither, to the end of the right border.
 */
export function showTab(model: Model, tab: IJsonTabNode & { id: string }, isWanted: boolean, place: string): void {
    if (isWanted === (model.getNodeById(tab.id) !== undefined)) return;
    if (!isWanted) {
        model.doAction(Actions.deleteTab(tab.id));
        return;
    }
    const target = findBorder(model, place) ?? model.getNodeById(place)?.getParent() ?? findBorder(model, 'right');
    if (target) model.doAction(Actions.addTab(tab, target.getId(), DockLocation.CENTER, -1, false));
}

function findBorder(model: Model, side: string): Node | undefined {
    let found: Node | undefined;
    model.visitNodes(node => {
        if (node instanceof BorderNode && node.getLocation().getName() === side) found = node;
    });
    return found;
}
