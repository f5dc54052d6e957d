/*
 * Draws the plain push button and builds the class names that button-like actions share with it,
 * so that they look the same.
 */
import type { CSSProperties, FocusEventHandler, MouseEventHandler, ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import './action.css';

export interface ButtonProps {
    color?: 'primary' | 'secondary' | 'success' | 'danger' | undefined;
    size?: 'small' | 'large' | 'medium' | undefined;
    onClick?: MouseEventHandler<HTMLButtonElement> | undefined;
    onFocus?: FocusEventHandler<HTMLButtonElement> | undefined;
    title?: string | undefined;
    disabled?: boolean | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    children?: ReactNode;
}

/**
 * For danger and small this gives "button button-danger button-small". Secondary and medium are
 * the plain look and add no class.
 */
export const buttonClass = (color?: string, size?: string, className?: string): string =>
    classNames('button', color && color !== 'secondary' && `button-${color}`, (size === 'small' || size === 'large') && `button-${size}`, className);

/** A plain push button. */
export function Button({ color, size, className, ...button }: ButtonProps) {
    // The explicit type keeps a click from submitting a form around the button.
    return <button type="button" {...button} className={buttonClass(color, size, className)} />;
}
