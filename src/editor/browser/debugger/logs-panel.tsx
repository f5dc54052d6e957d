/*
 * Lists the log of a run, filtered by type, and connects each entry to the place it came from.
 * Choosing an entry selects it in the logs, selects its flow in the runtime, and then shows its
 * objects in the editor. The filter lives in the UI state of the session, so it outlasts this
 * panel being closed.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { LogItem, LogItemType } from '../../../runtime/common/logs/log-items.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { SelectField } from '../../../ui/browser/property/fields.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { DebuggerPanel } from './debugger-panel.tsx';

/**
 * The Record type asks for a name for every log type, so a new type doesn't compile without one.
 * The order here is also the order of the choices in the filter.
 */
const NAMES: Record<LogItemType, string> = { fatal: 'Fatal', error: 'Error', warning: 'Warning', info: 'Info', debug: 'Debug', scpi: 'SCPI' };

/** What has happened in a run, the newest first. */
export const LogsPanel = observer(function LogsPanel({ runtime }: { runtime: RuntimeBase }) {
    const { uiState, navigationStore } = useEditorSession();
    const { logs } = runtime;
    const filter = uiState.logsPanelFilter;
    const shown = filter === 'all' ? logs.logs : logs.logs.filter(({ type }) => type === filter);
    const select = (item: LogItem) => {
        runInAction(() => {
            logs.selectedLogItem = item;
            // Set even when the item has no flow, which clears the former selection. The watch
            // panel reads its values from this flow.
            runtime.selectedFlowState = item.flowState;
        });
        const { connectionLine: line, component, flowState } = item;
        // A line is shown together with its two ends. `findSelectedComponent` of the watch panel
        // recognises such a selection of three and takes the target.
        const objects = line ? [line.sourceComponent, line, line.targetComponent] : [component];
        // Missing objects are left out. If nothing remains, the flow of the item is shown instead,
        // and an item without a flow leaves the editor as it is.
        const found = objects.filter(object => object !== undefined);
        if (found.length > 0) navigationStore.showObjects(found);
        else if (flowState) navigationStore.showObjects([flowState.flow]);
    };
    const controls = (
        <>
            <span className="debugger-panel-title">
                Filter:{' '}
                <SelectField label="Filter" value={filter} onChange={type => runInAction(() => (uiState.logsPanelFilter = type as LogItemType))} style={{ width: 96 }}>
                    <option value="all">All</option>
                    {Object.entries(NAMES).map(([type, name]) => (
                        <option key={type} value={type}>
                            {name}
                        </option>
                    ))}
                </SelectField>
            </span>
            <IconAction icon="material:delete" iconSize={18} title="Clear logs" onClick={logs.clear} />
        </>
    );
    // The newest entry stands last in the logs, so the rows are reversed. `map` has made a new
    // array by then, which leaves the order of the logs themselves untouched.
    return (
        <DebuggerPanel controls={controls}>
            <List
                label="Logs"
                empty={filter === 'all' ? 'What flows do and say is listed here.' : 'Nothing of this kind has happened.'}
                nodes={shown.map(item => ({ id: item.id, selected: item === logs.selectedLogItem, item })).reverse()}
                renderNode={({ item }) => <LogRow item={item} />}
                selectNode={({ item }) => select(item)}
            />
        </DebuggerPanel>
    );
});

/**
 * An observer of its own, so a change in one item renders one row. An item without a flow leaves
 * the index empty.
 */
const LogRow = observer(function LogRow({ item }: { item: LogItem }) {
    return (
        <div className={`log-row log-${item.type}`}>
            <time>{item.date.toLocaleTimeString()}</time>
            <i>{item.flowState?.flowStateIndex}</i>
            <span title={item.label}>{item.label}</span>
        </div>
    );
});
