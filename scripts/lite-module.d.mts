/**
 * Types the compiling to WebAssembly, which goes to `moduleFile` by default.
 */
export const moduleFile: string;
export default function compileModule(outfile?: string): void;
