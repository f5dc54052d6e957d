/*
 * Shows that work is going on, as a spinner of a given size or, once a percentage is known, as a
 * progress bar.
 */
import type { CSSProperties } from 'react';
import { classNames } from '../class-names.ts';
import './loader.css';

export interface LoaderProps {
    /** Pixels of the spinner. */
    size?: number | undefined;
    /** 0 to 100; when given, a progress bar stands in place of the spinner. */
    progressPercent?: number | null | undefined;
    /** Centres the loader in its parent, both ways. */
    centered?: boolean | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
}

/**
 * A percentage of 0 still gives a bar, an empty one: the test is for null or undefined, not for
 * falsy values. `size` counts for the spinner only, and `style`, spread after it, can override it.
 * The percentage is not clamped here, so callers keep it within 0 to 100.
 */
export function Loader({ size = 30, progressPercent, centered, className, style }: LoaderProps) {
    const loader =
        progressPercent == null ? (
            <span
                role="status"
                aria-label="Busy"
                className={classNames('loader-spinner', className)}
                style={{ width: size, height: size, minWidth: size, minHeight: size, ...style }}
            />
        ) : (
            <div
                role="progressbar"
                aria-valuemin={0}
                aria-valuemax={100}
                aria-valuenow={progressPercent}
                className={classNames('loader-bar', className)}
                style={style}
            >
                <div style={{ width: `${progressPercent}%` }} />
            </div>
        );
    return centered ? <div className="loader-centered">{loader}</div> : loader;
}
