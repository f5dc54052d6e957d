/*
 * Shows the bytes of an image item through an object URL, inside a frame that can be zoomed. The
 * zoom state lives here and is shared by the frame and the picture.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useObjectUrl } from '../../../ui/browser/use-object-url.ts';
import { HistoryItemPreview } from '../items/history-item-preview.tsx';
import type { FileHistoryItem } from './file-item.tsx';

/** A picture, small in the list and over the whole window after a click. */
export const ImagePreview = observer(function ImagePreview({ historyItem }: { historyItem: FileHistoryItem }) {
    const [zoom, setZoom] = useState(false);
    const url = useObjectUrl(historyItem.data, historyItem.mime);
    const toggleZoom = () => setZoom(!zoom);
    // Without a URL the frame stays empty. The picture itself takes clicks only while zoomed, to
    // close it again.
    return (
        <HistoryItemPreview className="image-preview" zoom={zoom} toggleZoom={toggleZoom}>
            {url && <img src={url} alt={historyItem.fileState.sourceFilePath ?? 'Received picture'} draggable={false} onClick={zoom ? toggleZoom : undefined} />}
        </HistoryItemPreview>
    );
});
