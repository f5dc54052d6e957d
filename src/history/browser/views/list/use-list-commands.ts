import { type RefObject, useEffect, useRef } from 'react';
import { onWindowCommand } from '../../../../platform/browser/windows/window-commands.ts';

interface ListCommands {
    deleteItems: () => void;
    selectAll: () => void;
    /** The list is what its page is about: it's also meant while nothing has the focus. */
    isMain?: boolean;
}

/** "Delete" and "Select All" of the menu act on the list that the user works in. */
export function useListCommands(list: RefObject<HTMLElement | null>, commands: ListCommands): void {
    const latest = useRef(commands);
    latest.current = commands;
    useEffect(() => {
        const isMeant = () => {
            const { activeElement, body } = document;
            const isVisible = list.current !== null && list.current.clientHeight > 0 && !list.current.closest('[inert]');
            return isVisible && (list.current!.contains(activeElement) || (latest.current.isMain === true && activeElement === body));
        };
        const release = [
            onWindowCommand('delete', () => isMeant() && latest.current.deleteItems()),
            onWindowCommand('select-all', () => isMeant() && latest.current.selectAll())
        ];
        return () => release.forEach(each => each());
    }, [list]);
}
