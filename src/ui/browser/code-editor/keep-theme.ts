const COLORS = [
    'bg', 'bg-subtle', 'bg-raised', 'bg-hover', 'bg-selected', 'bg-selected-blurred', 'border', 'border-strong', 'text',
    'text-muted', 'accent', 'success', 'warning', 'danger', 'success-bg', 'warning-bg', 'danger-bg'
];

/** Ties an element to the colours of the present theme, so that it stays as it is until this is called again. */
export function keepTheme(element: HTMLElement, dark: boolean): void {
    const present = getComputedStyle(document.documentElement);
    for (const name of COLORS) element.style.setProperty(`--${name}`, present.getPropertyValue(`--${name}`));
    element.style.colorScheme = dark ? 'dark' : 'light';
}
