import { MODIFIERS } from '../../base/common/keybindings.ts';

/** Text fields keep what is typed in them; those of this class leave the tabulator to the flow. */
const LEAVES_TABS = 'brivon-disable-default-tab-handling';

/** What a flow hears of a pressed key, such as "ControlShiftTab" or "a"; nothing when the key belongs to a field that has the focus. */
export function getPageKey({ key, ctrlKey, altKey, shiftKey, target }: KeyboardEvent): string | undefined {
    if (MODIFIERS.includes(key)) return undefined;
    const text = `${ctrlKey ? 'Control' : ''}${altKey ? 'Alt' : ''}${shiftKey ? 'Shift' : ''}${key}`;
    if (text === 'Escape' || /^F./.test(text) || !(target instanceof HTMLElement)) return text;
    if (target.matches('select, textarea') || target.isContentEditable) return undefined;
    const isTab = text === 'Tab' || text === 'ShiftTab';
    return target instanceof HTMLInputElement && !(isTab && target.classList.contains(LEAVES_TABS)) ? undefined : text;
}
