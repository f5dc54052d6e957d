import { useLayoutEffect, useRef } from 'react';
import './media-player.css';

interface MediaPlayerProps {
    mimeType: string;
    /** The recording, or an address inside the page. */
    source: Blob | string;
    /** Whose recording it is, in a list that draws only what can be seen: it plays on while the item is out of view. */
    item?: object;
}

const players = new WeakMap<object, HTMLMediaElement>();

/** Plays a recording, as a video or as sound alone after its type. */
export function MediaPlayer({ mimeType, source, item }: MediaPlayerProps) {
    const place = useRef<HTMLDivElement>(null);
    useLayoutEffect(() => {
        const player = (item && players.get(item)) ?? createPlayer(mimeType, source);
        if (item) players.set(item, player);
        const frame = place.current!;
        frame.append(player);
        return () => {
            const release = () => {
                if (item) players.delete(item);
                player.remove();
                URL.revokeObjectURL(player.src);
            };
            const waitingRoom = frame.closest('.history-list')?.querySelector('.history-players');
            if (!item || !waitingRoom || player.paused) return release();
            // Should the list go, the browser pauses what plays in it.
            waitingRoom.append(player);
            player.onpause = () => player.parentElement === waitingRoom && release();
        };
    }, [mimeType, source, item]);
    return <div ref={place} />;
}

/** For an item that is dropped. */
export const stopPlaying = (item: object): void => players.get(item)?.pause();

function createPlayer(mimeType: string, source: Blob | string): HTMLMediaElement {
    const player = document.createElement(mimeType.startsWith('video') ? 'video' : 'audio');
    player.className = 'media-player';
    player.controls = true;
    player.src = typeof source === 'string' ? source : URL.createObjectURL(source);
    player.addEventListener('loadedmetadata', () => findLength(player));
    return player;
}

/** Recorders don't write how long a recording is. The browser finds out when it's sent to the end. */
function findLength(player: HTMLMediaElement): void {
    if (player.duration !== Infinity) return;
    player.addEventListener('durationchange', () => (player.currentTime = 0), { once: true });
    player.currentTime = Number.MAX_SAFE_INTEGER;
}
