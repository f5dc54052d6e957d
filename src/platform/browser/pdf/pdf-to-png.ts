/** Under this name the build puts the reader's worker script. */
const WORKER = '/pages/pdf-worker.js';

const WIDTH = 640;

export interface PdfDocument {
    readonly pageCount: number;
    /** Draws a page, counted from 1, on a canvas that gets this width and the page's form. */
    drawPage(number: number, canvas: HTMLCanvasElement, width: number): Promise<void>;
    close(): Promise<void>;
}

/** Fails when the document can't be read. */
export async function openPdf(pdf: Uint8Array): Promise<PdfDocument> {
    // Large, and seldom needed.
    const { getDocument, GlobalWorkerOptions } = await import('pdfjs-dist');
    GlobalWorkerOptions.workerSrc = WORKER;
    // The reader takes the bytes away from whom it gets them.
    const loading = getDocument({ data: pdf.slice() });
    const close = () => loading.destroy();
    try {
        const opened = await loading.promise;
        return {
            pageCount: opened.numPages,
            drawPage: async (number, canvas, wanted) => {
                const page = await opened.getPage(number);
                const { width, height } = page.getViewport({ scale: 1 });
                canvas.width = wanted;
                canvas.height = Math.floor((wanted * height) / width);
                await page.render({ canvas, viewport: page.getViewport({ scale: wanted / width }) }).promise;
            },
            close
        };
    } catch (error) {
        await close();
        throw error;
    }
}

/** Draws the first page of a PDF document, 640 pixels wide. Answers a picture as a data URL; fails when the document can't be read. */
export async function pdfToPng(pdf: Uint8Array): Promise<string> {
    const opened = await openPdf(pdf);
    try {
        const canvas = document.createElement('canvas');
        await opened.drawPage(1, canvas, WIDTH);
        return canvas.toDataURL('image/png');
    } finally {
        await opened.close();
    }
}
