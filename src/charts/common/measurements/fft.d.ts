declare module 'fft.js' {
    /** Sizes are powers of two from 2 on. Complex numbers stand as real and imaginary part, one after the other. */
    export default class FFT {
        constructor(size: number);
        transform(output: Float64Array, input: Float64Array): void;
        /** Fills the first half of the output. */
        realTransform(output: Float64Array, input: Float64Array): void;
    }
}
