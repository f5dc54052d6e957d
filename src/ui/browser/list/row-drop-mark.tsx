import type { DropMark } from './row-dragging.ts';

/** The line that shows where something dragged would go. It stands in the holder of the rows. */
export const RowDropMark = ({ mark }: { mark: DropMark | undefined }) =>
    mark && (
        <div className="row-drop-mark" style={{ left: mark.left, top: mark.top, width: mark.width }}>
            {mark.stem > 0 && <i style={{ height: mark.stem }} />}
        </div>
    );
