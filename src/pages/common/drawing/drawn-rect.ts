/*
 * Prefers the rectangle in rectInTab; without one, it builds the rectangle from the component's
 * absolute position and its own width and height.
 */
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Component } from '../components/component.ts';

/** Where a component is seen on the page. */
export function getDrawnRect(component: Component): ObjectRect {
    const { rectInTab } = component;
    if (rectInTab) return rectInTab;
    const { x, y } = component.absolutePositionPoint;
    return { left: x, top: y, width: component.componentWidth, height: component.componentHeight };
}
