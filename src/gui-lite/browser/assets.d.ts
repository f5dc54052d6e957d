/**
 * Types an imported .wasm file as its raw bytes.
 */
declare module '*.wasm' {
    const bytes: Uint8Array<ArrayBuffer>;
    export default bytes;
}
