import { reaction } from 'mobx';
import { useEffect, useState } from 'react';

/** In milliseconds: as long as the surface needs to be drawn sharply again. */
const SETTLE_TIME = 150;

/** The scale of a view once it has come to rest. What is drawn with it costs nothing while the user zooms. */
export function useSettledScale(transform: { readonly scale: number }): number {
    const [scale, setScale] = useState(transform.scale);
    useEffect(() => {
        setScale(transform.scale);
        // Each change begins the wait anew; the delay that a reaction can have would let one through in between.
        let resting: ReturnType<typeof setTimeout> | undefined;
        const stop = reaction(
            () => transform.scale,
            scale => {
                clearTimeout(resting);
                resting = setTimeout(() => setScale(scale), SETTLE_TIME);
            }
        );
        return () => {
            stop();
            clearTimeout(resting);
        };
    }, [transform]);
    return scale;
}
