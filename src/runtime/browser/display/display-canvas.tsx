import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { isZoom, MIDDLE_BUTTON, PRIMARY_BUTTON } from '../../../ui/browser/keys-and-buttons.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { getDisplayKey } from '../../common/display/display-keys.ts';
import type { RunningDisplay } from '../../common/display/running-display.ts';
import './display-canvas.css';

interface Props {
    display: RunningDisplay;
    page: Page;
    /** The page stands where its editor has it, not in the middle of the display. */
    isInEditor?: boolean;
}

/** The display of a device on which a project runs: its picture, and all that a user can do with it. */
export const DisplayCanvas = observer(function DisplayCanvas({ display, page, isInEditor = false }: Props) {
    const canvas = useRef<HTMLCanvasElement>(null);
    /** The finger, or the mouse, that is down. */
    const touching = useRef<number>(undefined);
    const { width, height } = display;
    const { left, top } = page;
    // Of a larger page a device shows the beginning.
    const offsetX = isInEditor ? 0 : left + Math.max(0, width - page.width) / 2;
    const offsetY = isInEditor ? 0 : top + Math.max(0, height - page.height) / 2;

    useLayoutEffect(() => {
        const context = canvas.current!.getContext('2d')!;
        const draw = () => {
            if (!display.lastScreen) return;
            context.clearRect(0, 0, width, height);
            context.putImageData(new ImageData(display.lastScreen, width, height), offsetX, offsetY, left, top, page.width, page.height);
        };
        draw();
        return display.follow(draw);
    }, [display, width, height, offsetX, offsetY, left, top, page.width, page.height]);

    useLayoutEffect(() => {
        const element = canvas.current!;
        element.focus({ preventScroll: true });
        // React's own listeners can't keep the page around from scrolling.
        const turnWheel = (event: WheelEvent) => {
            if (isZoom(event)) return;
            event.preventDefault();
            event.stopPropagation();
            element.focus({ preventScroll: true });
            display.turnWheel(event.deltaY);
        };
        element.addEventListener('wheel', turnWheel, { passive: false });
        return () => {
            element.removeEventListener('wheel', turnWheel);
            // Another page may be shown while it is down.
            display.releaseKey();
        };
    }, [display]);

    const listeners = useMemo(() => {
        const point = (event: PointerEvent<HTMLCanvasElement>) => {
            event.stopPropagation();
            // A device feels one finger, and no mouse that lies still beside it.
            if (!event.isPrimary || (touching.current ?? event.pointerId) !== event.pointerId) return;
            const shown = event.currentTarget.getBoundingClientRect();
            const x = ((event.clientX - shown.left) * width) / shown.width - offsetX;
            const y = ((event.clientY - shown.top) * height) / shown.height - offsetY;
            display.point({ x, y, pressed: event.buttons === PRIMARY_BUTTON });
        };
        const press = (event: PointerEvent<HTMLCanvasElement>) => {
            event.currentTarget.focus({ preventScroll: true });
            event.currentTarget.setPointerCapture(event.pointerId);
            if (event.buttons === MIDDLE_BUTTON) display.pressWheel(true);
            if (event.isPrimary) touching.current = event.pointerId;
            point(event);
        };
        const release = (event: PointerEvent<HTMLCanvasElement>) => {
            display.pressWheel(false);
            point(event);
            if (touching.current === event.pointerId) touching.current = undefined;
        };
        return { onPointerDown: press, onPointerMove: point, onPointerUp: release, onPointerCancel: release };
    }, [display, width, height, offsetX, offsetY]);

    return (
        <canvas
            ref={canvas}
            className="display-canvas qel-flow-editor-capture-pointers"
            {...{ width, height, ...listeners, ...useKeys(display) }}
            style={{ width, height, borderRadius: page.displayRadius || undefined, ...(isInEditor && { position: 'absolute', left: -left, top: -top }) }}
            tabIndex={0}
            aria-label={`Display showing ${page.name}`}
        />
    );
});

/** The last key counts, until it is let go or the canvas loses the focus. */
function useKeys(display: RunningDisplay) {
    const held = useRef<string>(undefined);
    const press = (event: KeyboardEvent) => {
        const code = getDisplayKey(event);
        // With these the user speaks to the application. Alt and Control together write characters on many keyboards.
        if (code === undefined || event.metaKey || (event.ctrlKey && !event.altKey)) return;
        event.preventDefault();
        event.stopPropagation();
        held.current = event.code;
        display.holdKey(code, event.repeat);
    };
    const release = () => {
        held.current = undefined;
        display.releaseKey();
    };
    return { onKeyDown: press, onKeyUp: (event: KeyboardEvent) => event.code === held.current && release(), onBlur: release };
}
