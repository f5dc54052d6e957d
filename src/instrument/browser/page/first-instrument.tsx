import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { showAddInstrumentDialog } from '../add/add-instrument-dialog.tsx';
import { INSTRUMENT_ICON } from './instrument-card.tsx';
import type { InstrumentsStore } from './instruments-store.ts';

/** What a new user sees in place of the cards. */
export const FirstInstrument = ({ store }: { store: InstrumentsStore }) => (
    <div className="first-instrument">
        <EmptyState
            icon={INSTRUMENT_ICON}
            title="Talk to your first instrument"
            text="Choose what it is and how it is connected. What you send and what it answers is kept in its history."
            buttons={[{ text: 'Add your first instrument', onClick: () => showAddInstrumentDialog(id => store.select(id)) }]}
        />
        <p>
            No instrument at hand? Add “Generic” and “SCPI Instrument”, choose the interface “WebSimulator”, and press “Connect”: a simulated power
            supply opens.
        </p>
    </div>
);
