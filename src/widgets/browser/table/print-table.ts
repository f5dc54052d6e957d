import { sanitizeHtml } from '../../../ui/browser/html/sanitize-html.ts';
import type { Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { printPDF } from '../../../ui/browser/menu-bar/file-commands.ts';

/** On paper columns share another room than on the screen: each gets what its texts need. What is drawn into cells has no width of its own. */
function fitToPaper(table: HTMLElement): void {
    const cells = [...(table.querySelector<HTMLTableRowElement>('tbody > .tabulator-print-table-row:not(.tabulator-print-table-group)')?.cells ?? [])];
    const titles = [...(table.querySelector<HTMLTableRowElement>('thead > tr:last-child')?.cells ?? [])];
    if (cells.length !== titles.length) return;
    for (const [index, { style, firstElementChild }] of cells.entries()) {
        const title = titles[index]!.style;
        Object.assign(title, { paddingLeft: style.paddingLeft, paddingRight: style.paddingRight });
        if (!firstElementChild) title.width = '';
    }
}

/** Prints the rows that pass the present filters to a PDF file that the user names. */
export async function printTable({ options, modules }: Tabulator, printOptions: Record<string, unknown>): Promise<void> {
    const page = document.createElement('div');
    page.className = 'tabulator-print-fullscreen';
    const add = (className: string, markup: unknown) => {
        if (typeof markup !== 'string' || !markup) return;
        const part = document.createElement('div');
        part.className = className;
        part.innerHTML = sanitizeHtml(markup);
        page.append(part);
    };
    add('tabulator-print-header', options['printHeader']);
    const table = modules.export.generateTable(options['printConfig'], options['printStyled'] !== false, options['printRowRange'], 'print');
    // It brings the colours of the screen for its head; paper is always light.
    for (const part of table.querySelectorAll<HTMLElement>('thead, thead *')) part.style.removeProperty('background-color');
    fitToPaper(table);
    page.append(table);
    add('tabulator-print-footer', options['printFooter']);
    await printPDF(page.outerHTML, printOptions);
}
