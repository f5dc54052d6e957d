import { BoundingRectBuilder } from '../../../base/common/bounding-rect-builder.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { getDrawnRect } from '../../../pages/common/drawing/drawn-rect.ts';
import { ComponentGroup } from '../../../pages/common/flows/component-group.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** Where an object of a flow lies, in page coordinates. A line has a negative size where it runs back or up. */
export function getObjectBoundingRect(object: QelObject): ObjectRect {
    if (object instanceof Component) return getDrawnRect(object);
    if (object instanceof ConnectionLine) {
        const { sourcePosition: source, targetPosition: target } = object;
        return { left: source.x, top: source.y, width: target.x - source.x, height: target.y - source.y };
    }
    if (object instanceof ComponentGroup) return object.boundingRect;
    return object instanceof Flow ? object.rect : { left: 0, top: 0, width: 0, height: 0 };
}

/** What holds all of them but the lines; at the origin, with a size of 1, when there is nothing else. */
export function getBoundingRectOf(objects: readonly QelObject[]): ObjectRect {
    const bounds = new BoundingRectBuilder();
    for (const object of objects) if (!(object instanceof ConnectionLine)) bounds.addRect(getObjectBoundingRect(object));
    return bounds.getRect();
}
