/*
 * Draws what stands for an instrument wherever it is listed: its picture, its name and the state
 * of its connection. `InstrumentContent` builds on `InstrumentPicture`, which other views also use
 * alone at a size of their own. Both are observers, so a change of observable state they read
 * redraws just them.
 */
import { observer } from 'mobx-react-lite';
import { StateMark } from '../../../ui/browser/badge/badge.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import type { InstrumentObject } from '../instrument-object.ts';
import { getDistinctName } from '../instruments.ts';

/** The extension's picture of the instrument, or a sign in its place. */
export const InstrumentPicture = observer(function InstrumentPicture({ instrument, size }: { instrument: InstrumentObject; size: number }) {
    // The box has the same measures with an image or without, so names don't shift. The sign takes
    // half of it: 56 pixels in a box of 112. `INSTRUMENT_ICON` is declared further down, which
    // works because it is read only while drawing.
    return (
        <div className="instrument-picture" style={{ width: size, height: size }}>
            {instrument.image ? <img src={instrument.image} alt="" draggable={false} /> : <Icon icon={INSTRUMENT_ICON} size={size / 2} />}
        </div>
    );
});

/** A trace over axes. */
export const INSTRUMENT_ICON = (
    <svg viewBox="0 0 24 24" fill="none" stroke="currentColor" strokeWidth="1.8" strokeLinecap="round" strokeLinejoin="round">
        <path d="M4 3.5V20h16.5" />
        <path d="M7 14c2.2 0 2-7.5 4.3-7.5S13.5 16 15.8 16s2-4.5 4.2-4.5" />
    </svg>
);

/** What a card of the instruments page shows, and wherever else an instrument is named with its state. */
export const InstrumentContent = observer(function InstrumentContent({ instrument, size }: { instrument: InstrumentObject; size: 'M' | 'S' }) {
    // `color` is either a colour for the mark or the word "loader", which puts a spinner in the
    // mark's place.
    const { color, label, error } = instrument.connectionState;
    const name = getDistinctName(instrument);
    return (
        <>
            <InstrumentPicture instrument={instrument} size={size === 'M' ? 112 : 56} />
            <div className="instrument-name" title={name}>
                {name}
            </div>
            <div className="instrument-state">
                {color === 'loader' ? <Loader size={12} /> : <StateMark color={color} />}
                <span>{label}</span>
                {error !== undefined && <Icon icon="material:error" size={14} className="instrument-state-error" title={error} />}
            </div>
        </>
    );
});
