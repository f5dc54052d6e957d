import { useEffect, useMemo, useRef } from 'react';
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { MarkdownWidget } from '../../common/dashboard/markdown.ts';
import { showPictures } from './markdown-pictures.ts';

interface TextProps {
    text: string;
    store: ProjectStore;
}

function Text({ text, store, toHtml }: TextProps & { toHtml: (text: string) => string }) {
    const element = useRef<HTMLDivElement>(null);
    const html = useMemo(() => toHtml(text), [text, toHtml]);
    useEffect(() => showPictures(element.current!, store), [html, store]);
    return <div ref={element} dangerouslySetInnerHTML={{ __html: html }} />;
}

const LazyText = makeLazyComponent(
    (_props: TextProps) => import('../../../ui/browser/html/markdown-html.ts'),
    ({ markdownToHtml }, props) => <Text toHtml={markdownToHtml} {...props} />
);

const Markdown = observer(({ component: widget, flowContext, children }: ComponentViewProps<MarkdownWidget>) => (
    <>
        {widget.text && <LazyText text={widget.text} store={flowContext.projectStore} />}
        {children}
    </>
));
registerView(MarkdownWidget, Markdown);
