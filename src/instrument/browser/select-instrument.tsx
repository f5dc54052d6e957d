/*
 * Asks the user for one instrument in a dialog and answers it through a promise.
 * `InstrumentChoice` holds the state, and the components draw it: first the list, then, if the
 * options ask for it, a step that connects the chosen one. The OK button leads to `goOn`, which
 * moves to the second step, starts connecting or finishes. Every way out ends in `finish`, which
 * closes the dialog and settles the promise.
 */
import { action, makeObservable, observable, when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useContext, useEffect } from 'react';
import { Dialog, SubmitDialog } from '../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { isValidConnectionParameters } from './connect/connection-form.ts';
import { ConnectionForm, RunningConnection } from './details/instrument-connection.tsx';
import type { InstrumentObject } from './instrument-object.ts';
import { Instruments } from './page/instruments-page.tsx';
import { InstrumentsStore } from './page/instruments-store.ts';

interface SelectOptions {
    /** What the instrument is for. */
    title?: string | undefined;
    /** The one that is chosen at first. */
    instrumentId?: string | undefined;
    /** One that isn't connected is connected in a second step; "first": only one that nobody has ever connected. */
    connect?: boolean | 'first';
}

/** Lets the user choose one of the instruments; answers nothing when he doesn't. */
export function selectInstrument(options: SelectOptions = {}): Promise<InstrumentObject | undefined> {
    return new Promise(resolve => showDialog(<SelectInstrumentDialog choice={new InstrumentChoice(options, resolve)} />));
}

class InstrumentChoice {
    /**
     * A store of its own, so that choosing here doesn't change the selection on the Home tab.
     */
    readonly store = new InstrumentsStore(true);
    readonly options: SelectOptions;
    isConnecting = false;
    isDone = false;
    hasTried = false;
    #resolve: (instrument: InstrumentObject | undefined) => void;

    constructor(options: SelectOptions, resolve: (instrument: InstrumentObject | undefined) => void) {
        this.options = options;
        this.#resolve = resolve;
        // If there is no such instrument, the id stays chosen all the same, and OK is disabled
        // until the user picks another.
        if (options.instrumentId !== undefined) this.store.select(options.instrumentId);
        makeObservable(this, { isConnecting: observable, isDone: observable, hasTried: observable, goOn: action, goBack: action, finish: action });
    }

    get mayGoOn(): boolean {
        const { selectedInstrument: instrument, connectionParameters } = this.store;
        // In the list it is enough that an instrument is selected.
        if (!instrument || !this.isConnecting) return instrument !== undefined;
        // Missing parameters are fine, since the store then takes those of the last connection or
        // the defaults. Parameters that are given have to be valid, and no attempt may be running.
        return instrument.connection.isIdle && (!connectionParameters || isValidConnectionParameters(connectionParameters));
    }

    goOn(): void {
        const instrument = this.store.selectedInstrument;
        // Connecting doesn't finish the choice. The dialog stays open, and `ConnectStep` finishes
        // once the instrument is connected; after a failure the user can try again.
        if (this.isConnecting) {
            this.hasTried = true;
            void tellFailure(() => this.store.selectedInstrumentConnect());
        } else if (instrument && this.#mustConnect(instrument)) this.isConnecting = true;
        else {
            // Only the way without a second step comes here, for there the typed parameters would
            // otherwise be lost with the store.
            if (instrument) this.#keepParameters(instrument);
            this.finish(instrument);
        }
    }

    /** Whoever connects it later, such as a flow, does it as the form beside the list says. */
    #keepParameters(instrument: InstrumentObject): void {
        const typed = this.store.typedParameters.get(instrument);
        // A connection in use keeps its parameters, and an incomplete form is dropped.
        if (typed && instrument.connection.isIdle && isValidConnectionParameters(typed)) void tellFailure(() => instrument.setConnectionParameters(typed));
    }

    #mustConnect({ isConnected, lastConnection }: InstrumentObject): boolean {
        const { connect = false } = this.options;
        // For an instrument that isn't connected but was once, `true` leads to the second step and
        // "first" doesn't, so the caller may receive it unconnected.
        return !isConnected && (connect === 'first' ? !lastConnection : connect);
    }

    goBack(): void {
        // `typedParameters` is left as it is, so the form is filled in again when the user returns
        // to this step.
        this.isConnecting = this.hasTried = false;
        this.store.connectionParameters = undefined;
    }

    finish(instrument: InstrumentObject | undefined): void {
        this.isDone = true;
        // A promise settles once, so a second call would change nothing for the caller.
        this.#resolve(instrument);
    }
}

const SelectInstrumentDialog = observer(function SelectInstrumentDialog({ choice }: { choice: InstrumentChoice }) {
    const { options, isConnecting } = choice;
    return (
        <Dialog
            title={options.title ? `Select: ${options.title}` : 'Select Instrument'}
            size="large"
            open={!choice.isDone}
            okButtonText={isConnecting ? 'Connect' : 'Select'}
            okEnabled={() => choice.mayGoOn}
            onOk={() => {
                choice.goOn();
                // False after moving on to the connecting step or starting an attempt, as the
                // dialog is still needed then.
                return choice.isDone;
            }}
            onCancel={() => choice.finish(undefined)}
            cancelDisabled={isConnecting}
            additionalButtons={isConnecting ? [{ id: 'back', type: 'secondary', text: 'Back', onClick: () => choice.goBack() }] : []}
        >
            {isConnecting ? <ConnectStep choice={choice} /> : <ListStep store={choice.store} />}
        </Dialog>
    );
});

/** A double click chooses too. */
function ListStep({ store }: { store: InstrumentsStore }) {
    // Works only inside `Dialog`, from whose context the function for submitting comes. The cards
    // call it after they have selected the instrument, so a double click takes the same way as the
    // OK button.
    store.onSelectInstrument = useContext(SubmitDialog);
    return (
        <div className="select-instrument">
            <Instruments store={store} size="S" />
        </div>
    );
}

const ConnectStep = observer(function ConnectStep({ choice }: { choice: InstrumentChoice }) {
    const { store } = choice;
    const instrument = store.selectedInstrument;
    // `when` checks at once and then waits, whoever makes the connection. It returns its disposer,
    // which the effect hands to React: after "Back" a late connection no longer finishes the
    // choice.
    useEffect(
        () =>
            when(
                () => instrument?.isConnected ?? false,
                () => choice.finish(instrument)
            ),
        [choice, instrument]
    );
    if (!instrument) return null;
    // Decides between the form and the running attempt. When an attempt fails and the connection
    // is idle again, the form returns with what was typed.
    const { isIdle } = instrument.connection;
    return (
        <div className="connect-selected-instrument">
            <h3>{isIdle ? `Connect to ${instrument.name}` : `Connecting to ${instrument.name} ...`}</h3>
            {isIdle && <p>It isn't connected yet. Check how it is reached, and press "Connect".</p>}
            {isIdle ? (
                <ConnectionForm
                    instrument={instrument}
                    given={store.typedParameters.get(instrument)}
                    showsError={choice.hasTried}
                    onChange={action(parameters => {
                        // Kept twice: here for the next attempt, which uses it up, and below for
                        // each instrument, to fill the form again.
                        store.connectionParameters = parameters;
                        store.typedParameters.set(instrument, parameters);
                    })}
                />
            ) : (
                <RunningConnection instrument={instrument} />
            )}
        </div>
    );
});
