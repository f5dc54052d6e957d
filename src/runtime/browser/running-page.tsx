/*
 * Draws the page that a run has selected, as the picture of a device's display or as live widgets,
 * with the error that stopped the flow above it. A page that fits itself is laid out in the
 * measured size of the container; another keeps its own size and can be zoomed. useZoom changes
 * the scale in the shared transform, and Place, which observes it, sizes and shifts the content
 * accordingly.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, type RefObject, useEffect, useId, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { PageContent } from '../../pages/browser/canvas/flow-layers.tsx';
import { STYLED } from '../../pages/browser/canvas/style-sheets.ts';
import { WheelZoom } from '../../pages/browser/canvas/wheel-zoom.ts';
import { isZoom } from '../../ui/browser/keys-and-buttons.ts';
import { Transform } from '../../pages/common/drawing/transform.ts';
import type { ObjectRect } from '../../project/common/model/class-info.ts';
import { AlertDanger } from '../../ui/browser/alert/alert.tsx';
import { classNames } from '../../ui/browser/class-names.ts';
import { RunningFlowContext } from '../common/running-flow-context.ts';
import type { RuntimeBase } from '../common/runtime-base.ts';
import { DisplayCanvas } from './display/display-canvas.tsx';
import './running-page.css';

/** Of a page that fits itself to the window. */
const FITTED = new Transform();

/** The page that a running project shows, as its user sees it. */
export const RunningPage = observer(function RunningPage({ runtime }: { runtime: RuntimeBase }) {
    const { selectedPage: page, display } = runtime;
    const containerId = useId();
    const container = useRef<HTMLDivElement>(null);
    // Lives as long as this component, so a change from one zoomed page to another keeps the
    // scale.
    const [zoomed] = useState(() => new Transform());
    // useZoom knows FITTED by identity and leaves the wheel alone then. All fitted pages share
    // that object, so it must never be changed.
    const transform = page?.scaleToFit ? FITTED : zoomed;
    useZoom(container, transform);
    // Kept between renders: PageContent gets another context just when the run, the page or the
    // transform is another. In a running page nothing counts as selected.
    const context = useMemo(() => {
        const viewState = { transform, isObjectIdSelected: () => false };
        return page && new RunningFlowContext(runtime, { containerId, flow: page, frontFace: true, viewState });
    }, [runtime, page, containerId, transform]);
    const size = useSize(container);
    // With a display the picture already is the page, so the widgets must not be drawn as well.
    // They also wait until the flow has a state.
    const isRunning = page && !display && context?.flowState;
    // A page that fits itself to the window is drawn once its size is known.
    const { width, height } = page?.scaleToFit ? size : (page ?? size);
    // The container can take the focus itself, except with a display, whose canvas is a tab stop
    // of its own.
    return (
        <>
            {runtime.error !== undefined && <AlertDanger>Flow stopped with error: {describeError(runtime)}</AlertDanger>}
            <div className={`running-page-frame ${STYLED}`}>
                <div ref={container} id={containerId} className="running-page dashboard" dir={runtime.isRTL ? 'rtl' : undefined} tabIndex={display ? undefined : 0}>
                    {display && page && (
                        <Place {...{ left: 0, top: 0, width: display.width, height: display.height, transform }}>
                            <DisplayCanvas display={display} page={page} />
                        </Place>
                    )}
                    {isRunning && width > 0 && (
                        <Place {...{ left: page.left, top: page.top, width, height, transform }}>
                            <PageContent page={page} flowContext={context} width={width} height={height} isRTL={runtime.isRTL} />
                        </Place>
                    )}
                </div>
            </div>
        </>
    );
});

/**
 * The rectangle is in units of the page, before scaling.
 */
interface PlaceProps extends ObjectRect {
    transform: Transform;
    children: ReactNode;
}

/** Shows this part of what it holds, in the middle of the view. */
const Place = observer(function Place({ left, top, width, height, transform: { scale }, children }: PlaceProps) {
    // A CSS transform doesn't change the room an element takes, so the outer box gets the scaled
    // size. With left 100, width 400 and scale 2 it is 800 wide, and the content moves by -200 to
    // bring the left edge of the page to that of the box.
    return (
        <div className={classNames('running-page-place', scale >= 2 && 'shows-single-pixels')} style={{ width: width * scale, height: height * scale }}>
            <div style={{ left: -left * scale, top: -top * scale, transform: scale === 1 ? undefined : `scale(${scale})` }}>{children}</div>
        </div>
    );
});

/** The wheel with Control makes the page larger or smaller, for as long as it runs. */
function useZoom(element: RefObject<HTMLElement | null>, transform: Transform): void {
    useEffect(() => {
        if (transform === FITTED) return undefined;
        const container = element.current!;
        const zoom = new WheelZoom();
        const turn = (event: WheelEvent) => {
            // Any other turn of the wheel is left to scroll as usual.
            if (!isZoom(event)) return;
            event.preventDefault();
            event.stopPropagation();
            // If the turn gives no new scale, the old one stays.
            transform.set({ scale: zoom.turn(event, transform) ?? transform.scale });
        };
        // In a passive listener preventDefault would have no effect, and the browser would zoom
        // the whole window.
        container.addEventListener('wheel', turn, { passive: false });
        return () => container.removeEventListener('wheel', turn);
    }, [element, transform]);
}

/** The log knows the component. */
const describeError = ({ error, logs }: RuntimeBase) => logs.logs.findLast(({ type }) => type === 'error')?.label ?? error;

/**
 * The size is 0 by 0 until the observer first reports, which it does soon after it starts to
 * observe. It is that of the content box, without padding.
 */
function useSize(element: { readonly current: HTMLElement | null }) {
    const [size, setSize] = useState({ width: 0, height: 0 });
    useLayoutEffect(() => {
        const observer = new ResizeObserver(([entry]) => setSize({ width: entry!.contentRect.width, height: entry!.contentRect.height }));
        observer.observe(element.current!);
        return () => observer.disconnect();
    }, [element]);
    return size;
}
