import { observer } from 'mobx-react-lite';
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { Button } from '../../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { isValidConnectionParameters } from '../connect/connection-form.ts';
import { ConnectionProperties } from '../connect/connection-properties.tsx';
import type { InstrumentObject } from '../instrument-object.ts';
import { ConnectionParametersDetails } from './connection-parameters-details.tsx';

/** The form with which the instrument is connected; once it is, how that was done. */
export const InstrumentConnection = observer(function InstrumentConnection({ instrument }: { instrument: InstrumentObject }) {
    const hadFocus = useRef(false);
    if (!instrument.connection.isIdle) return <RunningConnection instrument={instrument} hadFocus={hadFocus} />;
    // What the form offers comes from the extension, so a new one starts with it.
    return <IdleConnection key={`${instrument.id} ${instrument.extension.version}`} instrument={instrument} hadFocus={hadFocus} />;
});

interface ConnectionViewProps {
    instrument: InstrumentObject;
    /** Whether the button that has just gone had the focus. */
    hadFocus: RefObject<boolean>;
}

/** The button that is pressed gives way to another one, at which the user goes on by keyboard. */
function Buttons({ hadFocus, children }: Pick<ConnectionViewProps, 'hadFocus'> & { children: ReactNode }) {
    const view = useRef<HTMLDivElement>(null);
    useLayoutEffect(() => {
        const element = view.current!;
        if (hadFocus.current) element.querySelector('button')!.focus();
        return () => void (hadFocus.current = element.contains(document.activeElement));
    }, [hadFocus]);
    return (
        // A key that is held has pressed only the first one.
        <div ref={view} className="instrument-connection-buttons" onKeyDown={event => event.repeat && event.key === 'Enter' && event.preventDefault()}>
            {children}
        </div>
    );
}

const IdleConnection = observer(function IdleConnection({ instrument, hadFocus }: ConnectionViewProps) {
    const { connection, lastConnection } = instrument;
    const connectionParameters = instrument.getConnectionParameters([lastConnection]);
    const [shown, setShown] = useState(connectionParameters);
    return (
        <>
            {connection.error && <AlertDanger onDismiss={() => void tellFailure(() => connection.dismissError())}>{connection.error}</AlertDanger>}
            <ConnectionProperties
                connectionParameters={connectionParameters}
                onConnectionParametersChanged={setShown}
                availableConnections={instrument.availableConnections}
                serialBaudRates={instrument.serialBaudRates}
            />
            <Buttons hadFocus={hadFocus}>
                <Button color="success" disabled={!isValidConnectionParameters(shown)} onClick={() => void tellFailure(() => connection.connect(shown))}>
                    Connect
                </Button>
            </Buttons>
        </>
    );
});

const RunningConnection = observer(function RunningConnection({ instrument, hadFocus }: ConnectionViewProps) {
    const { connection } = instrument;
    return (
        <>
            {connection.isTransitionState && <Loader />}
            <ConnectionParametersDetails instrument={instrument} />
            <Buttons hadFocus={hadFocus}>
                <Button color="danger" onClick={() => void tellFailure(() => connection.disconnect())}>
                    {connection.isConnected ? 'Disconnect' : 'Abort'}
                </Button>
            </Buttons>
        </>
    );
});
