import { type RefObject, useEffect } from 'react';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { Draggable } from '../../../ui/browser/drag/draggable.ts';
import type { FlowTabState } from './flow-tab-state.ts';
import { ViewWheel } from './view/view-wheel.ts';

/** For canvases on which nothing is changed: wheel and pointer move the view, a press selects, and a double click opens. */
export function usePointer(element: RefObject<HTMLElement | null>, tabState: FlowTabState, projectStore: ProjectStore): void {
    useEffect(() => {
        const canvas = element.current!;
        const wheel = new ViewWheel(canvas, () => tabState.transform);
        const onWheel = (event: WheelEvent) => wheel.turn(event);
        const select = (event: PointerEvent) => {
            const id = (event.target as Element).closest<HTMLElement>('[data-qel-flow-object-id]:not(.Brivon_Page)')?.dataset.qelFlowObjectId;
            const object = id ? projectStore.getObjectFromObjectId(id) : undefined;
            tabState.selectObjects(object ? [object] : []);
        };
        const draggable = new Draggable({
            onDragStart: event => {
                select(event);
                return { x: 0, y: 0 };
            },
            onDragMove: (_event, dx, dy, moved) => {
                tabState.transform.translateBy({ x: dx - moved.x, y: dy - moved.y });
                Object.assign(moved, { x: dx, y: dy });
            },
            onDraggableWheel: onWheel
        });
        const open = () => tabState.openSelection();
        draggable.attach(canvas);
        canvas.addEventListener('dblclick', open);
        canvas.addEventListener('wheel', onWheel, { passive: false });
        return () => {
            draggable.attach(null);
            canvas.removeEventListener('dblclick', open);
            canvas.removeEventListener('wheel', onWheel);
        };
    }, [element, tabState, projectStore]);
}
