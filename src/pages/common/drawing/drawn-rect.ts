import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Component } from '../components/component.ts';
import { isInDockingContainer } from '../widgets/widget-parent.ts';

/** Where a component is on the page. Tabs of docking containers fill the place that the user gives them. */
export function getDrawnRect(component: Component): ObjectRect {
    const { geometry } = component;
    if (geometry && isInDockingContainer(component)) {
        const { left, top, width, height } = geometry;
        return { left, top, width, height };
    }
    const { x, y } = component.absolutePositionPoint;
    return { left: x, top: y, width: component.componentWidth, height: component.componentHeight };
}
