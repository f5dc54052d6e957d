import { bytesToCharacters, charactersToBytes } from './bytes.ts';

/** New browsers have a function of their own, which is a hundred times as quick. */
export const toBase64 = (bytes: Uint8Array & { toBase64?(): string }): string => bytes.toBase64?.() ?? btoa(bytesToCharacters(bytes));

export const fromBase64 = (text: string): Uint8Array => charactersToBytes(atob(text));
