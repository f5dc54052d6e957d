/*
 * Builds context menus for places where no view has shown its own. One window listener takes
 * ordinary `contextmenu` events and picks entries by the element under the pointer; the other
 * takes frame events, which bring their text and link along. Both end in `showContextMenu`, and
 * the returned function removes both listeners.
 */
import { openLink } from '../../../platform/browser/windows/current-window.ts';
import { FRAME_MENU, type FrameMenu } from '../../../platform/common/windows/frame-menu.ts';
import type { EditRole } from '../../../platform/common/windows/menu.ts';
import { type ContextMenuEntry, showContextMenu } from '../menu/context-menu.tsx';
import { isTextField } from '../text-field.ts';
import { editText, isTextSelected } from './edit-text.ts';

/** Gives text fields, selected text, links and pictures a menu wherever a view has none of its own. */
export function listenForTextMenu(): () => void {
    const open = (event: MouseEvent) => {
        // The listener sits on the window in the bubbling phase, so views come first; one that
        // prevented the default keeps its own menu.
        if (event.defaultPrevented) return;
        showContextMenu(event, entriesFor(event.target as Element));
    };
    addEventListener('contextmenu', open);
    addEventListener(FRAME_MENU, openOverFrame);
    return () => {
        removeEventListener('contextmenu', open);
        removeEventListener(FRAME_MENU, openOverFrame);
    };
}

function openOverFrame(event: Event) {
    const { x, y, text, link } = (event as CustomEvent<FrameMenu>).detail;
    const { left, top } = (event.target as Element).getBoundingClientRect();
    const copy = { text: 'Copy', onClick: () => void navigator.clipboard.writeText(text) };
    // The frame's coordinates count from its own corner: with the element at left 100, an x of 20
    // becomes 120. Text of blanks alone gets no Copy entry.
    showContextMenu(new MouseEvent('contextmenu', { clientX: left + x, clientY: top + y }), joinGroups([text.trim() ? [copy] : [], link ? linkEntries(link) : []]));
}

function entriesFor(target: Element): ContextMenuEntry[] {
    const field = target.closest('input, textarea, [contenteditable]');
    // A text field wins over everything else, so a link or selection in it adds no entries of its
    // own.
    if (isTextField(field)) return fieldEntries(field);
    const link = target.closest('a[href]');
    // The groups can add up, as for a picture inside a link. Links to the page's own origin get no
    // entries.
    return joinGroups([
        isTextSelected() ? [edit('Copy', 'Copy')] : [],
        link instanceof HTMLAnchorElement && link.origin !== location.origin ? linkEntries(link.href) : [],
        target instanceof HTMLImageElement ? imageEntries(target) : []
    ]);
}

/**
 * Empty groups go first, so a separator stands only between two filled ones. Copy, nothing and two
 * link entries give Copy, separator, and the two.
 */
const joinGroups = (groups: ContextMenuEntry[][]): ContextMenuEntry[] =>
    groups.filter(group => group.length).flatMap((group, index) => (index ? ['separator', ...group] : group));

const edit = (text: string, role: EditRole, isEnabled = true): ContextMenuEntry => ({ text, disabled: !isEnabled, onClick: () => editText(role) });

function fieldEntries(field: HTMLElement): ContextMenuEntry[] {
    const isReadOnly = 'readOnly' in field && field.readOnly === true;
    // Inputs and text areas keep their own selection range; equal ends, such as 3 and 3, are only
    // a caret. Other editable elements use the selection of the page.
    const hasSelection = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement ? field.selectionStart !== field.selectionEnd : isTextSelected();
    return [
        edit('Undo', 'Undo', !isReadOnly),
        edit('Redo', 'Redo', !isReadOnly),
        'separator',
        edit('Cut', 'Cut', hasSelection && !isReadOnly),
        edit('Copy', 'Copy', hasSelection),
        edit('Paste', 'Paste', !isReadOnly),
        'separator',
        edit('Select All', 'SelectAll')
    ];
}

const linkEntries = (href: string): ContextMenuEntry[] => [
    { text: 'Open Link', onClick: () => void openLink(href) },
    { text: 'Copy Link Address', onClick: () => void navigator.clipboard.writeText(href) }
];

const imageEntries = (image: HTMLImageElement): ContextMenuEntry[] => [
    { text: 'Copy Image', onClick: () => void copyImage(image) },
    // Its dialog is loaded only now: the menu has to be there before all else.
    { text: 'Save Image', onClick: () => void import('./save-image.ts').then(({ saveImage }) => saveImage(image)) }
];

/** The clipboard takes PNG pictures alone. */
async function copyImage(image: HTMLImageElement) {
    // The natural size keeps all pixels, however small the picture is shown.
    const canvas = new OffscreenCanvas(image.naturalWidth, image.naturalHeight);
    canvas.getContext('2d')!.drawImage(image, 0, 0);
    // The item takes the promise itself, so the write starts without waiting for the conversion.
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': canvas.convertToBlob({ type: 'image/png' }) })]);
}
