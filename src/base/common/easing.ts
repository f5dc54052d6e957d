type Easing = (progress: number) => number;

/** A curve that starts slowly, the same backwards, and half of each. */
const family = (name: string, easeIn: Easing): [string, Easing][] => {
    const easeOut: Easing = t => 1 - easeIn(1 - t);
    return [
        [`easeIn${name}`, easeIn],
        [`easeOut${name}`, easeOut],
        [`easeInOut${name}`, t => (t < 0.5 ? easeIn(2 * t) / 2 : (1 + easeOut(2 * t - 1)) / 2)]
    ];
};

const power =
    (exponent: number): Easing =>
    t =>
        t ** exponent;

const BACK = 1.70158;
/** Halves that belong together swing further. */
const BACK_IN_OUT = BACK * 1.525;
const back =
    (overshoot: number): Easing =>
    t =>
        t * t * ((overshoot + 1) * t - overshoot);

const elastic =
    (period: number): Easing =>
    t =>
        t === 0 || t === 1 ? t : -(2 ** (10 * (t - 1))) * Math.sin(((t - 1 - period / 4) * 2 * Math.PI) / period);

const bounceOut: Easing = t => {
    const steps: [limit: number, middle: number, height: number][] = [
        [1, 0, 0],
        [2, 1.5, 0.75],
        [2.5, 2.25, 0.9375],
        [2.75, 2.625, 0.984375]
    ];
    const [, middle, height] = steps.find(([limit]) => t < limit / 2.75) ?? steps[3]!;
    return 7.5625 * (t - middle / 2.75) ** 2 + height;
};

const inOut = (name: string, easeIn: Easing): [string, Easing] => family(name, easeIn)[2]!;

/** The standard easing equations by their names. A name's place in the table is its number for engines. */
export const easingFunctions: { readonly [name: string]: Easing } = Object.fromEntries([
    ['linear', t => t],
    ...family('Quad', power(2)),
    ...family('Cubic', power(3)),
    ...family('Quart', power(4)),
    ...family('Quint', power(5)),
    ...family('Sine', t => 1 - Math.cos((t * Math.PI) / 2)),
    ...family('Expo', t => (t === 0 ? 0 : 2 ** (10 * (t - 1)))),
    ...family('Circ', t => 1 - Math.sqrt(1 - t * t)),
    ...family('Back', back(BACK)).slice(0, 2),
    inOut('Back', back(BACK_IN_OUT)),
    ...family('Elastic', elastic(0.3)).slice(0, 2),
    inOut('Elastic', elastic(0.45)),
    ...family('Bounce', t => 1 - bounceOut(1 - t))
] as [string, Easing][]);
