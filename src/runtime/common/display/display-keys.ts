import { Key } from '../../../lvgl/common/constants/keys.ts';

const CODES: { [key: string]: number } = {
    ...{ ArrowRight: Key.right, ArrowLeft: Key.left, ArrowUp: Key.up, ArrowDown: Key.down, Escape: Key.escape, Backspace: Key.backspace },
    ...{ Delete: Key.delete, Enter: Key.enter, Tab: Key.next, Home: Key.home, End: Key.end }
};

/** What a display knows a key by; nothing for those that it doesn't have. */
export function getDisplayKey({ key, shiftKey }: { key: string; shiftKey: boolean }): number | undefined {
    if (key === 'Tab' && shiftKey) return Key.previous;
    return CODES[key] ?? (key.length === 1 ? key.charCodeAt(0) : undefined);
}
