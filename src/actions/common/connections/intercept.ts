/**
 * Takes what comes away from everybody else until it is taken back. What nobody has read yet is dropped. Without a chunk it hears that
 * the connection has ended.
 */
export type Intercept = (chunk: Uint8Array | undefined) => void;
