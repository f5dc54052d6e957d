/*
 * Adds a page to the tab of an instrument for each dashboard of its extension, and has the main
 * process drop the runtime settings of an instrument that is forgotten. Both are registered once,
 * when the module is imported.
 */
import { onInstrumentForgotten } from '../../../instrument/browser/instrument-object.ts';
import { registerInstrumentPages } from '../../../instrument-tab/browser/navigation/pages.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { runtimeSettingsService } from '../../common/settings/settings-service.ts';
import type { InstrumentDashboardProps } from './instrument-dashboard-view.tsx';

// What runs projects comes with the first dashboard that is opened.
const Dashboard = makeLazyComponent(
    (_props: InstrumentDashboardProps) => import('./instrument-dashboard-view.tsx'),
    (module, props) => <module.InstrumentDashboardView {...props} />
);

// Settings are kept by uuid, so without one there is nothing to forget.
onInstrumentForgotten(({ record }) => void (record.uuid && mainProcess.client(runtimeSettingsService).forgetInstrument(record.uuid)));

registerInstrumentPages({
    order: 20,
    // The index makes the id and picks the dashboard, so pages with equal titles stay apart. An
    // extension without dashboards adds no page.
    pagesOf: ({ instrument }) =>
        (instrument.extension.properties.dashboards ?? []).map(({ title, icon }, index) => ({
            id: `dashboard-${index}`,
            icon: icon || 'material:dashboard',
            title,
            renderContent: () => <Dashboard instrument={instrument} dashboardIndex={index} />,
            renderToolbarButtons: () => null
        }))
});
