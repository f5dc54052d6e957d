/** How far something has gone at a moment; both go from 0 to 1. LVGL calculates in whole 1024ths, and its rounding can be seen. */
export type Path = (progress: number) => number;

export interface Paths {
    easeOut: Path;
    easeInOut: Path;
    spinner: Path;
}

const ONE = 1024;

export const steady: Path = progress => Math.floor(progress * ONE) / ONE;

/** The height of a curve from 0 to 1 that two more points pull at. */
const bend =
    (first: number, second: number): Path =>
    progress => {
        const t = Math.floor(progress * ONE);
        const rest = ONE - t;
        const squares = { t: (t * t) >> 10, rest: (rest * rest) >> 10 };
        return (Math.floor((3 * squares.rest * t * first) / ONE ** 2) + Math.floor((3 * rest * squares.t * second) / ONE ** 2) + ((squares.t * t) >> 10)) / ONE;
    };

/** A curve through 0, 0 and 1, 1, given like the timing functions of style sheets. */
const cubicBezier = (x1: number, y1: number, x2: number, y2: number): Path => {
    const curve = (first: number, second: number) => {
        const c = 3 * first;
        const b = 3 * (second - first) - c;
        const a = ONE - c - b;
        const at = (t: number) => (((((((a * t) >> 10) + b) * t) >> 10) + c) * t) >> 10;
        const slope = (t: number) => (((((3 * a * t) >> 10) + 2 * b) * t) >> 10) + c;
        return { at, slope };
    };
    const [x, y] = [curve(Math.trunc(x1 * ONE), Math.trunc(x2 * ONE)), curve(Math.trunc(y1 * ONE), Math.trunc(y2 * ONE))];
    return progress => {
        const wanted = Math.floor(progress * ONE);
        if (wanted <= 0 || wanted >= ONE) return wanted / ONE;
        let t = wanted;
        for (let i = 0; i < 8; i++) {
            const miss = x.at(t) - wanted;
            const slope = x.slope(t);
            if (Math.abs(miss) <= 1 || Math.abs(slope) <= 1) break;
            t -= Math.trunc((miss * ONE) / slope);
        }
        return y.at(t) / ONE;
    };
};

/** Version 8 takes the height of a curve at once; later the curve is followed as style sheets do. */
export const paths8: Paths = { easeOut: bend(900, 950), easeInOut: bend(50, 952), spinner: bend(50, 952) };
export const paths9: Paths = { easeOut: cubicBezier(0, 0, 0.58, 1), easeInOut: cubicBezier(0.42, 0, 0.58, 1), spinner: cubicBezier(0.42, 0.58, 0, 1) };
