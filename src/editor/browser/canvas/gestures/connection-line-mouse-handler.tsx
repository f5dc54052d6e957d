/*
 * Lets one end of some connection lines follow the pointer while their other ends stay fixed, and
 * draws these loose lines over the canvas. Each move looks for a connector under the pointer and
 * keeps it in `found` only if the subclass accepts it through `canJoin`. `render` reads `found`
 * and the loose point, which are observable, and the release passes the connector to `join` or,
 * without one, the last point to `dropInSpace`. Subclasses supply the fixed ends and make the
 * changes to the project.
 */
import { makeObservable, observableRef, runInAction } from 'mobx';
import { getInputDisplayName, getOutputDisplayName } from '../../../../pages/common/components/connectors.ts';
import { generateConnectionLinePath } from '../../../../pages/common/drawing/line-route.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import { SvgLabel } from '../../../../ui/browser/svg-label/svg-label.tsx';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { Connector } from '../flow-document.ts';
import type { HitTestResult } from '../hit-test.ts';
import { getObjectBoundingRect } from '../object-rects.ts';
import { Component } from '../../../../pages/common/components/component.ts';
import { MouseHandler } from './mouse-handler.ts';

/** Which end of a line: it leaves the source at an output, and enters the target at an input. */
export type LineSide = 'source' | 'target';

export const otherSide = (side: LineSide): LineSide => (side === 'source' ? 'target' : 'source');

/** From a connector to its name, in pixels. */
const NAME_DISTANCE = 12;

export interface LineEnd {
    point: Point;
    /** Of the component. */
    rect?: ObjectRect | undefined;
}

export function getConnectorEnd({ component, name }: Connector, side: LineSide): LineEnd {
    const rect = getObjectBoundingRect(component);
    // Positions of connectors count from the top left corner of the component: a rect at left 100
    // with an output at x 80 gives 180. Without geometry for this name the end falls on that
    // corner.
    const position = (side === 'source' ? component.geometry?.outputs : component.geometry?.inputs)?.[name]?.position ?? { x: 0, y: 0 };
    return { point: { x: rect.left + position.x, y: rect.top + position.y }, rect };
}

/** The connector under the pointer, if it is one for this end. */
export function getHitConnector(hit: HitTestResult | undefined, side: LineSide): Connector | undefined {
    const name = side === 'source' ? hit?.connectionOutput : hit?.connectionInput;
    // A name can only come from an existing `hit`, which is what the `!` relies on.
    return name && hit!.object instanceof Component ? { component: hit!.object, name } : undefined;
}

/** Lines of which one end follows the pointer, until it is let go over a connector that takes them. */
export abstract class ConnectionLineMouseHandler extends MouseHandler {
    override readonly cursor = 'crosshair';
    /** The connector that takes the loose end, if it were let go now. */
    protected found: Connector | undefined = undefined;
    /**
     * Stays undefined until the first move, so a press alone draws nothing.
     */
    private loosePoint: Point | undefined = undefined;

    constructor(protected readonly looseSide: LineSide) {
        super();
        // Tracked by reference: a change is noticed when a new connector or point is assigned, not
        // when something inside the old one changes.
        makeObservable<this, 'found' | 'loosePoint'>(this, { found: observableRef, loosePoint: observableRef });
    }

    protected abstract get fixedEnds(): readonly LineEnd[];
    protected abstract canJoin(context: EditorFlowContext, connector: Connector): boolean;
    protected abstract join(context: EditorFlowContext, connector: Connector): void;
    protected dropInSpace(_context: EditorFlowContext, _point: Point): void {}

    override move(context: EditorFlowContext, event: DragPointer): void {
        super.move(context, event);
        // Needs `super.move` to have run, since that sets `lastModelPoint` for this event.
        const connector = getHitConnector(context.document.objectFromPoint(this.lastModelPoint), this.looseSide);
        // One action for both, so that no observer sees the new connector with the old point.
        runInAction(() => {
            this.found = connector && this.canJoin(context, connector) ? connector : undefined;
            this.loosePoint = this.lastModelPoint;
        });
    }

    override up(context: EditorFlowContext, cancelled: boolean): void {
        if (cancelled) return;
        if (this.found) this.join(context, this.found);
        else this.dropInSpace(context, this.lastModelPoint);
    }

    /** Of several connectors side by side, only their names tell which is which. */
    private renderName({ component, name }: Connector, { x, y }: Point) {
        const isTarget = this.looseSide === 'target';
        const text = isTarget ? getInputDisplayName(component, name) : getOutputDisplayName(component, name);
        // The name of an input starts to the right of its connector, that of an output ends to the
        // left: at x 200 these are 212 and 188.
        const distance = isTarget ? NAME_DISTANCE : -NAME_DISTANCE;
        return <SvgLabel text={text} x={x + distance} y={y} horizontalAlignment={isTarget ? 'left' : 'right'} verticalAlignment="center" />;
    }

    override render({ viewState: { transform } }: EditorFlowContext) {
        if (!this.loosePoint) return null;
        // Over a connector that fits, the end jumps onto it and brings the rect of its component
        // into the route; elsewhere it has only the point.
        const loose = this.found ? getConnectorEnd(this.found, this.looseSide) : { point: this.loosePoint };
        // The paths are in page units. This is where the page's origin lies on the canvas, so
        // shifting by it and then scaling puts them in place.
        const { x, y } = transform.pageToOffsetPoint({ x: 0, y: 0 });
        const paths = this.fixedEnds.map(fixed => {
            const [source, target] = this.looseSide === 'source' ? [loose, fixed] : [fixed, loose];
            return generateConnectionLinePath(source.point, source.rect, target.point, target.rect).lineShape;
        });
        return (
            <svg className="loose-lines">
                <path
                    d={paths.join('')}
                    className={this.found && 'joined'}
                    transform={`translate(${x} ${y}) scale(${transform.scale})`}
                    vectorEffect="non-scaling-stroke"
                />
                {this.found && this.renderName(this.found, transform.pageToOffsetPoint(loose.point))}
            </svg>
        );
    }
}
