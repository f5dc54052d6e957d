/*
 * A button for the sort direction of a list. It keeps no state: it shows the direction it is given
 * and reports the next one, so the caller has to store that and pass it back.
 */
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { draw } from '../../../ui/browser/icon/named-icons.tsx';
import type { SortDirection } from '../trees/tree-rows.ts';

const arrows = (up: string, down: string) =>
    draw(
        <>
            <path d="M8 19V5M4.5 8.5 8 5l3.5 3.5" opacity={up} />
            <path d="M16 5v14M12.5 15.5 16 19l3.5-3.5" opacity={down} />
        </>
    );

/**
 * The next fields form a ring, from asc to desc to none and back to asc. A further direction needs
 * an entry here and a place in the ring.
 */
const ORDERS = {
    asc: { next: 'desc', icon: arrows('1', '0.25'), title: 'Sorted A to Z' },
    desc: { next: 'none', icon: arrows('0.25', '1'), title: 'Sorted Z to A' },
    none: { next: 'asc', icon: arrows('1', '1'), title: 'Not sorted' }
} as const;

interface SortControlProps {
    direction: SortDirection;
    onDirectionChanged: (direction: SortDirection) => void;
}

/** Goes from one order to the next. */
export function SortControl({ direction, onDirectionChanged }: SortControlProps) {
    const { next, icon, title } = ORDERS[direction];
    return <IconAction icon={icon} iconSize={16} title={title} selected={direction !== 'none'} onClick={() => onDirectionChanged(next)} />;
}
