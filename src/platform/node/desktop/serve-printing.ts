/*
 * Registers the route that turns a page's HTML into a PDF file. The request's body is the HTML;
 * its query has the target path and the page setup as JSON. The handler prints with the
 * application's own style sheet, writes the file, opens it and answers whether that worked.
 */
import { join } from 'node:path';
import { sourceRootDir } from '../../../base/node/application-folder.ts';
import { writeFileSafely } from '../../../base/node/safe-write.ts';
import { PRINT_PDF } from '../../common/windows/printing.ts';
import { type HttpRoutes, readBody } from '../server/routes.ts';
import { findBrowser, missingBrowserMessage } from './find-browser.ts';
import { openPath } from './open-outside.ts';
import { printToPdf } from './print-to-pdf.ts';
import { readPrintedStyleSheet } from './printed-style-sheet.ts';

/** In bytes. Of a table's row it takes some 2000. */
const LONGEST_CONTENT = 256 << 20;

/** Lets pages print into PDF files, which are shown then. */
export function servePrinting(routes: HttpRoutes): void {
    routes.post(PRINT_PDF, async ({ query, body }) => {
        const content = (await readBody(body, LONGEST_CONTENT)).toString();
        const browser = findBrowser();
        if (!browser) throw new Error(missingBrowserMessage());
        const path = query.get('path') ?? '';
        const styleSheet = await readPrintedStyleSheet(join(sourceRootDir(), 'pages/home.css'));
        // The print is complete before the writing starts, so a failed one leaves `path`
        // untouched.
        await writeFileSafely(path, await printToPdf(browser.path, { content, styleSheet, options: JSON.parse(query.get('options') ?? '{}') }));
        // The file exists by now, so a failure to open it is answered as `false`, not as an error.
        const isShown = await openPath(path).then(
            () => true,
            () => false
        );
        return { type: 'application/json', body: JSON.stringify(isShown) };
    });
}
