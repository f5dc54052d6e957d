import { type RefObject, useEffect } from 'react';
import { clamp } from '../../../base/common/numbers.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { FlowTabState } from './flow-tab-state.ts';

const SMALLEST = 0.005;
const LARGEST = 16;

/** Lets the wheel and the pointer move the view and select components. */
export function usePointer(element: RefObject<HTMLElement | null>, tabState: FlowTabState, projectStore: ProjectStore): void {
    useEffect(() => {
        const canvas = element.current!;
        const onWheel = (event: WheelEvent) => {
            event.preventDefault();
            const { transform } = tabState;
            if (event.ctrlKey || event.metaKey)
                transform.zoomAt({ x: event.clientX, y: event.clientY }, clamp(transform.scale * 2 ** (-event.deltaY * 0.002), SMALLEST, LARGEST));
            else transform.translateBy(event.shiftKey ? { x: -event.deltaY, y: 0 } : { x: -event.deltaX, y: -event.deltaY });
        };
        const onPointerDown = (event: PointerEvent) => {
            const id = (event.target as Element).closest<HTMLElement>('[data-qel-flow-object-id]:not(.Brivon_Page)')?.dataset.qelFlowObjectId;
            const object = id ? projectStore.getObjectFromObjectId(id) : undefined;
            tabState.selectObjects(object instanceof QelObject ? [object] : []);
        };
        canvas.addEventListener('wheel', onWheel, { passive: false });
        canvas.addEventListener('pointerdown', onPointerDown);
        return () => {
            canvas.removeEventListener('wheel', onWheel);
            canvas.removeEventListener('pointerdown', onPointerDown);
        };
    }, [element, tabState, projectStore]);
}
