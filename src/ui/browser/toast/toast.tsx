/*
 * Shows short messages to the user, from any part of the window. The exported functions change one
 * shared `Toasts` store; the container observes its list, gathers the toasts into groups and draws
 * the latest of them where `useFreePlace` finds room. Pointer and click handlers go back to the
 * store with the ids of a whole group, so that its toasts are held, resumed and closed together.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '../action/button.tsx';
import { classNames } from '../class-names.ts';
import { ErrorBoundary } from '../error-boundary.tsx';
import { Icon } from '../icon/icon.tsx';
import { Loader } from '../loader/loader.tsx';
import { findOpenDialog } from '../popover/modality.ts';
import { useFreePlace } from './free-place.ts';
import { ERROR, groupToasts, INFO, latestGroups, SUCCESS, Toasts, WARNING, type Toast, type ToastGroup, type ToastId, type ToastOptions, type ToastUpdate } from './toasts.ts';
import './toast.css';

export type { ToastUpdate } from './toasts.ts';

/**
 * The functions below and the container must share this one store, or a message would be added
 * without being shown.
 */
const toasts = new Toasts();

export const info = (content: ReactNode, options?: ToastOptions): ToastId => toasts.add(INFO, content, options);
export const success = (content: ReactNode, options?: ToastOptions): ToastId => toasts.add(SUCCESS, content, options);
export const warn = (content: ReactNode, options?: ToastOptions): ToastId => toasts.add(WARNING, content, options);
/** Stays longer than the others. */
export const error = (content: ReactNode, options?: ToastOptions): ToastId => toasts.add(ERROR, content, options);
export const update = (id: ToastId, changes: ToastUpdate): void => toasts.update(id, changes);
export const dismiss = (id: ToastId): void => toasts.dismiss(id);
/** Takes back what was told of a matter. */
export const settle = (matter: string): void => toasts.settle(matter);

const ICONS = { info: 'material:info', success: 'material:check_circle', warning: 'material:warning', error: 'material:error' };

/**
 * A given `progress` comes first, 0 included: 0.4 fills 40% of the width, and `progressStyle` may
 * override even that. Without it, a numeric `autoClose` such as 5000 runs an animation of 5000 ms.
 * With neither, the bar is empty.
 */
function ProgressBar({ toast }: { toast: Toast }) {
    if (toast.hideProgressBar) return null;
    const style =
        toast.progress !== undefined
            ? { transform: `scaleX(${toast.progress})`, ...toast.progressStyle }
            : typeof toast.autoClose === 'number'
              ? { animation: `toast-time ${toast.autoClose}ms linear forwards` }
              : { transform: 'scaleX(0)' };
    // A new `clock` value changes the key, so React replaces the element and the animation starts
    // from the beginning. Changing the style to the same animation would not restart it.
    return <div key={toast.clock} className="toast-progress" style={style} />;
}

/** Users' scripts also show answers and other values that nobody can draw. */
function describeValue(value: unknown): string {
    // `JSON.stringify` throws on circular objects and on BigInt values; `String` then gives at
    // least something, such as `[object Object]` for a plain circular object.
    try {
        return JSON.stringify(value);
    } catch {
        return String(value);
    }
}

const close = (ids: readonly ToastId[]) => ids.forEach(id => toasts.dismiss(id));

/** Whoever has just selected some of the text wants to copy it. */
const hasSelectedText = (element: Element): boolean => {
    // Dragging over text ends in a click too, which would close the toast before the text could be
    // copied. A collapsed selection is only a caret and doesn't count, nor does one that began
    // outside this toast.
    const selection = getSelection();
    return selection !== null && !selection.isCollapsed && element.contains(selection.anchorNode);
};

/**
 * Draws one toast for its whole group, with a count once there are two or more. Content that fails
 * to render is caught by the boundary and shown as text, so the other toasts remain.
 */
function ToastView({ group: { toast, ids } }: { group: ToastGroup }) {
    const { type } = toast;
    return (
        <div
            role={type === ERROR || type === WARNING ? 'alert' : 'status'}
            className={`toast toast-${type}`}
            onPointerEnter={() => toasts.hold(...ids)}
            onPointerLeave={() => toasts.resume(...ids)}
            onClick={event => toast.closeOnClick && !hasSelectedText(event.currentTarget) && close(ids)}
        >
            {toast.isLoading ? <Loader size={18} style={{ borderWidth: 3 }} /> : <Icon icon={ICONS[type]} size={18} className="toast-icon" />}
            <ErrorBoundary fallback={() => <div className="toast-content">{describeValue(toast.render)}</div>}>
                <div className="toast-content">{toast.render}</div>
            </ErrorBoundary>
            {ids.length > 1 && (
                <span className="toast-count" title="So many times">
                    {ids.length > 99 ? '99+' : ids.length}
                </span>
            )}
            {toast.closeButton && (
                <button type="button" className="toast-close" aria-label="Close" onClick={() => close(ids)}>
                    <Icon icon="material:close" size={16} />
                </button>
            )}
            <ProgressBar toast={toast} />
        </div>
    );
}

/** So many are shown; of more, the earlier ones wait. */
const MOST_SHOWN = 5;

/**
 * The container is rendered even without toasts, because `useFreePlace` measures its element as
 * soon as the first one arrives.
 */
const ToastContainer = observer(() => {
    const groups = groupToasts(toasts.list);
    const element = useRef<HTMLDivElement>(null);
    // The id of the newest toast tells the hook to look for a place again. With an empty list it
    // is undefined, and the hook measures nothing.
    const place = useFreePlace(element, findOpenDialog(), groups.at(-1)?.ids.at(-1));
    // Beside a dialog that leaves room for one line only, a single group is shown.
    const shown = latestGroups(groups, place.isLine ? 1 : MOST_SHOWN);
    // Counts groups, not toasts: of 8 groups, 5 are shown and 3 are hidden, or 7 in the one-line
    // place. "Close all" also closes the shown ones, but spares those still loading, whose work
    // goes on.
    const hidden = groups.length - shown.length;
    // The portal puts the messages directly into the body, outside the layout of the view that
    // places the container. Each group is keyed by its first id, so its view stays mounted while
    // later toasts join.
    return createPortal(
        <div ref={element} className={classNames('toast-container', place.isLine && 'toast-container-line')} style={place.style} data-overlay>
            {hidden > 0 && (
                <div className="toast toast-all">
                    <span className="toast-content">{`${hidden} earlier`}</span>
                    <Button size="small" onClick={() => close(toasts.list.filter(toast => !toast.isLoading).map(toast => toast.id))}>
                        Close all
                    </Button>
                </div>
            )}
            {shown.map(group => (
                <ToastView key={group.ids[0]} group={group} />
            ))}
        </div>,
        document.body
    );
});

/** The root view of a window places this once, after all its other content. */
export const container = <ToastContainer />;
