import { autorun } from 'mobx';
import { BoundingRectBuilder } from '../../../../base/common/bounding-rect-builder.ts';
import { rectExpand } from '../../../../base/common/geometry.ts';
import { headOf } from '../../../../pages/browser/canvas/connection-lines.tsx';
import { Component } from '../../../../pages/common/components/component.ts';
import type { LineShape } from '../../../../pages/common/drawing/line-route.ts';
import type { SnapGuides } from '../../../../pages/common/drawing/snap-lines.ts';
import type { Point, Transform } from '../../../../pages/common/drawing/transform.ts';
import { ComponentGroup } from '../../../../pages/common/flows/component-group.ts';
import type { ConnectionLine } from '../../../../pages/common/flows/connection-line.ts';
import { getLinesAround } from '../../../../pages/common/flows/line-ends.ts';
import { getConnectionLineShape } from '../../../../pages/common/flows/line-shape.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getId } from '../../../../project/common/model/object-tree.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { FlowObject } from '../flow-tab-state.ts';
import { getBoundingRectOf } from '../object-rects.ts';
import { addSnapGuides, drawSnapGuides } from '../snapping/snap-guides.tsx';
import { prepareSheet } from '../view/sheet.ts';

/** Each element that moves by itself is a picture of its own, of which the browser can't keep any number. */
const MOST_PICTURES = 30;

/** How far the head of a line, or the width of a frame, reaches beyond its points. */
const HEAD = 8;

interface MovingLine {
    line: ConnectionLine;
    color: string;
    isSourceMoving: boolean;
    isTargetMoving: boolean;
}

/**
 * What is being dragged, while the project still has it at its old place. The elements are moved by animations, which cost no layout;
 * their lines are drawn on a sheet over the canvas, because a change in the great drawing of all lines is expensive. The page waits for
 * each new picture of the sheet, which is a third of what a drag costs it; lines in a small SVG, or elements moved by their style, cost more.
 */
export class MovingPicture {
    readonly #elements: HTMLElement[];
    readonly #animations: Animation[] = [];
    readonly #lines: MovingLine[];
    readonly #hidden: SVGElement[];
    readonly #sheet = document.createElement('canvas');
    readonly #stop: () => void;
    readonly #frameColor: string;

    /** `findGuides` answers those at which the objects stand now. */
    constructor(
        context: EditorFlowContext,
        container: HTMLElement,
        objects: readonly FlowObject[],
        private readonly findGuides: () => SnapGuides
    ) {
        this.#frameColor = getComputedStyle(container).getPropertyValue('--accent');
        const elements = new Map(
            Array.from(container.querySelectorAll<HTMLElement | SVGElement>('[data-qel-flow-object-id]'), element => [element.dataset.qelFlowObjectId!, element])
        );
        const components = objects.flatMap(object => (object instanceof ComponentGroup ? object.componentObjects : object instanceof Component ? [object] : []));
        this.#elements = components.map(component => elements.get(getId(component))).filter(element => element instanceof HTMLElement);
        const isFew = this.#elements.length <= MOST_PICTURES;
        for (const element of this.#elements) {
            if (isFew) element.style.willChange = 'transform';
            element.style.zIndex = '1';
        }

        const ids = new Set(components.flatMap(component => component.idsInside));
        const lines = context.frontFace ? [] : [...new Set(components.flatMap(getLinesAround))];
        const elementOf = (line: ConnectionLine) => elements.get(getId(line)) as SVGElement | undefined;
        this.#lines = lines
            .filter(elementOf)
            .map(line => ({
                line,
                color: getComputedStyle(elementOf(line)!.querySelector('path') ?? elementOf(line)!).stroke,
                isSourceMoving: ids.has(line.source),
                isTargetMoving: ids.has(line.target)
            }));
        this.#hidden = [...lines.map(elementOf).filter(element => element !== undefined), ...container.querySelectorAll<SVGElement>('.highlighted-lines')];
        for (const element of this.#hidden) element.style.visibility = 'hidden';

        this.#sheet.className = 'canvas-sheet';
        container.querySelector('.qel-canvas')!.after(this.#sheet);
        const show = () => {
            const { dragOffset = { x: 0, y: 0 } } = context.viewState;
            this.#moveElements(dragOffset);
            this.#draw(context, dragOffset);
        };
        // The pointer can move several times for each picture.
        this.#stop = autorun(show, { scheduler: run => void requestAnimationFrame(run) });
    }

    /** Puts everything back to where it was. The views draw it at its new place before the browser shows anything. */
    end(): void {
        this.#stop();
        this.#sheet.remove();
        for (const animation of this.#animations) animation.cancel();
        for (const element of this.#elements) {
            for (const name of ['will-change', 'z-index', 'translate']) element.style.removeProperty(name);
        }
        for (const element of this.#hidden) element.style.removeProperty('visibility');
    }

    #moveElements({ x, y }: Point): void {
        const translate = `${Math.round(x)}px ${Math.round(y)}px`;
        const frames = [{ translate }, { translate }];
        this.#elements.forEach((element, index) => {
            if (this.#elements.length > MOST_PICTURES) element.style.translate = translate;
            else if (this.#animations[index]) (this.#animations[index].effect as KeyframeEffect).setKeyframes(frames);
            else this.#animations[index] = element.animate(frames, { duration: 1e9, fill: 'both' });
        });
    }

    #draw({ viewState: { transform, selectedObjects } }: EditorFlowContext, offset: Point): void {
        const shapes = this.#lines.map(({ line, isSourceMoving, isTargetMoving }) =>
            getConnectionLineShape(line, { source: isSourceMoving ? offset : undefined, target: isTargetMoving ? offset : undefined })
        );
        const { left, top, width, height } = getBoundingRectOf(selectedObjects);
        const frame = transform.pageToOffsetRect({ left: left + offset.x, top: top + offset.y, width, height });
        const guides = this.findGuides();
        const drawing = prepareSheet(this.#sheet, transform.clientRect, findArea(shapes, frame, guides, transform));
        drawing.save();
        const { x, y } = transform.pageToOffsetPoint({ x: 0, y: 0 });
        drawing.translate(Math.round(x), Math.round(y));
        drawing.scale(transform.scale, transform.scale);
        this.#drawLines(drawing, shapes);
        drawing.restore();

        drawing.strokeStyle = this.#frameColor;
        drawing.lineWidth = 1.5;
        drawing.strokeRect(Math.round(frame.left) + 0.75, Math.round(frame.top) + 0.75, Math.round(frame.width) - 1.5, Math.round(frame.height) - 1.5);
        drawSnapGuides(drawing, guides);
    }

    #drawLines(drawing: CanvasRenderingContext2D, shapes: readonly LineShape[]): void {
        drawing.lineWidth = 1.2;
        drawing.lineCap = 'round';
        for (const [index, { line, color }] of this.#lines.entries()) {
            const shape = shapes[index]!;
            drawing.strokeStyle = drawing.fillStyle = color;
            drawing.setLineDash(line.disabled ? [5.5] : []);
            drawing.stroke(new Path2D(shape.lineShape));
            const head = new Path2D(headOf(shape));
            drawing.setLineDash([]);
            drawing.fill(head);
            drawing.stroke(head);
        }
    }
}

/** All that is drawn, in pixels of the canvas. */
function findArea(shapes: readonly LineShape[], frame: ObjectRect, guides: SnapGuides, { scale, pageToOffsetPoint }: Transform): ObjectRect {
    const area = new BoundingRectBuilder();
    for (const { points } of shapes) {
        for (const { x, y } of points.map(pageToOffsetPoint)) area.addPoint(x, y);
    }
    area.addRect(frame);
    addSnapGuides(area, guides);
    return rectExpand(area.getRect(), HEAD * Math.max(1, scale));
}
