/*
 * Draws message boxes: a general alert, a variant for danger built upon it, and a balloon for
 * notes.
 */
import type { ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import './alert.css';

export interface AlertProps {
    className?: string | undefined;
    /** Given: the box has a close control that calls it. */
    onDismiss?: (() => void) | undefined;
    children?: ReactNode;
}

/**
 * Keeps no state: the close control merely calls onDismiss, and the box stays until the caller
 * stops drawing it.
 */
export function Alert({ className, onDismiss, children }: AlertProps) {
    return (
        <div role="alert" className={classNames('alert', className)}>
            <div className="alert-content">{children}</div>
            {onDismiss && (
                <button type="button" className="alert-close" aria-label="Close" onClick={onDismiss}>
                    ×
                </button>
            )}
        </div>
    );
}

/**
 * A caller's class is added to the danger look and does not replace it.
 */
export const AlertDanger = ({ className, ...alert }: AlertProps) => <Alert {...alert} className={classNames('alert-danger', className)} />;

/** A speech balloon, in which notes are shown. */
export const Balloon = ({ children }: { children?: ReactNode }) => (
    <div data-theme="light" className="balloon">
        {children}
    </div>
);
