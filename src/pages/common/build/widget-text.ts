import type { ImageWriter } from './image-writer.ts';

/** Writes a text of a widget, whose "\n" and the like stand for the characters that they name. */
export function buildWidgetText(writer: ImageWriter, text: string | undefined, defaultText?: string): void {
    const written = text === undefined ? defaultText : unescape(text);
    if (written === undefined) writer.writeUint32(0);
    else writer.writeObjectOffset(() => writer.writeString(written));
}

/** What can't be the inside of a string literal is meant as it stands. */
function unescape(text: string): string {
    try {
        return JSON.parse(`"${text}"`) as string;
    } catch {
        return text;
    }
}
