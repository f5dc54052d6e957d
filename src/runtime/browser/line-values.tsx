/*
 * Puts a label at the target end of each connection line whose input holds a value in the given
 * flow state. Each label is an observer of its own and reads its value itself, so that one changed
 * value needn't redraw the whole list.
 */
import { observer } from 'mobx-react-lite';
import { getValueLabel } from '../../flow/common/types/value-checks.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import type { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import { getId } from '../../project/common/model/object-tree.ts';
import type { FlowState } from '../common/flow-state.ts';
import './lines.css';

/** What waits at the end of each line: the value that has arrived last and isn't used yet. */
export const LineValues = observer(function LineValues({ flow, flowState }: { flow: Flow; flowState: FlowState }) {
    return flow.connectionLines.map(line => <LineValue key={getId(line)} line={line} flowState={flowState} />);
});

const LineValue = observer(function LineValue({ line, flowState }: { line: ConnectionLine; flowState: FlowState }) {
    const { targetComponent, input, isValidTarget } = line;
    const value = targetComponent && flowState.getInputValue(targetComponent, input);
    // At a sequence input null is a mere signal with nothing to read, so it gets no label. At
    // other inputs null is a value and is shown.
    if (value === undefined || (value === null && isValidTarget?.isSequenceInput)) return null;
    const { x, y } = line.targetPosition;
    // An empty label would leave nothing to see, so "object" takes its place.
    const text = getValueLabel(flowState.projectStore.project!, value, isValidTarget?.type ?? 'any') || 'object';
    return (
        <span className="line-value" style={{ left: x, top: y }} title={text}>
            {text}
        </span>
    );
});
