/*
 * Shows a textarea over a coloured copy of its text and offers names while one types. A change
 * goes to the owner through onChange, and then offer() asks completeExpression() what fits before
 * the caret. act() decides what a key does with that offer, and accept() writes the chosen name
 * into the field. The text belongs to the owner and only the offer is state here; the error and
 * the colours are worked out anew from value on each render.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type Ref, useImperativeHandle, useRef, useState } from 'react';
import type { FlowProperty, PropertyInfo } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import type { FieldProps } from '../../../ui/browser/property/fields.tsx';
import { MIXED } from '../../../ui/browser/property/property-list.tsx';
import { type Completion, completeExpression } from './complete-expression.ts';
import { CompletionList } from './completion-list.tsx';
import { colorExpression, findExpressionError } from './expression-text.ts';
import { insertText, selectPlaceholder } from './placeholder.ts';
import './expression-field.css';

export interface ExpressionFieldProps extends Pick<FieldProps, 'id' | 'title' | 'label' | 'readOnly' | 'mixed' | 'invalid' | 'className'> {
    ref?: Ref<HTMLTextAreaElement>;
    value: string;
    onChange: (text: string) => void;
    /** Whose names the expressions can use. */
    object: QelObject;
    /**
     * Decides how the text is parsed, and whether Enter can finish the input or begins a new line.
     */
    kind: FlowProperty;
    propertyInfo: PropertyInfo;
    placeholder?: string | undefined;
    onSelect?: (() => void) | undefined;
    /** Enter, where the text is one expression: it begins no line there, as Shift+Enter does. */
    onFinish: () => void;
}

interface Offer {
    completions: readonly Completion[];
    /** -1 until the user goes into the list, where nothing in it begins as what was typed. */
    chosen: number;
}

/**
 * One shared object, so closing when nothing is open sets the same state again and changes
 * nothing.
 */
const NOTHING: Offer = { completions: [], chosen: 0 };

/**
 * A text of expressions, coloured and checked while it is typed. A plain field lies over the coloured text: dozens of them
 * cost no more than dozens of fields.
 */
export const ExpressionField = observer(function ExpressionField(props: ExpressionFieldProps) {
    const { value, onChange, object, kind, propertyInfo, readOnly, mixed, id, title, label, className, placeholder } = props;
    const field = useRef<HTMLTextAreaElement>(null);
    // Scrolled along with the field. CompletionList also measures in it where a word stands, since
    // a DOM range can't point at a letter inside a textarea.
    const colors = useRef<HTMLPreElement>(null);
    // The component needs the element itself, so it keeps its own ref and hands the same element
    // to the owner's.
    useImperativeHandle(props.ref, () => field.current!, []);
    const [{ completions, chosen }, setOffer] = useState(NOTHING);
    const close = () => setOffer(NOTHING);

    // When the objects differ the field is shown empty, so there is no common text to check.
    const error = mixed ? undefined : findExpressionError(object, kind, propertyInfo, value);
    const offer = (isAsked: boolean) => {
        // Read from the element and not from value: right after onChange this closure still holds
        // the text of the last render.
        const { value: text, selectionStart: caret, selectionEnd } = field.current!;
        if (caret !== selectionEnd) return close();
        const completions = completeExpression(object, kind, text, caret, isAsked);
        // If the best match is a guess, nothing is chosen, and Enter finishes the input instead of
        // taking it. "atform" only finds names that contain it, so chosen is -1; after Ctrl+Space
        // the first name is chosen even then.
        setOffer({ completions, chosen: completions[0]?.isGuess && !isAsked ? -1 : 0 });
    };
    const accept = ({ start, text }: Completion) => {
        // Widens the selection back to where the typed name begins, so that the insertion replaces
        // it. In "limit + pla" start is 8, and 8 to 11 gives way to "place".
        field.current!.setSelectionRange(start, field.current!.selectionEnd);
        insertText(field.current!, text);
        close();
    };
    // Tells whether the key was used up. The order of the branches counts: Enter without a choice
    // is handled before the exit for an empty list, so it finishes the input with no list open. In
    // template literals it falls through to the textarea.
    const act = ({ key, ctrlKey, shiftKey }: KeyboardEvent): boolean => {
        const count = completions.length;
        // Undefined while chosen is -1 or the list is empty. From -1 with three names, ArrowDown
        // leads to (-1 + 1) % 3 = 0 and ArrowUp to (0 + 3 - 1) % 3 = 2, the last.
        const choice = completions[chosen];
        if (ctrlKey && key === ' ' && !readOnly) offer(true);
        else if (key === 'Enter' && !shiftKey && !choice && !kind.endsWith('template-literal')) {
            close();
            props.onFinish();
        } else if (!count) return false;
        else if (key === 'ArrowDown') setOffer({ completions, chosen: (chosen + 1) % count });
        else if (key === 'ArrowUp') setOffer({ completions, chosen: (Math.max(chosen, 0) + count - 1) % count });
        else if (choice && ((key === 'Enter' && !shiftKey) || key === 'Tab')) accept(choice);
        else if (key === 'Escape') close();
        else return false;
        return true;
    };
    const onKeyDown = (event: KeyboardEvent) => {
        // While an input method is composing, Enter and the arrows belong to it. Keys that were
        // used are kept from the textarea and from handlers further out, so Escape closes just the
        // list.
        if (event.nativeEvent.isComposing || !act(event)) return;
        event.preventDefault();
        event.stopPropagation();
    };
    const message = error?.message ?? title;
    return (
        <span className={classNames('expression-field', (error || props.invalid) && 'expression-field-invalid', readOnly && 'expression-field-read-only', className)} title={message}>
            <pre ref={colors} aria-hidden className="property-code">
                {colorExpression(kind, mixed ? '' : value, error).map(({ text, className }, index) => (
                    <span key={index} className={className}>
                        {text}
                    </span>
                ))}{' '}
            </pre>
            <textarea
                ref={field}
                id={id}
                rows={1}
                aria-label={label}
                aria-invalid={error !== undefined || undefined}
                aria-autocomplete="list"
                className="property-code"
                spellCheck={false}
                value={mixed ? '' : value}
                placeholder={mixed ? MIXED : placeholder}
                readOnly={readOnly}
                onChange={event => {
                    onChange(event.currentTarget.value);
                    offer(false);
                }}
                onSelect={({ currentTarget }) => {
                    // A read-only field leaves the caret where the user put it, as there is
                    // nothing to fill in; the owner's onSelect is called in both cases.
                    if (!readOnly) selectPlaceholder(currentTarget);
                    props.onSelect?.();
                }}
                onScroll={({ currentTarget }) => (colors.current!.scrollTop = currentTarget.scrollTop)}
                onKeyDown={onKeyDown}
                onBlur={close}
            />
            {completions.length > 0 && <CompletionList completions={completions} chosen={chosen} text={colors.current!} onChoose={accept} />}
        </span>
    );
});
