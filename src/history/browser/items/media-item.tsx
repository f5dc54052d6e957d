/*
 * Shows a recording with a player, its type and size, and its note. The type comes from the
 * message and the bytes from the item's data; Player joins them into a Blob, both for the
 * thumbnails and for the full row. Notes are left to AnnotatedHistoryItem, which renders them and
 * the action that adds one.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { formatBytes } from '../../../base/common/sizes.ts';
import { RECORD_AUDIO_ICON, RECORD_VIDEO_ICON } from '../../../ui/browser/icon/named-icons.tsx';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryItemView } from '../model/history-item.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { MediaPlayer } from '../notes/media-player.tsx';
import { AnnotatedHistoryItem } from './annotated-item.tsx';
import { type ItemViewProps, ItemWithIcon } from './item-head.tsx';
import { PreventDraggable } from './prevent-draggable.tsx';
import './media-item.css';

/** A recording. Its message tells the type, its data are the recorded bytes. */
export class MediaHistoryItem extends AnnotatedHistoryItem {
    /**
     * The cast checks nothing at run time. Both views rely on a mimeType being there, and the icon
     * on its being a string.
     */
    get mediaHistoryItemMessage(): { mimeType: string } {
        return this.messageObject as { mimeType: string };
    }

    /**
     * A thumbnail is the bare player, without head, title or note.
     */
    override getListItemElement(appStore: HistoryAppStore, viewType: HistoryItemView) {
        if (viewType === 'thumbs') return <Player historyItem={this} />;
        return <MediaHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

const Player = observer(function Player({ historyItem }: { historyItem: MediaHistoryItem }) {
    const { data } = historyItem;
    const { mimeType } = historyItem.mediaHistoryItemMessage;
    // The Blob is kept until the bytes or the type change, so that drawing the item again doesn't
    // hand the player a new source. Without data there is no Blob and no player.
    const blob = useMemo(() => data && new Blob([data as Uint8Array<ArrayBuffer>], { type: mimeType }), [data, mimeType]);
    return <PreventDraggable>{blob && <MediaPlayer mimeType={mimeType} source={blob} item={historyItem} />}</PreventDraggable>;
});

export const MediaHistoryItemComponent = observer(function MediaHistoryItemComponent(props: ItemViewProps<MediaHistoryItem>) {
    const { historyItem } = props;
    // Without data the title is the type alone, with no size.
    const { data } = historyItem;
    const { mimeType } = historyItem.mediaHistoryItemMessage;
    return (
        <ItemWithIcon {...props} icon={mimeType.startsWith('video') ? RECORD_VIDEO_ICON : RECORD_AUDIO_ICON}>
            <div className="media-item-title">
                {mimeType}
                {data && `: ${formatBytes(data.length)}`}
            </div>
            <div className="media-item-player">
                <Player historyItem={historyItem} />
                {historyItem.renderAddNoteAction()}
            </div>
            {historyItem.renderNote()}
        </ItemWithIcon>
    );
});

registerHistoryItem({ accepts: ['activity-log/media'], create: (...row) => new MediaHistoryItem(...row) });
