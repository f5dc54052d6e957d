import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { MarkdownText } from '../../../project/browser/markdown/markdown-text.tsx';
import { MarkdownWidget } from '../../common/dashboard/markdown.ts';

const Markdown = observer(function Markdown({ component: widget, flowContext, children }: ComponentViewProps<MarkdownWidget>) {
    const { projectStore } = flowContext;
    const findPicture = useCallback((source: string) => projectStore.getAbsoluteFilePath(source), [projectStore]);
    return (
        <>
            {widget.text && <MarkdownText text={widget.text} findPicture={findPicture} />}
            {children}
        </>
    );
});
registerView(MarkdownWidget, Markdown);
