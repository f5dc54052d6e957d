import { reaction } from 'mobx';
import { useEffect, useState } from 'react';

/** In milliseconds: as long as the surface needs to be drawn sharply again. */
const SETTLE_TIME = 150;

/** The scale of a view once it has come to rest. What is drawn with it costs nothing while the user zooms. */
export function useSettledScale(transform: { readonly scale: number }): number {
    const [scale, setScale] = useState(transform.scale);
    useEffect(() => {
        setScale(transform.scale);
        return reaction(() => transform.scale, setScale, { delay: SETTLE_TIME });
    }, [transform]);
    return scale;
}
