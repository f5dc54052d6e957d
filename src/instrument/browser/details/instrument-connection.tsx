import { observer } from 'mobx-react-lite';
import { useState } from 'react';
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
    if (!instrument.connection.isIdle) return <RunningConnection instrument={instrument} />;
    // What the form offers comes from the extension, so a new one starts with it.
    return <IdleConnection key={`${instrument.id} ${instrument.extension.version}`} instrument={instrument} />;
});

const IdleConnection = observer(function IdleConnection({ instrument }: { instrument: InstrumentObject }) {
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
            <div className="instrument-connection-buttons">
                <Button color="success" disabled={!isValidConnectionParameters(shown)} onClick={() => void tellFailure(() => connection.connect(shown))}>
                    Connect
                </Button>
            </div>
        </>
    );
});

const RunningConnection = observer(function RunningConnection({ instrument }: { instrument: InstrumentObject }) {
    const { connection } = instrument;
    return (
        <>
            {connection.isTransitionState && <Loader />}
            <ConnectionParametersDetails instrument={instrument} />
            <div className="instrument-connection-buttons">
                <Button color="danger" onClick={() => void tellFailure(() => connection.disconnect())}>
                    {connection.isConnected ? 'Disconnect' : 'Abort'}
                </Button>
            </div>
        </>
    );
});
