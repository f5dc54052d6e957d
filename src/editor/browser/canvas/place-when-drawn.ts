import { when } from 'mobx';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { isStanding } from '../../../project/common/undo/refusals.ts';
import { setValues, UpdateCommand } from '../../../project/common/undo/update-command.ts';

/**
 * Puts new components where they belong when they have true rectangles. What answers their places, in what is around them, is told how far a
 * quick user has moved them meanwhile.
 */
export function placeWhenDrawn(components: readonly Component[], findPlaces: (moved: Point) => (component: Component) => Point): void {
    const [first] = components;
    const { left, top } = first!;
    void when(() => components.every(({ isRectKnown }) => isRectKnown)).then(() => {
        if (!components.every(isStanding)) return;
        const findPlace = findPlaces({ x: first!.left - left, y: first!.top - top });
        placeAdded(
            components.map(component => {
                const { x, y } = findPlace(component);
                return [component, component.fromRelativePosition(Math.round(x), Math.round(y))];
            })
        );
    });
}

type Place = Pick<Component, 'left' | 'top'>;

/** As a part of the step that has added them: undo and redo of what was done since then lead to these places, too. */
export function placeAdded(places: readonly (readonly [Component, Place])[]): void {
    const moved = places.filter(([component, { left, top }]) => left !== component.left || top !== component.top);
    if (!moved.length) return;
    const { undoManager } = getProjectStore(moved[0]![0]);
    const ways = new Map<QelObject, Place>(moved.map(([component, { left, top }]) => [component, { left: left - component.left, top: top - component.top }]));
    for (const command of undoManager.commands) {
        const way = command instanceof UpdateCommand && ways.get(command.object);
        if (way) command.shift(way);
    }
    undoManager.addToNewestStep(() => {
        for (const [component, { left, top }] of moved) setValues(component, { left, top });
    });
}
