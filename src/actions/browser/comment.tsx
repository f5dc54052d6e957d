import { observer } from 'mobx-react-lite';
import { type FocusEvent, useRef, useState } from 'react';
import { registerView } from '../../pages/browser/views/component-views.ts';
import { ActionNode } from '../../pages/browser/views/action-node.tsx';
import type { FlowContext } from '../../pages/common/drawing/flow-context.ts';
import { getProjectStore } from '../../project/common/model/object-tree.ts';
import { sanitizeHtml } from '../../ui/browser/html/sanitize-html.ts';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { RichTextEditor } from '../../ui/browser/rich-text/rich-text-editor.tsx';
import { CommentActionComponent } from '../common/basic/comment.ts';
import './comment.css';

const Comment = observer(({ component, flowContext }: { component: CommentActionComponent; flowContext: FlowContext }) => (
    <ActionNode
        component={component}
        flowContext={flowContext}
        titleEnd={component.collapsed && <Icon icon="material:arrow_drop_down" size={16} className="comment-folded" />}
        body={component.collapsed ? undefined : <CommentText component={component} canEdit={!flowContext.flowState && !flowContext.isRuntimeActive} />}
    />
));

registerView(CommentActionComponent, Comment);

/** The text is written where it stands. It is saved, as one step, when the focus leaves it. */
const CommentText = observer(({ component, canEdit }: { component: CommentActionComponent; canEdit: boolean }) => {
    const [isEdited, setIsEdited] = useState(false);
    const written = useRef<string>(undefined);
    const { text = '' } = component;
    const save = ({ currentTarget, relatedTarget }: FocusEvent) => {
        if (currentTarget.contains(relatedTarget)) return;
        if (written.current !== undefined) getProjectStore(component).updateObject(component, { text: written.current });
        written.current = undefined;
        setIsEdited(false);
    };
    if (isEdited && canEdit)
        return (
            <div className="comment-text qel-flow-editor-capture-pointers" onBlur={save}>
                <RichTextEditor isHtml label="Comment" value={text} onChange={html => (written.current = html)} autoFocus />
            </div>
        );
    return (
        <div
            className="comment-text qel-flow-editor-capture-pointers"
            onClick={event => {
                if (!(event.target as Element).closest('a')) setIsEdited(true);
            }}
        >
            {text ? <div className="rich-text" dangerouslySetInnerHTML={{ __html: sanitizeHtml(text) }} /> : <div className="comment-hint">Click to write</div>}
        </div>
    );
});
