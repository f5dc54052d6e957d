import { observer } from 'mobx-react-lite';
import { getQueueTaskLabel } from '../../../runtime/common/logs/log-items.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { List } from '../../../ui/browser/list/list.tsx';
import { DebuggerPanel } from './debugger-panel.tsx';
import { RunControls } from './run-controls.tsx';

/** The steps that wait for their turn, the next first. */
export const QueuePanel = observer(function QueuePanel({ runtime }: { runtime: RuntimeBase }) {
    const { queue, selectedQueueTask } = runtime;
    return (
        <DebuggerPanel title={getMemoryUsage(runtime)} controls={!runtime.isRecorded && <RunControls runtime={runtime} />}>
            <List
                label="Queue"
                nodes={queue.map(task => ({ id: task.id, label: getQueueTaskLabel(task), selected: task === selectedQueueTask, task }))}
                selectNode={({ task }) => runtime.selectQueueTask(task)}
            />
        </DebuggerPanel>
    );
});

function getMemoryUsage({ totalMemory: total, freeMemory, projectStore }: RuntimeBase): string {
    if (total === 0) return '';
    const used = total - freeMemory;
    if (projectStore.projectTypeTraits.isLVGL) return `Memory usage: ${used}`;
    return `Memory usage: ${used} of ${total} (${Math.round((100 * used) / total)}%)`;
}
