/*
 * Asks for an instrument's label in a dialog and stores it when the user confirms.
 */
import { useState } from 'react';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { TextInputProperty } from '../../../ui/browser/property/input-property.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';

/** The user's own name for the instrument. Without one it has that of its kind. */
function EditInstrumentLabelDialog({ instrument }: { instrument: InstrumentObject }) {
    // Read once when the dialog opens; from then on the typed text lives in this state and the
    // instrument is untouched until OK.
    const [label, setLabel] = useState(instrument.label ?? '');
    const store = async () => {
        // Spaces at the ends are dropped, so "  Bench 2 " becomes "Bench 2" and a label of spaces
        // alone becomes an empty string. If storing fails, `true` is never answered.
        await instrument.setLabel(label.trim());
        return true;
    };
    return (
        <Dialog title="Edit Instrument Label" onOk={store}>
            <PropertyList>
                <TextInputProperty name="Label" value={label} onChange={setLabel} />
            </PropertyList>
        </Dialog>
    );
}

export const showEditLabelDialog = (instrument: InstrumentObject): void => void showDialog(<EditInstrumentLabelDialog instrument={instrument} />);
