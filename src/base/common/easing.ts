/** The usual curves of animations: from 0 to 1 while the progress goes from 0 to 1. Devices know them by their place in this list. */
type Curve = (progress: number) => number;

const { PI, pow, sin, cos, sqrt } = Math;

const BACK = 1.70158;
/**
 * `both` halves the curve and with it the swing below 0, so this one swings further: easeInOutBack
 * reaches about -0.1 at 0.25.
 */
const BACK_BOTH = BACK * 1.525;
const ELASTIC = (2 * PI) / 3;
const ELASTIC_BOTH = (2 * PI) / 4.5;

const easeIn =
    (power: number): Curve =>
    x =>
        pow(x, power);
/**
 * Turns the curve by 180 degrees, so a slow start becomes a slow end. Doing it twice gives the
 * first curve back.
 */
const reversed =
    (curve: Curve): Curve =>
    x =>
        1 - curve(1 - x);
/** The first half as the curve goes, the second half as it comes back. */
const both =
    (curve: Curve): Curve =>
    x =>
        x < 0.5 ? curve(2 * x) / 2 : 1 - curve(2 - 2 * x) / 2;

const inSine: Curve = x => 1 - cos((x * PI) / 2);
/**
 * The power alone would give 2 ** -10 at 0, not 0.
 */
const inExpo: Curve = x => (x === 0 ? 0 : pow(2, 10 * x - 10));
const inCirc: Curve = x => 1 - sqrt(1 - x * x);
const inBack: Curve = x => (BACK + 1) * x * x * x - BACK * x * x;
const inBackBoth: Curve = x => (BACK_BOTH + 1) * x * x * x - BACK_BOTH * x * x;
const inElastic: Curve = x => (x === 0 || x === 1 ? x : -pow(2, 10 * x - 10) * sin((x * 10 - 10.75) * ELASTIC));
/**
 * Both branches give 0.5 in the middle, where the wave is -1, so the curve has no jump there.
 */
const inOutElastic: Curve = x => {
    if (x === 0 || x === 1) return x;
    const wave = sin((20 * x - 11.125) * ELASTIC_BOTH);
    return x < 0.5 ? -(pow(2, 20 * x - 10) * wave) / 2 : (pow(2, -20 * x + 10) * wave) / 2 + 1;
};

/**
 * Four parabolas that touch 1 where they meet; the added numbers are the low points of the later
 * ones. At 0.5 the second gives 0.0156 + 0.75 = 0.766.
 */
function outBounce(x: number): number {
    const [n, d] = [7.5625, 2.75];
    if (x < 1 / d) return n * x * x;
    if (x < 2 / d) return n * (x - 1.5 / d) ** 2 + 0.75;
    if (x < 2.5 / d) return n * (x - 2.25 / d) ** 2 + 0.9375;
    return n * (x - 2.625 / d) ** 2 + 0.984375;
}
const inBounce = reversed(outBounce);

const family = (name: string, curve: Curve, inOut = both(curve)): [string, Curve][] => [
    [`easeIn${name}`, curve],
    [`easeOut${name}`, reversed(curve)],
    [`easeInOut${name}`, inOut]
];

/**
 * The order is part of the result, since `getEasingFunctionCode` returns the place: an entry put
 * in between would shift all codes after it.
 */
export const easingFunctions: ReadonlyMap<string, Curve> = new Map<string, Curve>([
    ['linear', x => x],
    ...family('Quad', easeIn(2)),
    ...family('Cubic', easeIn(3)),
    ...family('Quart', easeIn(4)),
    ...family('Quint', easeIn(5)),
    ...family('Sine', inSine),
    ...family('Expo', inExpo),
    ...family('Circ', inCirc),
    ...family('Back', inBack, both(inBackBoth)),
    ...family('Elastic', inElastic, inOutElastic),
    ...family('Bounce', inBounce)
]);

const names = [...easingFunctions.keys()];

/** Names that nobody knows count as "linear". */
export const getEasingFunctionCode = (name: string): number => Math.max(names.indexOf(name), 0);

/**
 * An unknown name runs as "linear", in line with its code 0. The progress isn't clamped here.
 */
export const ease = (name: string, progress: number): number => (easingFunctions.get(name) ?? easingFunctions.get('linear')!)(progress);
