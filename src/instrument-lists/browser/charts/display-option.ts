/*
 * Keeps the arrangement of the list charts as text in the view state, and checks it on reading.
 */
import { ViewText } from '../../../ui/browser/view-state.ts';

export type DisplayOption = 'split' | 'voltage' | 'current' | 'both';

export const DISPLAY_OPTIONS: readonly [option: DisplayOption, name: string][] = [
    ['split', 'Split'],
    ['voltage', 'Voltage'],
    ['current', 'Current'],
    ['both', 'Both']
];

const stored = new ViewText('instrument/window/lists/displayOption');

/** How the charts of lists are arranged in this window. */
export const displayOption = {
    // Text that matches no option, or none at all, counts as 'split', so callers get one of the
    // listed options.
    get value(): DisplayOption {
        return DISPLAY_OPTIONS.find(([option]) => option === stored.value)?.[0] ?? 'split';
    },
    set value(option) {
        stored.value = option;
    }
};
