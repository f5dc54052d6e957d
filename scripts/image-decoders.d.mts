/*
 * Types the esbuild plugin that bundles image decoders with their WebAssembly.
 */
import type { Plugin } from 'esbuild';

export const decodersOfImages: Plugin;
