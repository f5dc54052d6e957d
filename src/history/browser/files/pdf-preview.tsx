/*
 * Shows a PDF as a picture of its first page, and as a scrollable list of pages while zoomed. The
 * document is opened for the list when zooming in and closed when the list goes away, and each
 * page waits to be drawn until it is seen.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { openPdf, pdfToPng, type PdfDocument } from '../../../platform/browser/pdf/pdf-to-png.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { HistoryItemPreview } from '../items/history-item-preview.tsx';
import type { FileHistoryItem } from './file-item.tsx';

/** The first page of a document, and all pages after a click. */
export const PdfPreview = observer(function PdfPreview({ historyItem }: { historyItem: FileHistoryItem }) {
    const [zoom, setZoom] = useState(false);
    const [picture, setPicture] = useState<string>();
    const { data } = historyItem;
    // Runs again when the data arrives or changes. If the conversion fails, the error is only
    // logged and the icon remains.
    useEffect(() => {
        if (data) pdfToPng(data).then(setPicture, error => console.error('PDF to PNG error', error));
    }, [data]);
    return (
        <HistoryItemPreview className="pdf-preview" zoom={zoom} toggleZoom={() => setZoom(!zoom)}>
            {zoom && data ? <PdfPages data={data} /> : picture ? <img src={picture} alt="First page" draggable={false} /> : <Icon icon="material:picture_as_pdf" size={96} />}
        </HistoryItemPreview>
    );
});

function PdfPages({ data }: { data: Uint8Array }) {
    const [pdf, setPdf] = useState<PdfDocument>();
    const [problem, setProblem] = useState('');
    useEffect(() => {
        const opening = openPdf(data);
        opening.then(setPdf, error => setProblem((error as Error).message));
        // Closing is chained to the opening, so a document that finishes opening after the list
        // has gone is closed too. A failed opening has been handled above and is ignored here.
        return () => void opening.then(opened => opened.close()).catch(() => {});
    }, [data]);
    if (problem) return <div className="pdf-problem">{`The document can't be shown: ${problem}`}</div>;
    if (!pdf) return <Loader centered />;
    return (
        <div className="pdf-pages" tabIndex={0}>
            {Array.from({ length: pdf.pageCount }, (_, index) => (
                <PdfPage key={index} pdf={pdf} number={index + 1} />
            ))}
        </div>
    );
}

/** Drawn when it comes into view. */
function PdfPage({ pdf, number }: { pdf: PdfDocument; number: number }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    useEffect(() => {
        // Disconnected at the first sight of the page, so scrolling back and forth doesn't draw it
        // again.
        const observer = new IntersectionObserver(entries => {
            if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
            observer.disconnect();
            // The width is in device pixels to keep the text sharp: 600 CSS pixels at a ratio of 2
            // ask for 1200.
            pdf.drawPage(number, canvas.current!, canvas.current!.clientWidth * devicePixelRatio).catch(error => console.error(`Page ${number} can't be drawn:`, error));
        });
        observer.observe(canvas.current!);
        return () => observer.disconnect();
    }, [pdf, number]);
    return <canvas ref={canvas} aria-label={`Page ${number}`} />;
}
