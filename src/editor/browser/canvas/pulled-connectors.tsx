import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ComponentInputSpan, ComponentOutputSpan } from '../../../pages/browser/views/connector-spans.tsx';
import { getInputDisplayName, getOutputDisplayName } from '../../../pages/common/components/connectors.ts';
import type { ConnectorGeometry } from '../../../pages/common/components/component-geometry.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { getObjectBoundingRect } from './object-rects.ts';

/** Stands in the selection; the hit test finds the connector by it. */
export const PULLED_CONNECTOR = 'Brivon_FlowEditorSelection_Connector';

/** How far beside the frame, in pixels. */
const DISTANCE = 10;
/** A handle covers what is nearer to its middle than this, in pixels. */
const REACH = 8;

interface Props {
    flowContext: EditorFlowContext;
    /** The frame of the selected widget, and the middles of its handles, in pixels. */
    box: ObjectRect;
    handles: readonly Point[];
    scale: number;
}

/** The connectors that lie under the handles of the selected widget can be seen and taken beside its frame. */
export const PulledConnectors = observer(function PulledConnectors({ flowContext, box, handles, scale }: Props) {
    const [widget] = flowContext.viewState.selectedObjects;
    if (flowContext.frontFace || !(widget instanceof Widget) || !widget.geometry) return null;
    const { inputs, outputs } = widget.geometry;
    const { left, top } = getObjectBoundingRect(widget);
    const pull = (connector: ConnectorGeometry | undefined, side: 'of-input' | 'of-output', name: string, view: ReactNode) => {
        if (!connector) return null;
        const { rect } = connector;
        const middle = { x: (left + rect.left + rect.width / 2) * scale, y: (top + rect.top + rect.height / 2) * scale };
        if (!handles.some(handle => Math.abs(handle.x - middle.x) < REACH && Math.abs(handle.y - middle.y) < REACH)) return null;
        const x = side === 'of-input' ? box.left - DISTANCE : box.left + box.width + DISTANCE;
        return (
            <span key={side + name} className={`${PULLED_CONNECTOR} ${side}`} style={{ left: Math.round(x), top: Math.round(middle.y) }}>
                {view}
            </span>
        );
    };
    return (
        <>
            {widget.inputs.map(input =>
                pull(inputs[input.name], 'of-input', input.name, <ComponentInputSpan name={input.name} title={getInputDisplayName(widget, input, true)} />)
            )}
            {widget.outputs.map(output =>
                pull(outputs[output.name], 'of-output', output.name, <ComponentOutputSpan name={output.name} title={getOutputDisplayName(widget, output, true)} />)
            )}
        </>
    );
});
