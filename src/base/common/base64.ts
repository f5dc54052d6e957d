import { bytesToCharacters, charactersToBytes } from './bytes.ts';

export const toBase64 = (bytes: Uint8Array): string => btoa(bytesToCharacters(bytes));

export const fromBase64 = (text: string): Uint8Array => charactersToBytes(atob(text));
