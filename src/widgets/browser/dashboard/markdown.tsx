/*
 * Renders a widget's text as Markdown, followed by its children; when the text is empty only the
 * children appear.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { MarkdownText } from '../../../project/browser/markdown/markdown-text.tsx';
import { getWholeFilePath } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { MarkdownWidget } from '../../common/dashboard/markdown.ts';

const Markdown = observer(function Markdown({ component: widget, children }: ComponentViewProps<MarkdownWidget>) {
    // The owner stays the same object as long as the widget does, so a new render doesn't hand
    // MarkdownText a changed prop. Picture sources are resolved to whole paths through the widget.
    const owner = useMemo(() => ({ openedPath: getProjectStore(widget).openedPath, findPicture: (source: string) => getWholeFilePath(widget, source) }), [widget]);
    return (
        <>
            {widget.text && <MarkdownText text={widget.text} owner={owner} />}
            {children}
        </>
    );
});
registerView(MarkdownWidget, Markdown);
