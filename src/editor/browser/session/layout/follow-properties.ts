import { Actions, BorderNode, TabNode } from 'flexlayout-react';
import { reaction } from 'mobx';
import type { EditorSession } from '../editor-session.ts';
import { TABS } from './tabs.ts';

/** Where the user keeps the properties at the side of the window, they slide out while there is something to show. */
export function followProperties({ layoutModels, navigationStore }: EditorSession): () => void {
    return reaction(
        () => navigationStore.propertyGridObjects.length > 0,
        isWanted => {
            const model = layoutModels.rootEditor;
            const tab = model.getNodeById(TABS.PROPERTIES);
            // Selecting the shown tab of a border hides it.
            if (tab instanceof TabNode && tab.getParent() instanceof BorderNode && tab.isSelected() !== isWanted) model.doAction(Actions.selectTab(tab.getId()));
        }
    );
}
