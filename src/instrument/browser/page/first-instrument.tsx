import { Button } from '../../../ui/browser/action/button.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { showAddInstrumentDialog } from '../add/add-instrument-dialog.tsx';
import { INSTRUMENT_ICON } from './instrument-card.tsx';
import type { InstrumentsStore } from './instruments-store.ts';

/** What a new user sees in place of the cards. */
export const FirstInstrument = ({ store }: { store: InstrumentsStore }) => (
    <div className="first-instrument">
        <Icon icon={INSTRUMENT_ICON} size={72} />
        <h2>Talk to your first instrument</h2>
        <p>Choose what it is and how it is connected. What you send and what it answers is kept in its history.</p>
        <Button color="primary" size="large" onClick={() => showAddInstrumentDialog(id => store.select(id))}>
            Add your first instrument
        </Button>
        <p className="first-instrument-hint">
            No instrument at hand? Run <code className="selectable">npm run instrument</code> in a terminal. It starts a simulated power supply:
            add it as “Generic SCPI Instrument” and press “Connect”.
        </p>
    </div>
);
