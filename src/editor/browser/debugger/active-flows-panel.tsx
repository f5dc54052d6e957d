/*
 * Draws the flows of a run as a tree that is built anew from `runtime.flowStates` at each render.
 * A click writes the chosen flow to the runtime, and the highlighted row is read back from there,
 * so a selection made in another panel shows here too. Whether finished flows appear is kept in
 * the UI state of the session, not in this component.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { FlowState } from '../../../runtime/common/flow-state.ts';
import { getFlowStateLabel } from '../../../runtime/common/logs/log-items.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { Checkbox } from '../../../ui/browser/property/check-controls.tsx';
import { Tree, type TreeNode } from '../../../ui/browser/tree/tree.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { DebuggerPanel } from './debugger-panel.tsx';

interface FlowNode extends TreeNode {
    /**
     * Optional because the root row, which isn't shown, stands for no flow.
     */
    flowState?: FlowState;
}

/** What is called still deeper stands in one list. */
const MAX_LEVEL = 20;

/** The pages and actions that run, each below the one that has started it. */
export const ActiveFlowsPanel = observer(function ActiveFlowsPanel({ runtime }: { runtime: RuntimeBase }) {
    const { uiState } = useEditorSession();
    const showFinished = uiState.showFinishedFlowsInDebugger;
    // Calls itself for levels 0 to 19. At level 20 it takes all remaining flows from
    // `eachFlowState` as one flat list without children, which bounds the depth for flows that
    // call themselves. While finished flows are hidden, a finished one above that level takes what
    // is below it out of the tree too.
    const nodesOf = (flowStates: readonly FlowState[], level: number): FlowNode[] =>
        (level < MAX_LEVEL ? flowStates : [...runtime.eachFlowState(flowStates)])
            .filter(({ isFinished }) => showFinished || !isFinished)
            .map(flowState => ({
                id: flowState.id,
                label: getFlowStateLabel(flowState),
                className: classNames(flowState.isFinished && 'finished', flowState.error !== undefined && 'failed'),
                selected: flowState === runtime.selectedFlowState,
                expanded: true,
                children: level < MAX_LEVEL ? nodesOf(flowState.flowStates, level + 1) : [],
                flowState
            }));
    const select = ({ flowState }: FlowNode) => {
        runInAction(() => {
            // The selected log item is cleared in the same action, so observers never see the new
            // flow beside an old item.
            runtime.logs.selectedLogItem = undefined;
            runtime.selectedFlowState = flowState;
        });
        // Comes after the action, when the new selection is in place.
        runtime.showSelectedFlowState();
    };
    const show = (isShown: boolean) => runInAction(() => (uiState.showFinishedFlowsInDebugger = isShown));
    return (
        <DebuggerPanel controls={<Checkbox checked={showFinished} onChange={show}>Show finished flows</Checkbox>}>
            <Tree<FlowNode> label="Active Flows" empty="No page or action runs." rootNode={{ id: 'all', label: 'All', children: nodesOf(runtime.flowStates, 0) }} showOnlyChildren rowPadding={14} selectNode={select} />
        </DebuggerPanel>
    );
});
