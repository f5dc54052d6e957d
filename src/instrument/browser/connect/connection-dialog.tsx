/*
 * Shows the connection form in a dialog and hands the answer to a callback once the user confirms.
 * ConnectionProperties reports its parameters after every edit, the dialog keeps the latest in its
 * state, and OK passes them on. openConnectDialog fills this in from an instrument and makes its
 * connection the receiver.
 */
import { useState } from 'react';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { ConnectionParameters, ConnectionType } from '../../common/connection-parameters.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { isValidConnectionParameters } from './connection-form.ts';
import { ConnectionProperties } from './connection-properties.tsx';

interface ConnectionDialogProps {
    connectionParameters: ConnectionParameters;
    /**
     * Called only on OK, with the parameters that the form reported last.
     */
    connect: (parameters: ConnectionParameters) => void;
    availableConnections: readonly ConnectionType[];
    serialBaudRates: readonly number[];
}

function ConnectionDialog({ connectionParameters, connect, ...offered }: ConnectionDialogProps) {
    // Starts as what was given and then follows the form. The form keeps getting the original
    // parameters, not this state, so its own reports don't come back to it.
    const [parameters, setParameters] = useState(connectionParameters);
    return (
        <Dialog title="Connection" okButtonText="Connect" okEnabled={() => isValidConnectionParameters(parameters)} onOk={() => connect(parameters)}>
            <ConnectionProperties {...offered} connectionParameters={connectionParameters} onConnectionParametersChanged={setParameters} />
        </Dialog>
    );
}

/** Asks how to connect, and calls back with the answer. */
export function showConnectionDialog(
    connectionParameters: ConnectionParameters,
    connect: (parameters: ConnectionParameters) => void,
    availableConnections: readonly ConnectionType[],
    serialBaudRates: readonly number[]
): void {
    showDialog(<ConnectionDialog {...{ connectionParameters, connect, availableConnections, serialBaudRates }} />);
}

/** Asks how to connect the instrument, and connects it so. */
export function openConnectDialog(instrument: InstrumentObject): void {
    const { lastConnection, connection, availableConnections, serialBaudRates } = instrument;
    // The connection is started inside tellFailure, and its result is discarded, as the dialog has
    // no use for it.
    const connect = (parameters: ConnectionParameters) => void tellFailure(() => connection.connect(parameters));
    showConnectionDialog(instrument.getConnectionParameters([lastConnection]), connect, availableConnections, serialBaudRates);
}
