/*
 * Shows one dashboard of an instrument while that is connected, and a notice in its place
 * otherwise. The view holds one InstrumentDashboard and drives it by an effect: a connection loads
 * it, a disconnection or unmounting closes it. Body reads the state of that object and picks what
 * to show, from an error down to the running page.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { getDashboardPath } from './extension-dashboards.ts';
import { InstrumentDashboard } from './instrument-dashboard.ts';
import { findInstrumentSettings } from './instrument-settings.ts';
import { RunningDashboard } from './running-dashboard.tsx';
import './embedded-dashboard.css';

export interface InstrumentDashboardProps {
    instrument: InstrumentObject;
    /**
     * Counts from 0 in the list of dashboards of the instrument's extension.
     */
    dashboardIndex: number;
}

/** The body of a dashboard's page in the tab of an instrument. */
export const InstrumentDashboardView = observer(function InstrumentDashboardView({ instrument, dashboardIndex }: InstrumentDashboardProps) {
    // Kept in state so that all renders share one object. Later props don't reach it: another
    // instrument or index needs a new mount.
    const [dashboard] = useState(
        () => new InstrumentDashboard(instrument, getDashboardPath(instrument.extension, dashboardIndex), () => findInstrumentSettings(instrument, dashboardIndex))
    );
    const { isConnected } = instrument;
    // The cleanup runs before the effect runs again, so a regained connection finds the dashboard
    // closed. Without that close, load() would return at once, as an attempt would still be noted.
    useEffect(() => {
        if (isConnected) dashboard.load();
        return () => dashboard.close();
    }, [dashboard, isConnected]);
    if (!isConnected) return <Notice text="Instrument is not connected" />;
    return (
        <div className="embedded-dashboard">
            <Body dashboard={dashboard} />
        </div>
    );
});

const UNKNOWN =
    'This dashboard came with the extension of the instrument and has not run here as it is now. As soon as it runs, its flows can start programs, change files and control your instruments.';

const Body = observer(function Body({ dashboard }: { dashboard: InstrumentDashboard }) {
    const { running, firstRun, error } = dashboard;
    // An error comes before the loader: a failed loading may leave nothing running, and the loader
    // would then turn forever.
    if (error) return <Notice text={error} />;
    if (dashboard.isUnknown) return <Notice text={UNKNOWN} button="Run" onClick={() => void tellFailure(() => dashboard.runUnknown())} />;
    if (!running) return <Loader size={60} centered />;
    const { runtime } = running.runModes;
    if (runtime?.error) return <Notice text={`Execution error: ${runtime.error}`} button="Reload" onClick={() => dashboard.reload()} />;
    // A start that failed may leave no runtime, so the reason comes from firstRun. Without one the
    // notice is just a button.
    if (!runtime || runtime.isStopped || runtime.isPaused)
        return <Notice text={firstRun?.error && `Start error: ${firstRun.error}`} button="Start" onClick={() => dashboard.reload()} />;
    return <RunningDashboard running={running} />;
});

interface NoticeProps {
    text?: string | undefined;
    button?: string;
    onClick?: () => void;
}

/**
 * Whoever gives a button must give onClick too; the types don't ask for it.
 */
const Notice = ({ text, button, onClick }: NoticeProps) => (
    <div className="embedded-dashboard-notice">
        {text && <p>{text}</p>}
        {button && <ButtonAction text={button} title={`${button} the dashboard`} onClick={onClick!} />}
    </div>
);
