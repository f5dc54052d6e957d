import { Icon } from '../icon/icon.tsx';
import { ownEvent } from '../list/own-event.ts';
import './tree.css';

/** Opens and closes a branch; without a handler it only keeps the room, so that labels line up. */
export function Triangle({ expanded, onClick }: { expanded: boolean; onClick: (() => void) | undefined }) {
    return (
        <span className="tree-triangle" data-expanded={expanded} onClick={onClick && ownEvent(onClick)}>
            {onClick && <Icon icon="material:keyboard_arrow_right" size={18} />}
        </span>
    );
}
