import { useEffect, useRef } from 'react';
import type { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import type { RuntimeBase } from '../common/runtime-base.ts';
import './lines.css';

/** How long a dot is under way, in milliseconds. */
const DURATION = 500;

/** Lets a dot run along each line on which something travels. A busy line has one dot after the other. */
export function LineTraffic({ flow, runtime }: { flow: Flow; runtime: RuntimeBase }) {
    const layer = useRef<HTMLDivElement>(null);
    useEffect(() => {
        const underWay = new Set<ConnectionLine>();
        const show = (line: ConnectionLine) => {
            if (underWay.has(line) || !flow.connectionLines.includes(line)) return;
            underWay.add(line);
            const dot = layer.current!.appendChild(document.createElement('i'));
            dot.style.offsetPath = `path("${line.shape.lineShape}")`;
            const animation = dot.animate({ offsetDistance: ['0%', '100%'] }, { duration: DURATION, easing: 'ease-in-out' });
            animation.onfinish = animation.oncancel = () => {
                dot.remove();
                underWay.delete(line);
            };
        };
        runtime.lineListeners.add(show);
        return () => void runtime.lineListeners.delete(show);
    }, [flow, runtime]);
    return <div ref={layer} className="line-traffic" />;
}
