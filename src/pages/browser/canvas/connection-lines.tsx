import { observer } from 'mobx-react-lite';
import { getId } from '../../../project/common/model/object-tree.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/drawing/flow-context.ts';
import { generateConnectionLinePath, type LineShape } from '../../common/drawing/line-route.ts';
import type { ConnectionLine } from '../../common/flows/connection-line.ts';
import './connection-lines.css';

interface Props {
    line: ConnectionLine;
    flowContext: FlowContext;
}

const rectOf = (component: Component | undefined) => {
    if (!component) return undefined;
    const { x, y } = component.absolutePositionPoint;
    const { width, height } = component.geometry ?? component;
    return { left: x, top: y, width, height };
};

/** Where the line runs, without a drag that is under way. */
export const getConnectionLineShape = (line: ConnectionLine): LineShape =>
    generateConnectionLinePath(line.sourcePosition, rectOf(line.sourceComponent), line.targetPosition, rectOf(line.targetComponent));

/** Lines are found by calculation, never by asking the page what is under the pointer: their elements take no events. */
export const ConnectionLineShape = observer(function ConnectionLineShape({ line, flowContext }: Props) {
    const { hiddenWidgetLines = 'dimmed', dimmedLinesOpacity = 20 } = getProject(line).settings.general;
    const isFaint = !flowContext.flowState && !line.isVisible;
    if (isFaint && hiddenWidgetLines === 'hidden') return null;
    const id = getId(line);
    const state = {
        seq: line.isValidTarget?.isSequenceInput,
        disabled: line.disabled,
        selected: flowContext.viewState.isObjectIdSelected(id)
    };
    const { lineShape } = getConnectionLineShape(line);
    return (
        <path
            d={lineShape}
            data-qel-flow-object-id={id}
            className={classNames('connection-line-path', state.seq && 'seq', state.disabled && 'disabled', state.selected && 'selected')}
            opacity={isFaint && hiddenWidgetLines === 'dimmed' ? Number(dimmedLinesOpacity) / 100 : undefined}
        />
    );
});
