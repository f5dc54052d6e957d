import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserPipe } from './browser-pipe.ts';
import { launchBrowser } from './launch-browser.ts';

export interface PrintJob {
    /** The HTML of the body. It can reach nothing: no script runs, and no address is loaded. */
    content: string;
    styleSheet: string;
    /** The page setup, such as `landscape`, `pageSize` and `margins`. */
    options?: Record<string, unknown> | undefined;
}

/** Paper sizes in inches, portrait. */
const PAPERS: Record<string, [width: number, height: number]> = {
    A3: [11.69, 16.54],
    A4: [8.27, 11.69],
    A5: [5.83, 8.27],
    Letter: [8.5, 11],
    Legal: [8.5, 14],
    Tabloid: [11, 17]
};

/** Prints in a browser of its own without a window, so that prints at the same time never meet. */
export async function printToPdf(browserPath: string, job: PrintJob): Promise<Uint8Array> {
    const folder = await mkdtemp(join(tmpdir(), 'brivon-print-'));
    const offline = ['--host-resolver-rules=MAP * ~NOTFOUND', '--disable-extensions'];
    const browser = launchBrowser(browserPath, folder, ['--headless=new', ...offline, 'about:blank']);
    try {
        return await print(browser.pipe, job);
    } catch (error) {
        if (!browser.pipe.isClosed) throw error;
        const { code, lastWords } = await browser.exited;
        throw new Error(`The browser that prints has ended (status ${code}). It said: ${lastWords || 'nothing'}`, { cause: error });
    } finally {
        browser.pipe.send('Browser.close').catch(() => {});
        const timer = setTimeout(browser.kill, 3000);
        await browser.exited;
        clearTimeout(timer);
        // What the browser started ends a little later, and writes until then. A finished print waits for none of that.
        rm(folder, { recursive: true, force: true, maxRetries: 5 }).catch(error => console.error(`Removing ${folder} failed:`, error));
    }
}

async function print(pipe: BrowserPipe, { content, styleSheet, options }: PrintJob): Promise<Uint8Array> {
    const { targetId } = await pipe.send('Target.createTarget', { url: 'about:blank' });
    const { sessionId } = await pipe.send('Target.attachToTarget', { targetId, flatten: true });
    const send = (method: string, params = {}) => pipe.send(method, params, sessionId);
    await send('Page.enable');
    await send('Emulation.setScriptExecutionDisabled', { value: true });
    const loaded = new Promise<void>(resolve => pipe.on('Page.loadEventFired', () => resolve()));
    const { frameTree } = await send('Page.getFrameTree');
    await send('Page.setDocumentContent', { frameId: frameTree.frame.id, html: documentOf(content, styleSheet) });
    await Promise.race([loaded, new Promise(resolve => setTimeout(resolve, 5000))]);
    const { data } = await send('Page.printToPDF', { printBackground: true, ...pageSetup(options) });
    return Buffer.from(data, 'base64');
}

const documentOf = (content: string, styleSheet: string) => `<!doctype html>
<html><head><meta charset="utf-8"><title>Print - Brivon</title>
<style>${styleSheet.replaceAll('</', '<\\/')}</style>
<style>* { -webkit-print-color-adjust: exact; print-color-adjust: exact } html, body { height: auto; overflow: visible }</style>
</head><body>${content}</body></html>`;

/** What the browser takes as it is. */
const PLAIN_OPTIONS = ['landscape', 'displayHeaderFooter', 'headerTemplate', 'footerTemplate', 'printBackground', 'scale', 'pageRanges', 'preferCSSPageSize'];

/** The page setup in the browser's terms: sizes and margins in inches, the paper by its name or its size. */
function pageSetup(options: Record<string, any> = {}): Record<string, unknown> {
    const { pageSize, margins = {} } = options;
    const paper = typeof pageSize === 'string' ? PAPERS[pageSize] : pageSize && [pageSize.width, pageSize.height];
    const setup: Record<string, unknown> = {
        ...Object.fromEntries(PLAIN_OPTIONS.map(name => [name, options[name]])),
        paperWidth: paper?.[0],
        paperHeight: paper?.[1],
        marginTop: margins.top,
        marginBottom: margins.bottom,
        marginLeft: margins.left,
        marginRight: margins.right
    };
    return Object.fromEntries(Object.entries(setup).filter(([, value]) => value !== undefined));
}
