/*
 * Draws a comment step of a flow, whose HTML text is edited in place. A click swaps the cleaned
 * text for the rich text editor, each change goes straight into the project store, and leaving the
 * editor swaps back. The first change opens an undo group that stays open until the focus leaves
 * or the view goes away, so one visit is undone as a whole.
 */
import { observer } from 'mobx-react-lite';
import { type FocusEvent, useEffect, useRef, useState } from 'react';
import { registerView } from '../../pages/browser/views/component-views.ts';
import { ActionNode } from '../../pages/browser/views/action-node.tsx';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import { sanitizeHtml } from '../../ui/browser/html/sanitize-html.ts';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { loadRichTextEditor, RichTextEditor } from '../../ui/browser/rich-text/rich-text-editor.tsx';
import { CommentActionComponent } from '../common/basic/comment.ts';
import './comment.css';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';

/**
 * A collapsed comment gets no body, so its text view is unmounted and its open undo group closed.
 * Editing is off while the flow has a state or the runtime is active.
 */
const Comment = observer(({ component, flowContext }: { component: CommentActionComponent; flowContext: FlowContext }) => (
    <ActionNode
        component={component}
        flowContext={flowContext}
        titleEnd={component.collapsed && <Icon icon="material:arrow_drop_down" size={16} className="comment-folded" />}
        body={component.collapsed ? undefined : <CommentText component={component} canEdit={!flowContext.flowState && !flowContext.isRuntimeActive} />}
    />
));

registerView(CommentActionComponent, Comment);

/** The text is written where it stands, and belongs to the project at once. All that is written until the focus leaves is one step. */
const CommentText = observer(({ component, canEdit }: { component: CommentActionComponent; canEdit: boolean }) => {
    const [isEdited, setIsEdited] = useState(false);
    // Holds the open undo group between renders; undefined means that nothing was written since
    // the last one closed.
    const step = useRef<{ close(): void }>(undefined);
    const endStep = () => {
        step.current?.close();
        step.current = undefined;
    };
    // Closes the group when the view goes away without a blur. The first render's function will
    // do, since the ref is shared by all renders.
    useEffect(() => endStep, []);
    useEffect(() => {
        // What is typed right after the click belongs to the text.
        if (canEdit) void loadRichTextEditor();
    }, [canEdit]);
    const { text = '' } = component;
    const write = (html: string) => {
        const store = getProjectStore(component);
        // Opened by the first change only, so a click without typing leaves no empty step.
        step.current ??= store.undoManager.openGroup();
        store.updateObject(component, { text: html });
    };
    const leave = ({ currentTarget, relatedTarget }: FocusEvent) => {
        // Focus that moves within the editor, say to one of its buttons, doesn't end the step.
        // When it goes to nothing, relatedTarget is null, which is not contained, so editing ends.
        if (currentTarget.contains(relatedTarget)) return;
        endStep();
        setIsEdited(false);
    };
    if (isEdited && canEdit)
        return (
            <div className="comment-text qel-flow-editor-capture-pointers" onBlur={leave}>
                <RichTextEditor isHtml label="Comment" value={text} onChange={write} autoFocus />
            </div>
        );
    return (
        <div
            className="comment-text qel-flow-editor-capture-pointers"
            onClick={event => {
                // A click on a link is left to the link.
                if (!(event.target as Element).closest('a')) setIsEdited(true);
            }}
        >
            {text ? <div className="rich-text" dangerouslySetInnerHTML={{ __html: sanitizeHtml(text) }} /> : <div className="comment-hint">Click to write</div>}
        </div>
    );
});
