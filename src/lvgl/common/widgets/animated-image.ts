/*
 * Plays a list of pictures by letting the engine's clock run an index over it and setting the
 * inherited src. Duration and repeat count are read when start is called, so they have to be set
 * before.
 */
import type { ImageSource } from '../draw/image.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvObject } from '../objects/object.ts';
import { Image } from './image.ts';

/** Shows one picture after the other. */
export class AnimatedImage extends Image {
    private sources: (ImageSource | string | undefined)[] = [];
    duration = 500;
    repeatCount = Infinity;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'animimg');
    }

    setSources(sources: (ImageSource | string | undefined)[]): void {
        this.sources = sources;
        this.src = sources[0];
    }

    start(): void {
        this.engine.clock.animate(this, 'pictures', {
            from: 0,
            to: this.sources.length,
            duration: this.duration,
            repeatCount: this.repeatCount,
            // The index reaches the length itself: of three pictures, 3 gives the first in version
            // 8 and the third in 9.
            apply: index => {
                const { length } = this.sources;
                // In version 8 the first picture comes once more at the end, and stays.
                const source = this.sources[this.engine.traits.isVersion8 ? index % length : Math.min(length - 1, index)];
                if (source !== this.src) this.src = source;
            }
        });
    }
}
