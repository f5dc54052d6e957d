/*
 * Registers the panels of the debugger when it is imported. Four of them need a run and are
 * wrapped so that they get the current runtime, or show nothing without one. The breakpoints are
 * registered directly, because they can be set with no run at all.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { useEditorSession } from '../session/editor-session.ts';
import { type PanelTab, registerPanel } from '../session/layout/panel-registry.ts';
import { TABS } from '../session/layout/tabs.ts';
import { ActiveFlowsPanel } from './active-flows-panel.tsx';
import { BreakpointsPanel } from './breakpoints-panel.tsx';
import { LogsPanel } from './logs-panel.tsx';
import { QueuePanel } from './queue-panel.tsx';
import { WatchPanel } from './watch-panel.tsx';

/** Shows a panel while there is a run that it can be about. */
function registerRuntimePanel(component: string, Panel: ComponentType<{ runtime: RuntimeBase }>, tab: PanelTab): void {
    // Made once for each registration, not during a render: a new component type each time would
    // make React throw away the panel's state. The state is lost, however, when the run ends and
    // the panel is unmounted.
    const WhileRunning = observer(() => {
        const { runtime } = useEditorSession().runModes;
        return runtime ? <Panel runtime={runtime} /> : null;
    });
    registerPanel(component, WhileRunning, tab);
}

registerRuntimePanel('active-flows', ActiveFlowsPanel, { id: 'ACTIVE_FLOWS', name: 'Active Flows' });
registerRuntimePanel('queue', QueuePanel, { id: TABS.DEBUGGER, name: 'Queue' });
registerRuntimePanel('logs', LogsPanel, { id: 'DEBUGGER_LOGS', name: 'Logs' });
registerRuntimePanel('watch', WatchPanel, { id: 'WATCH', name: 'Watch' });
registerPanel('breakpointsPanel', BreakpointsPanel, {
    id: 'BREAKPOINTS_PALETTE',
    name: 'Breakpoints',
    icon: 'svg:breakpoints_panel',
    place: 'COMPONENTS_PALETTE',
    // Both conditions have to hold, so flow support alone doesn't bring the panel into a ZIDI
    // project.
    isWanted: ({ projectTypeTraits: { hasFlowSupport, isZIDI } }) => hasFlowSupport && !isZIDI
});
