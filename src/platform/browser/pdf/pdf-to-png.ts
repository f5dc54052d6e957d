/** Under this name the build puts the reader's worker script. */
const WORKER = '/pages/pdf-worker.js';

const WIDTH = 640;

/** Draws the first page of a PDF document, 640 pixels wide. Answers a picture as a data URL; fails when the document can't be read. */
export async function pdfToPng(pdf: Uint8Array): Promise<string> {
    // Large, and seldom needed.
    const { getDocument, GlobalWorkerOptions } = await import('pdfjs-dist');
    GlobalWorkerOptions.workerSrc = WORKER;
    // The reader takes the bytes away from whom it gets them.
    const loading = getDocument({ data: pdf.slice() });
    try {
        const page = await (await loading.promise).getPage(1);
        const { width, height } = page.getViewport({ scale: 1 });
        const canvas = document.createElement('canvas');
        canvas.width = WIDTH;
        canvas.height = Math.floor((WIDTH * height) / width);
        await page.render({ canvas, viewport: page.getViewport({ scale: WIDTH / width }) }).promise;
        return canvas.toDataURL('image/png');
    } finally {
        await loading.destroy();
    }
}
