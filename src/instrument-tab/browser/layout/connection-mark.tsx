import { observer } from 'mobx-react-lite';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { StateMark } from '../../../ui/browser/badge/badge.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import './instrument-view.css';

/** A dot while the instrument is connected, a spinner while that changes; nothing while it is idle. */
export const ConnectionMark = observer(function ConnectionMark({ instrument }: { instrument: InstrumentObject }) {
    if (instrument.connection.isIdle) return null;
    if (instrument.connection.isTransitionState) return <Loader size={12} className="connection-mark" />;
    return <StateMark color="green" label="Connected" />;
});
