import { useId, useLayoutEffect, useRef, useState, type CSSProperties, type KeyboardEvent, type MouseEvent, type ReactNode, type SyntheticEvent } from 'react';
import { IconAction } from '../action/actions.tsx';
import { Button } from '../action/button.tsx';
import { classNames } from '../class-names.ts';
import type { IconDescription } from '../icon/icon.tsx';
import { blockWindow, cycleFocus, focusFirst } from '../popover/modality.ts';
import './dialog.css';

/** A button of a dialog's footer; one without text is drawn as an icon action. */
export interface DialogButton {
    id: string;
    type: 'primary' | 'secondary' | 'danger';
    position?: 'left' | 'right' | undefined;
    onClick: (event: SyntheticEvent) => void;
    disabled?: boolean | undefined;
    style?: CSSProperties | undefined;
    text?: string | undefined;
    icon?: IconDescription | undefined;
    title?: string | undefined;
}

export interface DialogFrameProps {
    /** False: a plain container for use inside a floating panel. */
    modal?: boolean | undefined;
    /** The owner closes the dialog by making it false. */
    open?: boolean | undefined;
    size?: 'large' | 'small' | 'medium' | (string & {}) | undefined;
    title?: string | undefined;
    titleIcon?: ReactNode;
    /** Names a dialog without a title to assistive technology. */
    label?: string | undefined;
    className?: string | undefined;
    /** A click on the backdrop cancels, "static" ignores it. A dialog over another one has no backdrop. */
    backdrop?: boolean | 'static' | undefined;
    /** Asked before Escape or a press on the backdrop hides a modal dialog. */
    mayDismiss?: (() => Promise<boolean>) | undefined;
    cancelDisabled?: boolean | undefined;
    /** An action is running: the dialog can't be closed until it ends. */
    disableButtons?: boolean | undefined;
    buttons?: readonly DialogButton[] | undefined;
    additionalFooterControl?: ReactNode;
    /** Enter, outside of what has its own use for it. */
    onSubmit?: ((event: SyntheticEvent) => void) | undefined;
    /** Called by the header's close control and whenever the dialog is hidden, so twice by one press: make it safe to repeat. */
    onCancel: () => void;
    /** 'alertdialog' for a short notice that asks for an answer. */
    role?: 'dialog' | 'alertdialog' | undefined;
    children?: ReactNode;
}

/** The modal dialogs that are shown, in the order in which they were shown. */
const openDialogs: object[] = [];

const STEP = 70;

export function DialogFrame(props: DialogFrameProps) {
    return props.modal === false ? <PanelContent {...props} /> : <ModalFrame {...props} />;
}

function Footer({ additionalFooterControl, buttons }: DialogFrameProps) {
    if (!additionalFooterControl && !buttons?.length) return null;
    return (
        <footer className="dialog-footer">
            {additionalFooterControl}
            {buttons?.map(({ id, type, text, icon, title, disabled, style, onClick }) =>
                text ? (
                    <Button key={id} color={type} disabled={disabled} style={style} title={title} onClick={onClick}>
                        {text}
                    </Button>
                ) : (
                    <IconAction key={id} icon={icon!} title={title ?? ''} enabled={!disabled} style={style} onClick={onClick} />
                )
            )}
        </footer>
    );
}

function PanelContent(props: DialogFrameProps) {
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key !== 'Escape' || event.repeat || event.defaultPrevented || props.cancelDisabled || props.disableButtons) return;
        event.preventDefault();
        props.onCancel();
    };
    return (
        <div className={classNames('dialog-panel', props.className)} onKeyDown={onKeyDown}>
            <div className="dialog-panel-body">{props.children}</div>
            <Footer {...props} />
        </div>
    );
}

/** Keeps the layer on the stack of dialogs and the focus inside it, from its first drawing until it is hidden for good. */
function useModalLayer({ open, onCancel }: DialogFrameProps) {
    const layer = useRef<HTMLDivElement>(null);
    const form = useRef<HTMLFormElement>(null);
    const body = useRef<HTMLDivElement>(null);
    const [depth] = useState(() => openDialogs.length);
    const leave = useRef<(() => void) | undefined>(undefined);
    const takeFocus = () => focusFirst(body.current!, form.current!.querySelector<HTMLElement>('.dialog-footer .button-primary:enabled') ?? form.current);

    useLayoutEffect(() => {
        const entry = {};
        openDialogs.push(entry);
        const release = blockWindow(layer.current!.parentElement!);
        // At once for keys that follow quickly, and again when editors that build themselves are there.
        takeFocus();
        const focused = document.activeElement;
        const focus = setTimeout(() => {
            // Unless the user has moved on by then.
            if (document.activeElement === focused || !layer.current?.contains(document.activeElement)) takeFocus();
        });
        leave.current = () => {
            leave.current = undefined;
            clearTimeout(focus);
            openDialogs.splice(openDialogs.indexOf(entry), 1);
            release();
        };
        return () => leave.current?.();
    }, []);

    const hide = () => {
        if (!leave.current) return;
        const mounted = layer.current!.parentElement!;
        leave.current();
        mounted.remove();
        onCancel();
    };
    useLayoutEffect(() => {
        if (open === false) hide();
        else if (leave.current && [document.body, form.current].includes(document.activeElement as HTMLElement)) takeFocus();
    });
    return { layer, form, body, depth, hide };
}

/** Where Enter begins a line, and where else it already means something. */
const LINES = 'textarea, [contenteditable=true]';
const PRESSED = 'button, a';

function ModalFrame(props: DialogFrameProps) {
    const { title, size, className, backdrop = true, cancelDisabled, disableButtons, onSubmit, onCancel, role = 'dialog' } = props;
    const { layer, form, body, depth, hide } = useModalLayer(props);
    const titleId = useId();
    const bodyId = useId();
    const submit = (event: SyntheticEvent) => {
        event.preventDefault();
        if (!disableButtons) onSubmit?.(event);
    };
    const dismiss = async () => {
        if (!props.mayDismiss || (await props.mayDismiss())) hide();
    };
    /** With Ctrl, Enter is an answer everywhere. An editor would take it otherwise. */
    const onKeyDownCapture = (event: KeyboardEvent) => {
        if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || event.repeat || !(event.target as Element).closest(LINES)) return;
        event.stopPropagation();
        submit(event);
    };
    const onKeyDown = (event: KeyboardEvent) => {
        event.stopPropagation();
        if (event.defaultPrevented || event.nativeEvent.isComposing) return;
        const target = event.target as Element;
        if (event.key === 'Enter' && !target.closest(LINES)) {
            // The key that opened the dialog may still be held: it is no answer.
            if (event.repeat) event.preventDefault();
            else if (!target.closest(PRESSED)) submit(event);
        } else if (event.key === 'Escape' && !disableButtons && !event.repeat) {
            event.preventDefault();
            void dismiss();
        } else cycleFocus(form.current!, event);
    };
    const left = useRef<EventTarget>(null);
    /** A click on an empty place takes the keys from nobody; text that was selected there can be copied. */
    const onClick = () => {
        if (document.activeElement === form.current && left.current instanceof HTMLElement && getSelection()!.isCollapsed) left.current.focus({ preventScroll: true });
    };
    const onPress = (event: MouseEvent) => {
        if (event.target === layer.current && depth === 0 && backdrop === true && !disableButtons) void dismiss();
    };
    return (
        <div ref={layer} className={classNames('dialog-layer', depth === 0 && backdrop && 'dialog-backdrop')} onMouseDown={onPress}>
            <form
                ref={form}
                role={role}
                aria-modal
                aria-labelledby={title ? titleId : undefined}
                aria-label={title ? undefined : props.label}
                aria-describedby={role === 'alertdialog' ? bodyId : undefined}
                tabIndex={-1}
                className={classNames('dialog', size === 'large' && 'dialog-large', size === 'small' && 'dialog-small', className)}
                style={{ '--shift': `${depth * STEP}px` } as CSSProperties}
                onSubmit={submit}
                onBlur={({ target }) => (left.current = target)}
                onClick={onClick}
                onKeyDownCapture={onKeyDownCapture}
                onKeyDown={onKeyDown}
            >
                {title && (
                    <header className="dialog-header">
                        {props.titleIcon}
                        <h2 id={titleId}>{title}</h2>
                        {!cancelDisabled && (
                            <IconAction icon="material:close" iconSize={18} title="Close" enabled={!disableButtons} onClick={onCancel} />
                        )}
                    </header>
                )}
                <div ref={body} id={bodyId} className="dialog-body">
                    {props.children}
                </div>
                <Footer {...props} />
            </form>
        </div>
    );
}
