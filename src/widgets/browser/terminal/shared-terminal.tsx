import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { getEditor } from '../../../instrument-tab/browser/instrument-app-store.ts';
import { Terminal, type TerminalProps } from '../../../instrument-tab/browser/terminal/terminal.tsx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { instruments } from '../../../instrument/browser/instruments.ts';
import { Missing } from './missing.tsx';

export interface SharedTerminalProps extends Omit<TerminalProps, 'appStore'> {
    instrumentId: string;
}

/** The terminal of an instrument, with the same history and command line as in the instrument's tab. */
export const SharedTerminal = observer(function SharedTerminal({ instrumentId, ...props }: SharedTerminalProps) {
    const instrument = instruments.get(instrumentId);
    return instrument ? <Ready instrument={instrument} {...props} /> : <Missing text="Instrument not found" />;
});

const Ready = observer(function Ready({ instrument, ...props }: Omit<TerminalProps, 'appStore'> & { instrument: InstrumentObject }) {
    const appStore = getEditor(instrument);
    useEffect(() => appStore.onCreate(), [appStore]);
    return appStore.history ? <Terminal appStore={appStore} {...props} /> : null;
});
