/*
 * Lets the user pick a manufacturer and a model, and adds that instrument. The lists, the
 * selection and the progress of an installation live in the shared `setupState`, and the dialog
 * itself keeps only whether it is open and whether an attempt to add is running. As long as
 * `extensionInstalling` is set, `Installation` takes the place of the two lists of `Setup`. Both
 * the OK button and a double click on a model end up in `add`, which closes the dialog once the
 * instrument was added.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ExtensionPicture } from '../../../extensions/browser/extension-picture.tsx';
import { getManufacturer } from '../../../platform/common/extensions/extension-descriptor.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { DialogFrame } from '../../../ui/browser/dialog/dialog-frame.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { List, ListContainer } from '../../../ui/browser/list/list.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { type ExtensionInstalling, getModelName, setupState } from './setup-state.ts';
import './add-instrument.css';

type Callback = (instrumentId: string) => void;

/** Asks which instrument to add, and calls back with the id of the new one. */
export function showAddInstrumentDialog(callback: Callback): void {
    // The state belongs to the module and outlives the dialog, so it must be reset before showing,
    // or the dialog could open with the selection or the error of the last time.
    setupState.reset();
    showDialog(<AddInstrumentDialog callback={callback} />);
}

const AddInstrumentDialog = observer(function AddInstrumentDialog({ callback }: { callback: Callback }) {
    const [open, setOpen] = useState(true);
    const [adding, setAdding] = useState(false);
    const { extensionInstalling: installing } = setupState;
    // The selection is marked on the nodes themselves, so it has to be looked for there.
    const isChosen = setupState.extensionNodes.some(node => node.selected);
    const close = () => setOpen(false);
    // A falsy answer of `onAddInstrument` leaves the dialog open. `tellFailure` shows an error to
    // the user instead of passing it on, so the last line runs after a failure too and a new
    // attempt is possible.
    const add = async () => {
        setAdding(true);
        await tellFailure(async () => {
            if (await setupState.onAddInstrument(callback)) close();
        });
        setAdding(false);
    };
    // While an extension is being installed neither button works. After an error Cancel works
    // again, but OK stays disabled until `installing` is gone, which is what Back is for. A double
    // click doesn't pass through the OK button, therefore `onAdd` checks `adding` itself, or a
    // second attempt could start beside the first.
    return (
        <DialogFrame
            open={open}
            title="Add Instrument"
            backdrop="static"
            className="add-instrument"
            onCancel={close}
            buttons={[
                {
                    id: 'cancel',
                    type: 'secondary',
                    text: 'Cancel',
                    disabled: installing !== undefined && installing.infoType !== 'error',
                    style: { marginLeft: 'auto' },
                    onClick: close
                },
                { id: 'ok', type: 'primary', text: 'OK', disabled: adding || installing !== undefined || !isChosen, onClick: () => void add() }
            ]}
        >
            {installing ? <Installation {...installing} /> : <Setup onAdd={() => !adding && void add()} />}
        </DialogFrame>
    );
});

/** The manufacturers, and the models of the selected one. */
const Setup = observer(function Setup({ onAdd }: { onAdd: () => void }) {
    // The lists and their selection are read from `setupState` during rendering, which is why this
    // has to be an observer: choosing a manufacturer changes the models without any prop changing.
    return (
        <div className="add-instrument-lists">
            <ListContainer minHeight={220} maxHeight={400}>
                <List
                    label="Manufacturers"
                    nodes={setupState.manufacturers}
                    selectNode={node => setupState.selectManufacturer(node)}
                    renderNode={({ extension }) => <span className="row-text">{getManufacturer(extension)}</span>}
                />
            </ListContainer>
            <ListContainer minHeight={220} maxHeight={400}>
                <List
                    label="Models"
                    nodes={setupState.extensionNodes}
                    selectNode={node => setupState.selectExtension(node)}
                    renderNode={({ extension }) => (
                        <div className="add-instrument-model" onDoubleClick={onAdd}>
                            <ExtensionPicture extension={extension} size={48} />
                            <span className="row-text">{getModelName(extension)}</span>
                        </div>
                    )}
                />
            </ListContainer>
        </div>
    );
});

/**
 * Needs no observer of its own: the dialog spreads the fields into props while it renders, so it
 * is the dialog that follows their changes.
 */
function Installation({ inProgress, infoNode, infoType }: ExtensionInstalling) {
    // Back is hidden rather than left out, so it keeps its space and the layout doesn't jump when
    // an error makes it visible.
    return (
        <div className="add-instrument-installation">
            {inProgress && (
                <>
                    <h3>Installing Extension</h3>
                    <Loader />
                </>
            )}
            <p>{infoNode}</p>
            <Button style={{ visibility: infoType === 'error' ? 'visible' : 'hidden' }} onClick={() => setupState.reset()}>
                Back
            </Button>
        </div>
    );
}
