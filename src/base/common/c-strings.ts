const ESCAPES: Record<string, string> = { '"': '\\"', '\n': '\\n', '\r': '\\r', '\t': '\\t', '\\': '\\\\' };

/** The text as a string literal of C. Escapes that it already has ("\n", "\r", "\t" and "\u00b0") stay as they are. */
export function escapeCString(text: string): string {
    return `"${text.replace(/["\n\r\t]|\\(?![nrt]|u[\da-fA-F]{4})/g, character => ESCAPES[character]!)}"`;
}
