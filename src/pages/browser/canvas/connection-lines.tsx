import { autorun, untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { getId } from '../../../project/common/model/object-tree.ts';
import { SvgLabel } from '../../../ui/browser/svg-label/svg-label.tsx';
import type { FlowContext } from '../../common/components/flow-context.ts';
import type { LineShape } from '../../common/drawing/line-route.ts';
import type { ConnectionLine } from '../../common/flows/connection-line.ts';
import { getLineOpacity } from '../../common/flows/find-line.ts';
import { isDeleted, useInPieces } from './draw-in-pieces.ts';
import './connection-lines.css';

interface Props {
    line: ConnectionLine;
    flowContext: FlowContext;
}

/** Lines are found by calculation, never by asking the page what is under the pointer: their elements take no events. */
export const ConnectionLineShape = observer(function ConnectionLineShape({ line, flowContext }: Props) {
    const { flowState, projectStore } = flowContext;
    const follow = useCallback((path: SVGPathElement) => followLine(path, line), [line]);

    const opacity = flowState ? 1 : getLineOpacity(line);
    if (opacity === 0) return null;
    const { description } = line;
    const own = { 'data-qel-flow-object-id': getId(line), opacity: opacity < 1 ? opacity : undefined };
    if (!description || !projectStore.uiStateStore?.showComponentDescriptions) return <path ref={follow} className="connection-line connection-line-path" {...own} />;
    return (
        <g className="connection-line" {...own}>
            <path ref={follow} className="connection-line-path" />
            <SvgLabel
                text={description}
                {...line.shape.center}
                horizontalAlignment="center"
                verticalAlignment="center"
                backgroundColor="#fff5c2"
                textColor="#212529"
                border={{ color: '#fff5c2' }}
            />
        </g>
    );
});

/** What its ends decide is written into the element of a line alone: whoever read it in the view would draw all anew that are moved. */
function followLine(path: SVGPathElement, line: ConnectionLine): () => void {
    return autorun(() => {
        if (isDeleted(line)) return;
        path.setAttribute('d', line.shape.lineShape);
        path.classList.toggle('seq', isSequence(line));
        path.classList.toggle('disabled', Boolean(line.disabled));
    });
}

const isSequence = ({ isValidTarget, targetComponent }: ConnectionLine): boolean =>
    isValidTarget?.isSequenceInput === true && targetComponent?.type !== 'OutputActionComponent';

/** All lines of a flow. They come when the components have been measured for the first time, or each would be drawn twice. */
export const ConnectionLines = observer(function ConnectionLines({ lines, flowContext }: { lines: readonly ConnectionLine[]; flowContext: FlowContext }) {
    const [areMeasured, setMeasured] = useState(() => untracked(() => lines.every(hasMeasuredEnds)));
    // Behind the measurement, which waits for the same moment, and still before the browser paints.
    useLayoutEffect(() => {
        if (!areMeasured) queueMicrotask(() => queueMicrotask(() => flushSync(() => setMeasured(true))));
    }, []);
    const shown = useInPieces(areMeasured ? lines : NO_LINES, { isReady: line => untracked(() => hasMeasuredEnds(line)) });
    return (
        <svg className="connection-lines">
            {shown.map(line => <ConnectionLineShape key={getId(line)} line={line} flowContext={flowContext} />)}
        </svg>
    );
});

const NO_LINES: readonly ConnectionLine[] = [];

const hasMeasuredEnds = ({ sourceComponent, targetComponent }: ConnectionLine) => Boolean(sourceComponent?.geometry && targetComponent?.geometry);

/** Lines enter components from the left, so all heads look to the right. */
export function headOf({ points }: LineShape): string {
    const { x, y } = points.at(-1)!;
    return `M${x - 4} ${y - 2}v4l5-2z`;
}
