/*
 * Offers the actions for the selected instrument: installing an extension that it lacks, and
 * opening it in a tab or a window. Two conditions decide which buttons appear, whether the
 * extension is unknown and whether the page is only choosing an instrument.
 */
import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Toolbar } from '../../../ui/browser/header/header.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { openEditor } from '../open-editor.ts';
import { installMissingExtension } from './install-missing-extension.ts';

interface InstrumentToolbarProps {
    instrument: InstrumentObject;
    /** The page's; while an instrument is only being chosen, none can be opened. */
    store: { readonly selectInstrument: boolean };
}

/** What can be done with the selected instrument. */
export const InstrumentToolbar = observer(function InstrumentToolbar({ instrument, store }: InstrumentToolbarProps) {
    // Without this an empty toolbar would remain, since neither group of buttons applies. An
    // unknown instrument still gets its install button while choosing; outside of choosing it gets
    // all three buttons, and a known one gets just the two that open it.
    if (store.selectInstrument && !instrument.isUnknownExtension) return null;
    return (
        <Toolbar className="instrument-toolbar">
            {instrument.isUnknownExtension && (
                <Button color="primary" title="Install extension for this instrument" onClick={() => void installMissingExtension(instrument)}>
                    Install Extension
                </Button>
            )}
            {!store.selectInstrument && (
                <>
                    <Button color="primary" title="Open instrument in new tab" onClick={() => void tellFailure(() => openEditor(instrument, 'tab'))}>
                        Open in Tab
                    </Button>
                    <Button title="Open instrument in new window" onClick={() => void tellFailure(() => openEditor(instrument, 'window'))}>
                        Open in New Window
                    </Button>
                </>
            )}
        </Toolbar>
    );
});
