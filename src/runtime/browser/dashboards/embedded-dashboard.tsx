/*
 * Shows the dashboard that a widget embeds. Without a flow state there is only a text about it;
 * with one, the path is worked out and the dashboard is opened. The user can be asked at two
 * points: for a web address before anything is loaded from it, and for a file after loading, when
 * its content isn't known. The object that loads and runs the dashboard lives as long as the
 * component that made it.
 */
import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { EmbeddedDashboardWidget } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import { InnerDashboard } from './inner-dashboard.ts';
import { RunningDashboard } from './running-dashboard.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import './embedded-dashboard.css';

const EmbeddedDashboard = observer(({ component: widget, flowContext, children }: ComponentViewProps<EmbeddedDashboardWidget>) => (
    <>
        <div className="embedded-dashboard">
            {flowContext.flowState ? (
                <Chosen widget={widget} flowContext={flowContext} />
            ) : (
                <div className="embedded-dashboard-notice">
                    <p>Embedded dashboard:</p>
                    <pre>{widget.getDashboardInfo(flowContext)}</pre>
                </div>
            )}
        </div>
        {children}
    </>
));
// Happens on import, so this module has to be imported somewhere for the widget to have its view.
registerView(EmbeddedDashboardWidget, EmbeddedDashboard);

interface Props {
    widget: EmbeddedDashboardWidget;
    flowContext: FlowContext;
}

/** Addresses from which the user lets dashboards run, until the window closes. */
const allowed = observable.set<string>();

const Chosen = observer(function Chosen({ widget, flowContext }: Props) {
    const path = widget.getDashboard(flowContext);
    if (!path) return <Notice text="Dashboard not specified" />;
    const isAddress = /^https?:/i.test(path);
    // The whole address is compared, so another file on the same server is asked about again.
    if (isAddress && !allowed.has(path))
        return (
            <div className="embedded-dashboard-notice">
                <p>This dashboard comes from {path}. Its flows can run commands on this computer.</p>
                <ButtonAction text="Run Dashboard" title="Run what this address gives" onClick={() => runInAction(() => allowed.add(path))} />
            </div>
        );
    // With the path as key, another path gets a fresh component, which can't show the old
    // dashboard or its error for a moment. An address gets this far only after the user has let it
    // run, so he isn't asked a second time.
    return <Inner key={path} path={path} isExpected={isAddress} widget={widget} flowContext={flowContext} />;
});

const Inner = observer(function Inner({ path, isExpected, widget, flowContext }: Props & { path: string; isExpected: boolean }) {
    const [inner, setInner] = useState<InnerDashboard>();
    // Making an InnerDashboard starts the loading, which must not happen during rendering, as
    // React may render without showing the result. The cleanup closes the very object this effect
    // has made, even if it is still loading.
    useEffect(() => {
        const made = new InnerDashboard(widget, flowContext, path, isExpected);
        setInner(made);
        return () => made.close();
    }, [path, isExpected, widget, flowContext]);
    if (inner?.error) return <Notice text={inner.error} />;
    if (inner?.isUnknown)
        return (
            <div className="embedded-dashboard-notice">
                <p>This dashboard, {path}, has not run here as it is now. Its flows can run commands on this computer.</p>
                <ButtonAction text="Run Dashboard" title="Run what this file holds" onClick={() => void tellFailure(() => inner.runUnknown())} />
            </div>
        );
    // Nothing is shown before the effect has run and while the file is loading.
    return inner?.running ? <RunningDashboard running={inner.running} /> : null;
});

const Notice = ({ text }: { text: string }) => (
    <div className="embedded-dashboard-notice">
        <p>{text}</p>
    </div>
);
