import { createRoot } from 'react-dom/client';
import { flushSync } from 'react-dom';
import type { ComponentInfo } from '../common/component-info.ts';
import { ComponentContent } from './component-help.tsx';
import { makeFiles } from './make-files.ts';
import { documentation, type Model } from './model.ts';

/** Writes a page for each component that works by itself, beside a copy of the pictures. */
export async function generateHTMLFilesForAllComponents({ allComponentsNoSearchFilter }: Model): Promise<void> {
    const write = async (component: ComponentInfo) => {
        const { styles, script } = await documentation.readPageParts();
        await documentation.writeHtmlPage(component.name, makePage(component.name, styles, script, await drawComponent(component)));
    };
    const finish = async (tell: (text: string) => void) => {
        tell('Copying images folder...');
        await documentation.copyPictures();
    };
    await makeFiles(allComponentsNoSearchFilter, write, { finish });
}

const makePage = (title: string, styles: string, script: string, body: string) =>
    [
        '<!doctype html>',
        '<html lang="en">',
        '<head>',
        '<meta charset="UTF-8">',
        `<title>${title}</title>`,
        `<style>${styles}</style>`,
        `<script id="component-doc-script">${script.replace(/\s+/g, ' ')}</script>`,
        '</head>',
        '<body>',
        body,
        '</body>',
        '</html>',
        ''
    ].join('\n');

/** The browser's page of the component, as markup that needs nothing of the application. */
async function drawComponent(component: ComponentInfo): Promise<string> {
    const element = document.createElement('div');
    element.hidden = true;
    // The icons become pictures, in the colors that they have now: those of the pages, whatever the window has.
    element.dataset.theme = 'light';
    element.style.color = 'var(--text)';
    document.body.append(element);
    const root = createRoot(element);
    try {
        flushSync(() => root.render(<ComponentContent componentInfo={component} generateHTML />));
        const copy = element.cloneNode(true) as HTMLElement;
        const glyphs = [...element.querySelectorAll<HTMLElement>('.icon-glyph')];
        const copies = [...copy.querySelectorAll<HTMLElement>('.icon-glyph')];
        for (const [index, glyph] of glyphs.entries()) copies[index]!.replaceWith(await drawGlyph(glyph));
        return copy.innerHTML;
    } finally {
        root.unmount();
        element.remove();
    }
}

/** Drawn larger than it is shown, for fine screens and for printing. */
const SCALE = 4;

/** A glyph of the icon font, which others don't have, as a picture. */
async function drawGlyph(glyph: HTMLElement): Promise<HTMLImageElement> {
    const { fontSize, fontFamily, color } = getComputedStyle(glyph);
    const size = parseFloat(fontSize);
    const font = `${size * SCALE}px ${fontFamily}`;
    await document.fonts.load(font, glyph.textContent);
    const canvas = Object.assign(document.createElement('canvas'), { width: size * SCALE, height: size * SCALE });
    const context = canvas.getContext('2d')!;
    Object.assign(context, { font, fillStyle: color, textBaseline: 'middle', textAlign: 'center' });
    context.fillText(glyph.textContent, canvas.width / 2, canvas.height / 2);
    return Object.assign(document.createElement('img'), { src: canvas.toDataURL(), width: size, height: size, alt: '' });
}
