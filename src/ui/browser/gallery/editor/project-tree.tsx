/*
 * Shows a large project tree whose items are changed in place. The items array keeps its identity
 * for the life of the component, so every edit has to go through change, which raises the version
 * and so has the displayed rows worked out again. LevelRows gets that flat list and reports the
 * user's actions back; renaming, deleting and dropping then work on the items and on the
 * selection, which holds the item objects themselves.
 */
import { type DragEvent, type MouseEvent, useMemo, useRef, useState } from 'react';
import { Button } from '../../action/button.tsx';
import { Icon } from '../../icon/icon.tsx';
import { showContextMenu } from '../../menu/context-menu.tsx';
import type { DropPosition } from '../../list/drop-place.ts';
import { LevelRows, type LevelRowsHandle } from '../../tree/level-rows.tsx';

interface Item {
    id: number;
    name: string;
    /**
     * Must agree with the list that holds the item: siblings and holds find their way by it.
     * Undefined at the top level.
     */
    parent: Item | undefined;
    children: Item[];
    isOpen: boolean;
}

const DRAG_TYPE = 'application/gallery-item';

/** 200 pages with 99 widgets each. */
function makeItems(): Item[] {
    // Ids count up across pages and widgets alike, so they are unique in the whole tree: Page 1
    // gets 1, its widgets 2 to 100, and Page 2 gets 101.
    let id = 0;
    const make = (name: string, parent?: Item): Item => ({ id: ++id, name, parent, children: [], isOpen: false });
    return Array.from({ length: 200 }, (_, index) => {
        const page = make(`Page ${index + 1}`);
        page.children = Array.from({ length: 99 }, (_, at) => make(`${['Button', 'Label', 'Lamp'][at % 3]} ${at + 1}`, page));
        return page;
    });
}

/** The displayed items: those of open branches after their own. */
const displayed = (items: Item[]): Item[] => items.flatMap(item => [item, ...(item.isOpen ? displayed(item.children) : [])]);

/**
 * Climbs from the other item through its parents, so it is true for the item itself and for
 * whatever lies below it.
 */
const holds = (item: Item, other: Item | undefined): boolean => other !== undefined && (item === other || holds(item, other.parent));

/** 20,000 nodes that are selected, renamed, dragged and revealed, with a menu. */
export function ProjectTree() {
    const [items] = useState(makeItems);
    const [version, setVersion] = useState(0);
    const [selected, select] = useState<ReadonlySet<Item>>(new Set([items[1]!]));
    // The version isn't read in the callback, but without it the rows would stay as they were
    // after an edit, because items is still the same array.
    const rows = useMemo(() => displayed(items), [items, version]);
    const handle = useRef<LevelRowsHandle>(null);
    const change = (work: () => void) => {
        work();
        setVersion(version => version + 1);
    };
    const siblings = (item: Item) => item.parent?.children ?? items;
    const remove = () => change(() => selected.forEach(item => siblings(item).splice(siblings(item).indexOf(item), 1)));
    const openMenu = (item: Item, event: MouseEvent) =>
        showContextMenu(event, [{ text: 'Rename', shortcut: 'F2', onClick: () => handle.current!.rename(item.id) }, 'separator', { text: 'Delete', onClick: remove }]);
    // The order matters. Items leave their old lists first, while their parent still leads there,
    // and only then is the place counted. With pages A, B, C and A dropped after B, removal leaves
    // B, C; B is at 0, so A goes in at 1 and the result is B, A, C. An index taken before the
    // removal would be 2 and put A last.
    const drop = (target: Item | undefined, position: DropPosition) =>
        change(() => {
            const moved = [...selected];
            remove();
            const parent = position === 'inside' ? target : target?.parent;
            const list = parent?.children ?? items;
            const at = position === 'inside' || !target ? list.length : list.indexOf(target) + (position === 'after' ? 1 : 0);
            list.splice(at, 0, ...moved);
            for (const item of moved) item.parent = parent;
        });
    /** As if it were selected elsewhere, such as on a canvas. */
    const selectFar = () =>
        change(() => {
            // The branch has to be open, or the selected widget would have no row among those
            // displayed.
            items[149]!.isOpen = true;
            select(new Set([items[149]!.children[49]!]));
        });
    return (
        <div style={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
            <div style={{ padding: 4 }}>
                <Button size="small" onClick={selectFar}>
                    Select elsewhere
                </Button>
            </div>
            <div className="gallery-tree" style={{ flex: 1, overflow: 'auto' }}>
                <LevelRows
                    ref={handle}
                    label="Project"
                    rows={rows}
                    keyOf={item => item.id}
                    levelOf={item => (item.parent ? 1 : 0)}
                    isOpen={item => (item.children.length > 0 ? item.isOpen : undefined)}
                    isSelected={item => selected.has(item)}
                    textOf={item => item.name}
                    renderRow={item => (
                        <>
                            <Icon icon={item.parent ? 'material:widgets' : 'svg:page'} size={16} /> {item.name}
                        </>
                    )}
                    select={item => select(new Set([item]))}
                    selectAll={items => select(new Set(items))}
                    toggle={item => change(() => (item.isOpen = !item.isOpen))}
                    onContextMenu={openMenu}
                    rename={(item, name) => (siblings(item).some(each => each !== item && each.name === name) ? 'This name is taken.' : change(() => (item.name = name)))}
                    dragging={{
                        onDragStart: (item, event: DragEvent) => {
                            // Dragging a row outside the selection selects it alone; dragging a
                            // selected row takes the whole selection along, since drop moves
                            // whatever is selected.
                            if (!selected.has(item)) select(new Set([item]));
                            event.dataTransfer.setData(DRAG_TYPE, '');
                        },
                        // While a drag is under way a page can see the types of the data but not
                        // the data, so the type alone marks a drag from a tree. Refusing targets
                        // within the selection keeps an item from landing inside itself, and makes
                        // sure that drop still finds the target in its list after the removal.
                        // Only top-level items, or the tree as a whole, take something inside.
                        canDrop: (target, position, event) =>
                            event.dataTransfer.types.includes(DRAG_TYPE) &&
                            ![...selected].some(item => holds(item, target)) &&
                            (position === 'inside' ? !target?.parent : true),
                        onDrop: drop
                    }}
                />
            </div>
        </div>
    );
}
