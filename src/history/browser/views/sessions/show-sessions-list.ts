import { delay } from '../../../../base/common/delay.ts';
import { layoutModels } from '../../../../ui/browser/side-dock/layout-models.ts';
import { HISTORY_VIEW_SESSIONS_TAB_ID } from '../../../../ui/browser/side-dock/side-dock-layouts.ts';
import type { HistoryNavigation } from '../../model/history-owner.ts';

const PAUSE = 20;
const TURNS = 100;

/** Brings the sessions beside a history to the front, as soon as the history's view is there. */
export async function showSessionsList(navigation: Pick<HistoryNavigation, 'mainHistoryView'>): Promise<void> {
    for (let turn = 0; turn < TURNS; turn++) {
        const dock = navigation.mainHistoryView?.sideDock;
        if (dock) {
            if (!dock.isOpen) dock.toggleIsOpen();
            return layoutModels.selectTab(dock.layoutModel, HISTORY_VIEW_SESSIONS_TAB_ID);
        }
        await delay(PAUSE);
    }
}
