import { observer } from 'mobx-react-lite';
import { useId, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { PageContent } from '../../pages/browser/canvas/flow-layers.tsx';
import { STYLED } from '../../pages/browser/canvas/style-sheets.ts';
import { AlertDanger } from '../../ui/browser/alert/alert.tsx';
import { RunningFlowContext } from '../common/running-flow-context.ts';
import type { RuntimeBase } from '../common/runtime-base.ts';
import { DisplayCanvas } from './display/display-canvas.tsx';
import './running-page.css';

/** The page that a running project shows, as its user sees it. */
export const RunningPage = observer(function RunningPage({ runtime }: { runtime: RuntimeBase }) {
    const { selectedPage: page, display } = runtime;
    const containerId = useId();
    const context = useMemo(() => page && new RunningFlowContext(runtime, { containerId, flow: page, frontFace: true }), [runtime, page, containerId]);
    const container = useRef<HTMLDivElement>(null);
    const size = useSize(container);
    const isRunning = page && !display && context?.flowState;
    // A page that fits itself to the window is drawn once its size is known.
    const { width, height } = page?.scaleToFit ? size : (page ?? size);
    return (
        <>
            {runtime.error !== undefined && <AlertDanger>Flow stopped with error: {describeError(runtime)}</AlertDanger>}
            <div className={`running-page-frame ${STYLED}`}>
                <div ref={container} id={containerId} className="running-page dashboard" dir={runtime.isRTL ? 'rtl' : undefined} tabIndex={display ? undefined : 0}>
                    {display && page && <DisplayCanvas display={display} page={page} />}
                    {isRunning && width > 0 && (
                        <div className="running-page-place" style={{ width, height }}>
                            <div style={{ left: -page.left, top: -page.top }}>
                                <PageContent page={page} flowContext={context} width={width} height={height} isRTL={runtime.isRTL} />
                            </div>
                        </div>
                    )}
                </div>
            </div>
        </>
    );
});

/** The log knows the component. */
const describeError = ({ error, logs }: RuntimeBase) => logs.logs.findLast(({ type }) => type === 'error')?.label ?? error;

function useSize(element: { readonly current: HTMLElement | null }) {
    const [size, setSize] = useState({ width: 0, height: 0 });
    useLayoutEffect(() => {
        const observer = new ResizeObserver(([entry]) => setSize({ width: entry!.contentRect.width, height: entry!.contentRect.height }));
        observer.observe(element.current!);
        return () => observer.disconnect();
    }, [element]);
    return size;
}
