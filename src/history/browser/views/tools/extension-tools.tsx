/*
 * Draws the tools of the application's features and of the installed extensions in a history's
 * toolbar. Features push theirs into a list of the module; those of extensions are loaded by a
 * task of lowest priority after the first drawing and then kept as state. Each tool gets the store
 * and the current selection at every drawing.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { Priority, scheduleTask } from '../../../../base/common/task-scheduler.ts';
import { extensions, tryLoadExtensionCode } from '../../../../platform/browser/extensions/extensions.ts';
import type { Store } from '../../../../platform/common/database/store.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { ErrorBoundary } from '../../../../ui/browser/error-boundary.tsx';
import type { IconDescription } from '../../../../ui/browser/icon/icon.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import type { History } from '../../model/history.ts';
import type { HistoryItem } from '../../model/history-item.ts';

interface ToolContext {
    store: Store;
    selection: readonly HistoryItem[];
}

/** What extensions offer in their list `activityLogTools`: a button, or an operation that draws what it likes. */
export type ActivityLogTool =
    | ((context: ToolContext) => ReactNode)
    | { id: string; icon: IconDescription; title: string; isEnabled(context: ToolContext): boolean; handler(context: ToolContext): unknown };

/**
 * A plain array, which nothing observes: a tool that is registered after the toolbar was drawn
 * shows up only when that is drawn again.
 */
const ownTools: ActivityLogTool[] = [];

/** Features of the application add their tools in this way. */
export const registerActivityLogTool = (tool: ActivityLogTool): void => void ownTools.push(tool);

/** What features and extensions add to the toolbar of a history. */
export const ExtensionTools = observer(function ExtensionTools({ history }: { history: History }) {
    const [tools, setTools] = useState<readonly ActivityLogTool[]>([]);
    const installed = [...extensions.values()];
    // The list of extensions is a new array at each drawing, so the effect depends on a text of
    // ids and code addresses instead. Otherwise setting the tools would start the next load
    // without end.
    useEffect(() => {
        let isShown = true;
        scheduleTask('Load history tools', Priority.Lowest, async () => {
            const codes = await Promise.all(installed.map(tryLoadExtensionCode));
            if (isShown) setTools(codes.flatMap(code => (code['activityLogTools'] as ActivityLogTool[] | undefined) ?? []));
        });
        return () => void (isShown = false);
    }, [installed.map(({ id, codeAddress }) => `${id} ${codeAddress}`).join()]);
    // Each tool has its own boundary, so that one that throws while it is drawn vanishes alone.
    return [...ownTools, ...tools].map((tool, index) => (
        <ErrorBoundary key={index} fallback={() => null}>
            <ExtensionTool tool={tool} history={history} />
        </ErrorBoundary>
    ));
});

const ExtensionTool = observer(function ExtensionTool({ tool, history }: { tool: ActivityLogTool; history: History }) {
    const context = { store: history.options.store, selection: history.selection.items };
    // Called as a plain function, not as an element, so what it observes while drawing redraws
    // this component.
    if (typeof tool === 'function') return tool(context);
    if (!tool.isEnabled(context)) return null;
    return <IconAction icon={tool.icon} title={tool.title} onClick={() => void tellFailure(() => tool.handler(context))} />;
});
