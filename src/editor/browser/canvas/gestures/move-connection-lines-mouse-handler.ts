/*
 * Picks up lines at one connector and attaches their loose ends to another. The press settles
 * which lines these are and selects them, then the base class tracks the pointer and offers
 * connectors to `canJoin`. Until `join` runs, the lines keep their old ends in the project.
 */
import { ConnectionLine } from '../../../../pages/common/flows/connection-line.ts';
import { getLinesFrom, getLinesTo } from '../../../../pages/common/flows/line-ends.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { Connector } from '../flow-document.ts';
import { ConnectionLineMouseHandler, type LineEnd, type LineSide } from './connection-line-mouse-handler.tsx';

/** Takes the lines of a connector to another one: the selected ones, where all selected lines end there, and otherwise all. */
export class MoveConnectionLinesMouseHandler extends ConnectionLineMouseHandler {
    #lines: readonly ConnectionLine[] = [];

    constructor(
        private readonly connector: Connector,
        side: LineSide
    ) {
        super(side);
    }

    override down(context: EditorFlowContext, event: DragPointer): void {
        super.down(context, event);
        const { component, name } = this.connector;
        // The name has to match as well as the component, whose other connectors can have lines of
        // their own.
        const isHere = (line: ConnectionLine) =>
            this.looseSide === 'source' ? line.source === component.objID && line.output === name : line.target === component.objID && line.input === name;
        const selected = context.viewState.selectedObjects.filter(object => object instanceof ConnectionLine);
        const lines = this.looseSide === 'source' ? getLinesFrom(component) : getLinesTo(component);
        // A single selected line that ends elsewhere is enough to take all lines of the connector
        // instead. The length is checked because `every` holds for an empty selection too.
        this.#lines = selected.length && selected.every(isHere) ? selected : lines.filter(isHere);
        context.viewState.selectObjects(this.#lines);
    }

    protected get fixedEnds(): readonly LineEnd[] {
        return this.#lines.map(({ sourcePosition, sourceRect, targetPosition, targetRect }) =>
            this.looseSide === 'source' ? { point: targetPosition, rect: targetRect } : { point: sourcePosition, rect: sourceRect }
        );
    }

    protected canJoin(_context: EditorFlowContext, { component, name }: Connector): boolean {
        // The connector the lines came from doesn't count, so letting go there leaves them as they
        // are.
        return component !== this.connector.component || name !== this.connector.name;
    }

    protected join({ document, projectStore, viewState }: EditorFlowContext, connector: Connector): void {
        const { component, name } = connector;
        projectStore.undoManager.inGroup(() => {
            for (const line of this.#lines) {
                const { sourceComponent, targetComponent, output, input } = line;
                // The two ends as they would be after the move. If the component at the fixed end
                // isn't found, that end is undefined, the search for an equal line is skipped and
                // the line is simply updated.
                const [source, target] =
                    this.looseSide === 'source'
                        ? [connector, targetComponent && { component: targetComponent, name: input }]
                        : [sourceComponent && { component: sourceComponent, name: output }, connector];
                // One that is there already needs no second.
                if (source && target && document.connectionExists(source, target)) projectStore.deleteObject(line);
                else projectStore.updateObject(line, this.looseSide === 'source' ? { source: component.objID, output: name } : { target: component.objID, input: name });
            }
        });
        // Clears the selection made by the press, which may hold lines that were just deleted.
        viewState.deselectAllObjects();
    }
}
