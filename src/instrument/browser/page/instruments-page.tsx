/*
 * Lays out the view of all instruments: a header with search and toolbar, and below it the cards
 * beside a panel for the selected one. The parts don't talk to each other; they share one
 * `InstrumentsStore`, where the search and the cards write and the panel reads. The same view
 * serves the Home tab and the dialog for choosing, and `store.selectInstrument` tells them apart.
 * In the dialog there is no search, and what is typed into the connection form is kept for its
 * next step.
 */
import { observer } from 'mobx-react-lite';
import { MODIFIERS } from '../../../base/common/keybindings.ts';
import { TextAction } from '../../../ui/browser/action/actions.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { GuardShown } from '../../../ui/browser/guard-shown/guard-shown.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { deleteInstruments } from '../delete-instruments.ts';
import { InstrumentConnection } from '../details/instrument-connection.tsx';
import { InstrumentProperties } from '../details/instrument-properties.tsx';
import { InstrumentToolbar } from '../details/instrument-toolbar.tsx';
import { instruments } from '../instruments.ts';
import { FirstInstrument } from './first-instrument.tsx';
import { InstrumentCards } from './instrument-cards.tsx';
import type { InstrumentsStore } from './instruments-store.ts';
import { InstrumentsToolbar } from './instruments-toolbar.tsx';
import './instruments.css';

/** Who presses them is only on his way through the search, or to another key. */
const PASSING_KEYS = ['Tab', ...MODIFIERS];

/** The user's instruments as cards, "M" on the Home tab and "S" in dialogs, beside what is known of the selected one. */
export const Instruments = observer(function Instruments({ store, size }: { store: InstrumentsStore; size: 'M' | 'S' }) {
    // Asks for all instruments, not for those the search leaves. With two instruments and a search
    // that finds neither, this is false, and the cards say that nothing was found.
    const isEmpty = instruments.size === 0;
    // The header stands outside the choice below, so adding an instrument and the trash can be
    // reached even when there is none. A key pressed in the search field selects the first hit
    // again, even if the text stays the same; the passing keys leave the selection alone. Clearing
    // calls `search` only, which keeps what was chosen.
    return (
        <div className="instruments">
            <header className="instruments-header">
                {!store.selectInstrument && (
                    <SearchInput
                        searchText={store.searchText}
                        onChange={store.onSearchChange}
                        onKeyDown={event => PASSING_KEYS.includes(event.key) || store.onSearchChange(event)}
                        onClear={() => store.search('')}
                    />
                )}
                <InstrumentsToolbar store={store} />
            </header>
            {isEmpty ? (
                <FirstInstrument store={store} />
            ) : (
                <Splitter type="horizontal" sizes="100%|380px" persistId="home/instruments/splitter">
                    <InstrumentCards store={store} size={size} />
                    <Properties store={store} />
                </Splitter>
            )}
        </div>
    );
});

/** The side panel: what can be done with the selected instrument, and what can be set. */
export const Properties = observer(function Properties({ store }: { store: InstrumentsStore }) {
    // Looked up among all instruments, so the panel keeps showing one that the search has hidden.
    // It is undefined when nothing is selected or the chosen one is gone.
    const instrument = store.selectedInstrument;
    if (!instrument)
        return (
            <aside className="instrument-details">
                <EmptyState text="Select an instrument to connect it, and to see its properties." />
            </aside>
        );
    // The `uuid` in the ids of the guards keeps those of different instruments apart. The
    // connection form gets `typedParameters` only in the dialog for choosing, whose second step
    // goes on with them.
    return (
        <aside className="instrument-details" aria-label={instrument.name}>
            <InstrumentToolbar instrument={instrument} store={store} />
            <section>
                <h3>Properties</h3>
                <GuardShown id={`instrument/properties ${instrument.uuid}`} name="This section">
                    <InstrumentProperties instrument={instrument} />
                </GuardShown>
            </section>
            <section>
                <h3>Connection</h3>
                <GuardShown id={`instrument/connection ${instrument.uuid}`} name="This section">
                    <InstrumentConnection instrument={instrument} typed={store.selectInstrument ? store.typedParameters : undefined} />
                </GuardShown>
            </section>
            <TextAction className="instrument-delete" text="Delete" title="Delete instrument" onClick={() => void tellFailure(() => deleteInstruments([instrument], 'Delete instrument'))} />
        </aside>
    );
});
