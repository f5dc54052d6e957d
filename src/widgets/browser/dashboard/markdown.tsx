import { useMemo } from 'react';
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { MarkdownWidget } from '../../common/dashboard/markdown.ts';

interface TextProps {
    text: string;
    toHtml: (text: string) => string;
}

function Text({ text, toHtml }: TextProps) {
    const html = useMemo(() => toHtml(text), [text, toHtml]);
    return <div dangerouslySetInnerHTML={{ __html: html }} />;
}

const LazyText = makeLazyComponent(
    (_props: { text: string }) => import('../../../ui/browser/html/markdown-html.ts'),
    ({ markdownToHtml }, { text }) => <Text text={text} toHtml={markdownToHtml} />
);

const Markdown = observer(({ component: widget, children }: ComponentViewProps<MarkdownWidget>) => (
    <>
        <LazyText text={widget.text ?? ''} />
        {children}
    </>
));
registerView(MarkdownWidget, Markdown);
