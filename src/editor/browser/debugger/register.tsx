import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { useEditorSession } from '../session/editor-session.ts';
import { registerPanel } from '../panels/panel-registry.ts';
import { ActiveFlowsPanel } from './active-flows-panel.tsx';
import { BreakpointsPanel } from './breakpoints-panel.tsx';
import { LogsPanel } from './logs-panel.tsx';
import { QueuePanel } from './queue-panel.tsx';
import { WatchPanel } from './watch-panel.tsx';

/** Shows a panel while there is a run that it can be about. */
function registerRuntimePanel(component: string, Panel: ComponentType<{ runtime: RuntimeBase }>): void {
    const WhileRunning = observer(() => {
        const { runtime } = useEditorSession().runModes;
        return runtime ? <Panel runtime={runtime} /> : null;
    });
    registerPanel(component, WhileRunning);
}

registerRuntimePanel('active-flows', ActiveFlowsPanel);
registerRuntimePanel('queue', QueuePanel);
registerRuntimePanel('logs', LogsPanel);
registerRuntimePanel('watch', WatchPanel);
registerPanel('breakpointsPanel', BreakpointsPanel);
