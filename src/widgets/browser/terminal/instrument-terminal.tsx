import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getAnyValue, getBooleanValue } from '../../../pages/common/drawing/property-values.ts';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { InstrumentTerminalWidget } from '../../common/terminal/instrument-terminal.ts';
import { Missing } from './missing.tsx';
import type { SharedTerminalProps } from './shared-terminal.tsx';
import './instrument-terminal.css';

const SharedTerminal = makeLazyComponent(
    (_props: SharedTerminalProps) => import('./shared-terminal.tsx'),
    (module, props) => <module.SharedTerminal {...props} />
);

const InstrumentTerminal = observer(({ component: widget, flowContext, children }: ComponentViewProps<InstrumentTerminalWidget>) => {
    const flag = (name: `show${'ConnectionStatusBar' | 'Shortcuts' | 'Help' | 'SideBar'}`) => getBooleanValue(flowContext, widget, name, false);
    const { id } = (getAnyValue(flowContext, widget, 'instrument', undefined) ?? {}) as { id?: string };
    return (
        <>
            <div className="instrument-terminal">
                {!flowContext.isRuntimeActive ? (
                    <>
                        <p>Terminal for:</p>
                        <pre>{widget.instrument}</pre>
                    </>
                ) : id === undefined ? (
                    <Missing text="No instrument" />
                ) : (
                    <SharedTerminal
                        key={id}
                        instrumentId={id}
                        showConnectionStatusBar={flag('showConnectionStatusBar')}
                        showShortcuts={flag('showShortcuts')}
                        showHelp={flag('showHelp')}
                        showSideBar={flag('showSideBar')}
                    />
                )}
            </div>
            {children}
        </>
    );
});
registerView(InstrumentTerminalWidget, InstrumentTerminal);
