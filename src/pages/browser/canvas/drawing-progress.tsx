import { observer } from 'mobx-react-lite';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import type { Drawing } from './drawing.ts';
import './drawing-progress.css';

/** Tells in a corner of the canvas how far it is with what takes long. */
export const DrawingProgress = observer(function DrawingProgress({ drawing: { share } }: { drawing: Drawing }) {
    if (share === undefined) return null;
    return (
        <div className="drawing-progress">
            Drawing…
            <Loader progressPercent={Math.floor(share * 100)} />
        </div>
    );
});
