import { charactersToBytes } from '../../base/common/bytes.ts';
import { textOfBytes } from '../../base/common/text-of-bytes.ts';

/** What an instrument has said is kept as one character for each byte. Where the bytes are UTF-8, this is what they mean. */
export function readableText(text: string): string {
    if (!/[\x80-\xff]/.test(text) || /[^\0-\xff]/.test(text)) return text;
    return textOfBytes(charactersToBytes(text), 'either');
}
