import { decodeEscapes } from '../../../base/common/text.ts';
import type { ImageWriter } from './image-writer.ts';

/** Writes a text of a widget, whose "\n" and the like stand for the characters that they name. */
export function buildWidgetText(writer: ImageWriter, text: string | undefined, defaultText?: string): void {
    const written = text === undefined ? defaultText : decodeEscapes(text);
    if (written === undefined) writer.writeUint32(0);
    else writer.writeObjectOffset(() => writer.writeString(written));
}
