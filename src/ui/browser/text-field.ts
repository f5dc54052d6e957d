const NO_TEXT = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit'];

/** Whether the user types text into this element. */
export function isTextField(element: Element | null): element is HTMLElement {
    if (element instanceof HTMLInputElement) return !NO_TEXT.includes(element.type);
    return element instanceof HTMLTextAreaElement || (element instanceof HTMLElement && element.isContentEditable);
}
