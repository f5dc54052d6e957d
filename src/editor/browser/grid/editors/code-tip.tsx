/*
 * Draws a box with a tip: a text, a row with the caller's own controls and a copy button, and the
 * code in a read-only editor. Writing to the clipboard is asynchronous and the browser can refuse
 * it, so it runs inside `tellFailure`.
 */
import type { ReactNode } from 'react';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { CodeEditor } from '../../../../ui/browser/code-editor/code-editor.tsx';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import './code-tip.css';

interface Props {
    text: ReactNode;
    /**
     * Shown and copied from the same string, so what the user pastes is what he sees.
     */
    code: string;
    /** Stands beside the button that copies the code. */
    children?: ReactNode;
}

/** C code with which the user can begin in his own files. */
export const CodeTip = ({ text, code, children }: Props) => (
    <div className="code-tip">
        <strong>
            <Icon icon="material:lightbulb_outline" size={16} /> TIP
        </strong>
        <p>{text}</p>
        <div>
            {children}
            <IconAction icon="material:content_copy" title="Copy to Clipboard" onClick={() => void tellFailure(() => navigator.clipboard.writeText(code))} />
        </div>
        <CodeEditor mode="c_cpp" label="Code" value={code} onChange={() => {}} readOnly minLines={2} maxLines={50} />
    </div>
);
