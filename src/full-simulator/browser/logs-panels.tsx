/*
 * Shows two logs of the full simulator, that of the build and that of the running page's console,
 * both through one shared list. Each panel takes its log from the state of the project in the
 * current editor session, so whatever adds entries there makes the observers draw again. The list
 * cuts the entries into blocks by their ids and draws only blocks that have changed, which keeps a
 * long build log cheap. The build panel also starts, stops and cleans builds, and hands failures
 * of starting and cleaning to the toast helper.
 */
import { observer } from 'mobx-react-lite';
import { memo, type ReactNode, useLayoutEffect, useRef } from 'react';
import { useEditorSession } from '../../editor/browser/session/editor-session.ts';
import { IconAction, TextAction } from '../../ui/browser/action/actions.tsx';
import { classNames } from '../../ui/browser/class-names.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { canBuildSimulator, cleanAll, cleanBuildCache, startFullSimulator, stopFullSimulator } from './build-manager.ts';
import { getProjectState, type LogEntries, type LogEntry } from './build-state.ts';
import './logs-panels.css';

/** What building the simulator says, and the buttons that build it. */
export const DockerSimulatorLogsPanel = observer(function DockerSimulatorLogsPanel() {
    const { store } = useEditorSession();
    const state = getProjectState(store);
    // Turns a build manager function into a click handler: the store is filled in, and the promise
    // is dropped because tellFailure takes care of a rejection.
    const run = (work: typeof cleanAll) => () => void tellFailure(() => work(store));
    // These are drawn only while nothing is loading and a build is possible; during a build Stop
    // stands in their place. A running clean disables them but leaves them in sight.
    const tools = [
        { text: 'Build', icon: 'material:build', title: 'Build and start simulator', onClick: run(store => startFullSimulator(store, true)) },
        { text: 'Clean Build', icon: 'material:delete', title: 'Clean Build (remove build cache and rebuild)', onClick: run(cleanBuildCache) },
        { text: 'Clean All', icon: 'material:delete_sweep', title: 'Clean All (remove Docker volume and rebuild from scratch)', onClick: run(cleanAll) }
    ];
    return (
        <LogPanel label="Build Log" logs={state.logs}>
            {state.isLoading ? (
                <TextAction text="Stop" icon="material:stop" iconSize={16} title="Stop build" onClick={() => stopFullSimulator(store)} />
            ) : (
                canBuildSimulator() && tools.map(tool => <TextAction key={tool.text} {...tool} iconSize={16} enabled={!state.isCleaning} />)
            )}
        </LogPanel>
    );
});

/** What the simulator's page writes to its console. */
export const PreviewLogsPanel = observer(function PreviewLogsPanel() {
    const { previewLogs } = getProjectState(useEditorSession().store);
    return <LogPanel label="Console" logs={previewLogs} showsTypes empty="No logs yet." />;
});

interface LogPanelProps {
    label: string;
    logs: LogEntries<any>;
    /** Before each line. */
    showsTypes?: boolean;
    /**
     * Text for a log without entries; when left out, as in the build log, the list just stays
     * blank.
     */
    empty?: string;
    /** Buttons. */
    children?: ReactNode;
}

/** Lines drawn together: of a long log only the last ones change. */
const BLOCK = 100;

const LogPanel = observer(function LogPanel({ label, logs, showsTypes = false, empty, children }: LogPanelProps) {
    const { entries } = logs;
    const list = useRef<HTMLDivElement>(null);
    // The newest entry serves as the effect's trigger: a new line or a cleared log changes it and
    // scrolls to the end, while other redraws leave the reader's position alone.
    const last = entries.at(-1);
    // The list is laid out from its end, which is its beginning for whoever scrolls.
    useLayoutEffect(() => void list.current!.scrollTo({ top: 0, behavior: 'instant' }), [last]);
    const blocks = new Map<number, LogEntry[]>();
    for (const entry of entries) {
        // Blocks go by id, not by position, so that an entry stays in its block even if earlier
        // ones are gone: id 99 falls into block 0, id 100 into block 1.
        const block = Math.floor(entry.id / BLOCK);
        // The push gives the new length, at least 1, so the block is created only when the map has
        // none yet.
        if (!blocks.get(block)?.push(entry)) blocks.set(block, [entry]);
    }
    return (
        <div className="simulator-panel">
            <header className="simulator-log-head">
                {children}
                <IconAction className="simulator-log-clear" icon="material:clear_all" iconSize={16} title="Clear logs" onClick={() => logs.clear()} />
            </header>
            <div ref={list} className="simulator-log" role="log" aria-label={label} tabIndex={0}>
                <div>
                    {[...blocks].map(([block, lines]) => (
                        <Lines key={block} lines={lines} showsTypes={showsTypes} />
                    ))}
                    {entries.length === 0 && empty && <p>{empty}</p>}
                </div>
            </div>
        </div>
    );
});

/** What begins a step stands out; the commands of a step stay behind what it tells. */
const classOf = (message: string) => (message.startsWith('===') ? 'simulator-log-step' : message.startsWith('Running: ') && 'simulator-log-command');

/**
 * The lines arrive in a new array at each draw, so comparing the arrays themselves would never
 * save anything. Equal length and the same first entry count as unchanged, which relies on entries
 * being appended and not altered in place. With ids 0 to 249, a new entry 250 redraws block 2 and
 * leaves blocks 0 and 1 as they are.
 */
const Lines = memo(
    function Lines({ lines, showsTypes }: { lines: readonly LogEntry[]; showsTypes: boolean }) {
        return (
            <ul>
                {lines.map(({ id, message, type, timestamp }) => (
                    <li key={id} className={classNames(`simulator-log-${type}`, !showsTypes && classOf(message))}>
                        <time>{timestamp.toLocaleTimeString()}</time>
                        <span>{showsTypes ? `[${type.toUpperCase()}] ${message}` : message}</span>
                    </li>
                ))}
            </ul>
        );
    },
    (before, now) => before.lines.length === now.lines.length && before.lines[0] === now.lines[0]
);
