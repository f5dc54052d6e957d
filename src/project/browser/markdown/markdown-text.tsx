import { useEffect, useMemo, useRef } from 'react';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { type PictureOwner, showPictures } from './markdown-pictures.ts';

interface MarkdownTextProps {
    text: string;
    owner: PictureOwner;
}

function Text({ text, owner, toHtml }: MarkdownTextProps & { toHtml: (text: string) => string }) {
    const element = useRef<HTMLDivElement>(null);
    const html = useMemo(() => toHtml(text), [text, toHtml]);
    useEffect(() => showPictures(element.current!, owner), [html, owner]);
    return <div ref={element} dangerouslySetInnerHTML={{ __html: html }} />;
}

/** A text in Markdown that others wrote, with its pictures. Keep `owner` the same: with another one all pictures are read again. */
export const MarkdownText = makeLazyComponent(
    (_props: MarkdownTextProps) => import('../../../ui/browser/html/markdown-html.ts'),
    ({ markdownToHtml }, props) => <Text toHtml={markdownToHtml} {...props} />
);
