import { type SyntheticEvent, useEffect, useMemo } from 'react';
import './media-player.css';

/** Plays a recording, as a video or as sound alone after its type. */
export function MediaPlayer({ blob }: { blob: Blob }) {
    const address = useMemo(() => URL.createObjectURL(blob), [blob]);
    useEffect(() => () => URL.revokeObjectURL(address), [address]);
    const Tag = blob.type.startsWith('video') ? 'video' : 'audio';
    return <Tag key={address} className="media-player" src={address} controls onLoadedMetadata={findLength} />;
}

/** Recorders don't write how long a recording is. The browser finds out when it's sent to the end. */
function findLength({ currentTarget: player }: SyntheticEvent<HTMLMediaElement>): void {
    if (player.duration !== Infinity) return;
    player.addEventListener('durationchange', () => (player.currentTime = 0), { once: true });
    player.currentTime = Number.MAX_SAFE_INTEGER;
}
