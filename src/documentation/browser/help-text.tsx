import { useLayoutEffect, useRef } from 'react';
import { Alert } from '../../ui/browser/alert/alert.tsx';
import { markdownToHtml } from '../../ui/browser/html/markdown-html.ts';
import { PICTURE_SOURCE } from '../../ui/browser/html/picture-source.ts';
import { HELP_PICTURES } from '../common/documentation-service.ts';
import type { HelpEntry } from '../common/help-file.ts';

interface Props {
    entry: HelpEntry | undefined;
    /** For a page that stands beside the pictures, outside of the application. */
    generateHTML: boolean;
}

/** One help text. */
export function HelpText({ entry, generateHTML }: Props) {
    const element = useRef<HTMLDivElement>(null);
    const html = entry && markdownToHtml(entry.raw);
    useLayoutEffect(() => {
        if (element.current) showPictures(element.current, generateHTML);
    }, [html, generateHTML]);
    if (html === undefined) return <Alert>No description yet</Alert>;
    return <div ref={element} className="help-text" dangerouslySetInnerHTML={{ __html: html }} />;
}

/** Those of the help come with the application. Nothing is asked from the web. */
function showPictures(element: Element, generateHTML: boolean): void {
    for (const picture of element.querySelectorAll<HTMLImageElement>(`img[${PICTURE_SOURCE}]`)) {
        const source = picture.getAttribute(PICTURE_SOURCE)!;
        if (/^[a-z][a-z\d+.-]*:/i.test(source)) continue;
        const path = source.replace(/^\.\.\//, '');
        picture.src = generateHTML ? path : HELP_PICTURES + path.replace(/^images\//, '');
        picture.removeAttribute(PICTURE_SOURCE);
    }
}
