/*
 * Shows the tasks waiting in the queue of a run, with the state of the run and its memory in the
 * title. Everything is read from the runtime, and choosing a row hands the task back to it. A
 * recorded run gets no controls and no state badge, as there is nothing to resume or step.
 */
import { observer } from 'mobx-react-lite';
import { getQueueTaskLabel } from '../../../runtime/common/logs/log-items.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { Badge } from '../../../ui/browser/badge/badge.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { DebuggerPanel } from './debugger-panel.tsx';
import { RunControls } from './run-controls.tsx';

/** The steps that wait for their turn, the next first. */
export const QueuePanel = observer(function QueuePanel({ runtime }: { runtime: RuntimeBase }) {
    const { queue, selectedQueueTask } = runtime;
    return (
        <DebuggerPanel title={<State runtime={runtime} />} controls={!runtime.isRecorded && <RunControls runtime={runtime} />}>
            <List
                label="Queue"
                empty={isHeld(runtime) ? 'Paused. Press F5 to go on.' : 'No step waits for its turn.'}
                nodes={queue.map(task => ({ id: task.id, label: getQueueTaskLabel(task), selected: task === selectedQueueTask, task }))}
                selectNode={({ task }) => runtime.selectQueueTask(task)}
            />
        </DebuggerPanel>
    );
});

/**
 * Being paused isn't enough: a run that has stopped or is a recording can't go on, so it is never
 * called paused here.
 */
const isHeld = ({ isPaused, isStopped, isRecorded }: RuntimeBase): boolean => isPaused && !isStopped && !isRecorded;

/** Whether it goes on by itself, and what it takes. */
const State = observer(function State({ runtime }: { runtime: RuntimeBase }) {
    // A stopped or recorded run has neither badge, only the memory text.
    return (
        <>
            {isHeld(runtime) ? <Badge isWarning>Paused</Badge> : !runtime.isStopped && !runtime.isRecorded && <Badge isGood>Running</Badge>}{' '}
            {getMemoryUsage(runtime)}
        </>
    );
});

function getMemoryUsage({ totalMemory: total, freeMemory, projectStore }: RuntimeBase): string {
    // Without a total there is nothing to show, and the percentage below would divide by zero.
    if (total === 0) return '';
    const used = total - freeMemory;
    if (projectStore.projectTypeTraits.isLVGL) return `Memory usage: ${used}`;
    // With a total of 1000 and 250 free, this gives "Memory usage: 750 of 1000 (75%)".
    return `Memory usage: ${used} of ${total} (${Math.round((100 * used) / total)}%)`;
}
