import { type RefObject, useEffect } from 'react';
import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import type { History } from '../model/history.ts';

/** "Delete" and "Select All" of the menu act on the list that the user works in. */
export function useHistoryCommands(list: RefObject<HTMLElement | null>, history: History): void {
    useEffect(() => {
        const whenUsed = (act: () => void) => () => {
            if (isUsed(list.current) && !history.appStore.selectHistoryItemsSpecification) act();
        };
        const release = [
            onWindowCommand('delete', whenUsed(() => void history.deleteSelectedHistoryItems())),
            onWindowCommand('select-all', whenUsed(() => history.selection.selectItems(history.items.slice())))
        ];
        return () => release.forEach(each => each());
    }, [list, history]);
}

/** It has the focus or, while nothing has, it's the one that is shown. */
function isUsed(list: HTMLElement | null): boolean {
    const focused = document.activeElement;
    return list !== null && list.clientHeight > 0 && (focused === document.body || list.contains(focused));
}
