import { Dialog, SubmitDialog } from '../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { useContext } from 'react';
import type { InstrumentObject } from './instrument-object.ts';
import { Instruments } from './page/instruments-page.tsx';
import { InstrumentsStore } from './page/instruments-store.ts';

/** Lets the user choose one of the instruments; answers nothing when he doesn't. */
export function selectInstrument(title?: string): Promise<InstrumentObject | undefined> {
    const store = new InstrumentsStore(true);
    return new Promise(resolve =>
        showDialog(
            <Dialog
                title={title ? `Select: ${title}` : 'Select Instrument'}
                size="large"
                okButtonText="Select"
                okEnabled={() => store.selectedInstrument !== undefined}
                onOk={() => resolve(store.selectedInstrument)}
                onCancel={() => resolve(undefined)}
            >
                <InstrumentChoice store={store} />
            </Dialog>
        )
    );
}

/** A double click chooses too. */
function InstrumentChoice({ store }: { store: InstrumentsStore }) {
    store.onSelectInstrument = useContext(SubmitDialog);
    return (
        <div className="select-instrument">
            <Instruments store={store} size="S" />
        </div>
    );
}
