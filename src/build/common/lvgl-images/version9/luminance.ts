export const sRGB_to_linear = (value: number): number => (value < 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);
export const linear_to_sRGB = (value: number): number => (value <= 0.0031308 ? value * 12.92 : 1.055 * value ** (1 / 2.4) - 0.055);

const linear = Float64Array.from({ length: 256 }, (_, value) => sRGB_to_linear(value / 255));

/** How bright a colour is to the eye, as a shade of grey. */
export const toLuminance = (r: number, g: number, b: number): number =>
    Math.floor(linear_to_sRGB(0.2126 * linear[r]! + 0.7152 * linear[g]! + 0.0722 * linear[b]!) * 255);
