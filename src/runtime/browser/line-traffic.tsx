import { useEffect, useRef } from 'react';
import type { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import { getParentNotObservable } from '../../project/common/model/object-tree.ts';
import type { RuntimeBase } from '../common/runtime-base.ts';
import './lines.css';

/** How long a dot is under way, in milliseconds. */
const DURATION = 500;
/** When there are more dots, the oldest goes. */
const MOST_DOTS = 250;

/** Lets a dot run along each line on which something travels. */
export function LineTraffic({ flow, runtime }: { flow: Flow; runtime: RuntimeBase }) {
    const layer = useRef<HTMLDivElement>(null);
    useEffect(() => {
        const dots = layer.current!;
        const send = (line: ConnectionLine) => {
            const dot = dots.appendChild(document.createElement('i'));
            dot.style.offsetPath = `path("${line.shape.lineShape}")`;
            dot.animate({ offsetDistance: ['0%', '100%'] }, DURATION).onfinish = () => dot.remove();
            if (dots.childElementCount > MOST_DOTS) dots.firstElementChild!.remove();
        };
        // A flow can use a line many times between two pictures.
        const active = new Set<ConnectionLine>();
        let frame = 0;
        const sendAll = () => {
            frame = 0;
            for (const line of active) if (getParentNotObservable(line) === flow.connectionLines) send(line);
            active.clear();
        };
        const show = (line: ConnectionLine) => {
            active.add(line);
            frame ||= requestAnimationFrame(sendAll);
        };
        runtime.lineListeners.add(show);
        return () => {
            runtime.lineListeners.delete(show);
            cancelAnimationFrame(frame);
        };
    }, [flow, runtime]);
    return <div ref={layer} className="line-traffic" />;
}
