import { getParent, getPropertyInfo } from '../../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Component } from '../components/component.ts';
import type { Point } from '../drawing/transform.ts';

/** So far from its original a copy stands in sight. */
export const BESIDE: Point = { x: 20, y: 20 };

/** What was pasted where its originals stand would cover them. */
export function uncoverOthers(pasted: readonly Component[]): void {
    if (pasted.length) moveComponents(pasted, besideOthers(pasted, { x: 0, y: 0 }));
}

/** The nearest way behind this one by which the components cover no others, such as copies that were pasted before. */
export function besideOthers(components: readonly Component[], { x, y }: Point): Point {
    const [first] = components;
    const list = getParent(first!);
    const moving = new Set(components);
    const others = Array.isArray(list) ? (list as Component[]).filter(other => !moving.has(other)) : [];
    const isFree = () => {
        const { left, top } = first!.getPlaceBeside({ x, y });
        return !others.some(other => other.left === left && other.top === top);
    };
    while (!isFree()) [x, y] = [x + BESIDE.x, y + BESIDE.y];
    return { x, y };
}

export function moveComponents(components: readonly Component[], offset: Point): void {
    if (offset.x === 0 && offset.y === 0) return;
    for (const component of components) if (!isPlacedByList(component)) getProjectStore(component).updateObject<Component>(component, component.getPlaceBeside(offset));
}

/** The branches of a select widget fill it. */
function isPlacedByList(component: Component): boolean {
    const list = getParent(component);
    return !Array.isArray(list) || getPropertyInfo(list)?.interceptAddObject !== undefined;
}
