import type { Surface } from '../draw/surface.ts';

type Way = 'over' | 'move' | 'fade' | 'out';
interface Kind {
    way: Way;
    /** Where the screens go: -1 is to the left, or up. */
    x?: number;
    y?: number;
}

const to = (way: Way): Kind[] => [
    { way, x: -1 },
    { way, x: 1 },
    { way, y: -1 },
    { way, y: 1 }
];
const kinds: (Kind | undefined)[] = [undefined, ...to('over'), ...to('move'), { way: 'fade' }, { way: 'fade' }, ...to('out')];

/** One screen takes the place of another: the picture of the old one, and the new one as it is drawn meanwhile. */
export class ScreenTransition {
    progress = 0;
    private readonly before: Uint32Array;
    private readonly composed: Uint32Array;

    private constructor(
        private readonly kind: Kind,
        { pixels }: Surface
    ) {
        this.before = new Uint32Array(pixels.slice().buffer);
        this.composed = new Uint32Array(this.before.length);
    }

    /** Nothing for a kind that changes the screen at once. */
    static of(kind: number, frame: Surface): ScreenTransition | undefined {
        return kinds[kind] && new ScreenTransition(kinds[kind], frame);
    }

    compose(frame: Surface): Uint8Array {
        const { kind, before, composed, progress } = this;
        const after = new Uint32Array(frame.pixels.buffer, frame.pixels.byteOffset, before.length);
        const { width, height } = frame;
        const { way, x = 0, y = 0 } = kind;
        const gone = { x: Math.round(x * width * progress), y: Math.round(y * height * progress) };
        const coming = { x: gone.x - x * width, y: gone.y - y * height };
        const draw = (source: Uint32Array, { x: left, y: top }: { x: number; y: number }) => {
            const [first, last] = [Math.max(0, -left), Math.min(width, width - left)];
            for (let row = Math.max(0, top); row < Math.min(height, height + top); row++)
                if (last > first) composed.set(source.subarray((row - top) * width + first, (row - top) * width + last), row * width + first + left);
        };
        const HERE = { x: 0, y: 0 };
        if (way === 'fade') mix(before, after, Math.round(progress * 256), composed);
        else if (way === 'out') {
            draw(after, HERE);
            draw(before, gone);
        } else {
            draw(before, way === 'move' ? gone : HERE);
            draw(after, coming);
        }
        return new Uint8Array(composed.buffer);
    }
}

/** Two parts of a pixel at a time. */
function mix(from: Uint32Array, to: Uint32Array, share: number, into: Uint32Array): void {
    for (let i = 0; i < into.length; i++) {
        const [a, b] = [from[i]!, to[i]!];
        const low = ((a & 0xff00ff) * (256 - share) + (b & 0xff00ff) * share) >>> 8;
        const high = ((a >>> 8) & 0xff00ff) * (256 - share) + ((b >>> 8) & 0xff00ff) * share;
        into[i] = ((low & 0xff00ff) | (high & 0xff00ff00)) >>> 0;
    }
}
