import { observer } from 'mobx-react-lite';
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { Button } from '../../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { ConnectionParameters } from '../../common/connection-parameters.ts';
import { isValidConnectionParameters } from '../connect/connection-form.ts';
import { ConnectionProperties } from '../connect/connection-properties.tsx';
import type { InstrumentObject } from '../instrument-object.ts';
import { ConnectionParametersDetails } from './connection-parameters-details.tsx';

/** The form with which the instrument is connected; once it is, how that was done. */
export const InstrumentConnection = observer(function InstrumentConnection({ instrument, typed }: { instrument: InstrumentObject; typed?: TypedParameters }) {
    const hadFocus = useRef(false);
    if (!instrument.connection.isIdle) return <RunningConnection instrument={instrument} hadFocus={hadFocus} />;
    // What the form offers comes from the extension, so a new one starts with it.
    return <IdleConnection key={`${instrument.id} ${instrument.extension.version}`} instrument={instrument} hadFocus={hadFocus} typed={typed} />;
});

/** Keeps what is typed for whoever goes on with it. */
type TypedParameters = WeakMap<InstrumentObject, ConnectionParameters> | undefined;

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

interface ConnectionFormProps {
    instrument: InstrumentObject;
    /** In place of how it was connected last. */
    given?: ConnectionParameters | undefined;
    /** False while nothing was tried here yet. */
    showsError?: boolean;
    /** Gets what the form shows, at once and after every edit. */
    onChange: (parameters: ConnectionParameters) => void;
}

/** Why the last attempt failed, and how the next one shall be made. */
export const ConnectionForm = observer(function ConnectionForm({ instrument, given, showsError = true, onChange }: ConnectionFormProps) {
    const { connection, lastConnection } = instrument;
    return (
        <>
            {showsError && connection.error && <AlertDanger onDismiss={() => void tellFailure(() => connection.dismissError())}>{connection.error}</AlertDanger>}
            <ConnectionProperties
                connectionParameters={given ?? instrument.getConnectionParameters([lastConnection])}
                onConnectionParametersChanged={onChange}
                availableConnections={instrument.availableConnections}
                serialBaudRates={instrument.serialBaudRates}
            />
        </>
    );
});

const IdleConnection = observer(function IdleConnection({ instrument, hadFocus, typed }: ConnectionViewProps & { typed: TypedParameters }) {
    const { connection, lastConnection } = instrument;
    const [shown, setShown] = useState(() => typed?.get(instrument) ?? instrument.getConnectionParameters([lastConnection]));
    const take = (parameters: ConnectionParameters) => {
        setShown(parameters);
        typed?.set(instrument, parameters);
    };
    return (
        <>
            <ConnectionForm instrument={instrument} given={typed?.get(instrument)} onChange={take} />
            <Buttons hadFocus={hadFocus}>
                <Button color="success" disabled={!isValidConnectionParameters(shown)} onClick={() => void tellFailure(() => connection.connect(shown))}>
                    Connect
                </Button>
            </Buttons>
        </>
    );
});

export const RunningConnection = observer(function RunningConnection({ instrument, hadFocus }: Pick<ConnectionViewProps, 'instrument'> & Partial<ConnectionViewProps>) {
    const { connection } = instrument;
    const ownFocus = useRef(false);
    return (
        <>
            {connection.isTransitionState && <Loader />}
            <ConnectionParametersDetails instrument={instrument} />
            <Buttons hadFocus={hadFocus ?? ownFocus}>
                <Button onClick={() => void tellFailure(() => connection.switchOff())}>
                    {connection.isConnected ? 'Disconnect' : 'Abort'}
                </Button>
            </Buttons>
        </>
    );
});
