import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { Connector } from '../flow-document.ts';
import { connectToNewComponent } from '../connect-to-new-component.ts';
import { ConnectionLineMouseHandler, getConnectorEnd, type LineEnd, type LineSide, otherSide } from './connection-line-mouse-handler.tsx';

/** In pixels: nearer to its connector a line was not meant to be drawn. */
const SHORTEST = 20;

/** Draws a line from an output, or backwards from an input. In empty space it asks for what shall be there. */
export class NewConnectionLineMouseHandler extends ConnectionLineMouseHandler {
    constructor(
        private readonly connector: Connector,
        private readonly side: LineSide
    ) {
        super(otherSide(side));
    }

    protected get fixedEnds(): readonly LineEnd[] {
        return [getConnectorEnd(this.connector, this.side)];
    }

    protected canJoin({ document }: EditorFlowContext, connector: Connector): boolean {
        return !document.connectionExists(...this.#ends(connector));
    }

    protected join({ document }: EditorFlowContext, connector: Connector): void {
        document.connect(...this.#ends(connector));
    }

    protected override dropInSpace(context: EditorFlowContext, point: Point): void {
        if (this.distance >= SHORTEST) void connectToNewComponent(context, this.connector, this.side, point);
    }

    #ends(connector: Connector): [Connector, Connector] {
        return this.side === 'source' ? [this.connector, connector] : [connector, this.connector];
    }
}
