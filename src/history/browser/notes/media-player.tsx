import { type SyntheticEvent, useEffect, useMemo } from 'react';
import './media-player.css';

interface MediaPlayerProps {
    mimeType: string;
    /** An address inside the page. */
    source: string;
}

/** Plays a recording, as a video or as sound alone after its type. */
export function MediaPlayer({ mimeType, source }: MediaPlayerProps) {
    const Tag = mimeType.startsWith('video') ? 'video' : 'audio';
    return <Tag className="media-player" src={source} controls onLoadedMetadata={findLength} />;
}

export function BlobPlayer({ blob }: { blob: Blob }) {
    const address = useMemo(() => URL.createObjectURL(blob), [blob]);
    useEffect(() => () => URL.revokeObjectURL(address), [address]);
    return <MediaPlayer mimeType={blob.type} source={address} />;
}

/** Recorders don't write how long a recording is. The browser finds out when it's sent to the end. */
function findLength({ currentTarget: player }: SyntheticEvent<HTMLMediaElement>): void {
    if (player.duration !== Infinity) return;
    player.addEventListener('durationchange', () => (player.currentTime = 0), { once: true });
    player.currentTime = Number.MAX_SAFE_INTEGER;
}
