/*
 * Animates dots along the paths of connection lines. Views register the paths that draw a line;
 * `activateConnectionLine` adds an activation to a shared list and starts the frame loop if it is
 * at rest. In each frame `step` moves one circle per activation and path, and ends the activations
 * whose time is over. Positions are sampled once per path and kept until it is unregistered, so
 * later frames don't ask the page for geometry.
 */
import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';
import type { ConnectionLine } from '../../common/flows/connection-line.ts';

/* While a project runs, a dot travels along each line that carries a value. */

const MAX_ACTIVE_CONNECTION_LINES = 250;
const CIRCLE_RADIUS = 4;
const CIRCLE_FILL_COLOR_LIGHT = '#333';
const CIRCLE_FILL_COLOR_DARK = '#FFF';
/** In milliseconds. */
const CIRCLE_TRAVEL_DURATION = 500;
const SAMPLES = 100;

interface Activation {
    connectionLine: ConnectionLine;
    start: number;
    circles: Map<SVGPathElement, SVGCircleElement>;
}

/** The elements that draw a line now: one in each canvas. */
const connectionLinePaths = new Map<ConnectionLine, Set<SVGPathElement>>();
const activeConnectionLines: Activation[] = [];
const connectionLinePointsCache = new Map<SVGPathElement, string[]>();
let frame: number | undefined;

/** For the views of running projects. */
export function registerPath(connectionLine: ConnectionLine, path: SVGPathElement): void {
    const paths = connectionLinePaths.get(connectionLine) ?? new Set();
    connectionLinePaths.set(connectionLine, paths.add(path));
}

export function unregisterPath(connectionLine: ConnectionLine, path: SVGPathElement): void {
    const paths = connectionLinePaths.get(connectionLine);
    paths?.delete(path);
    if (!paths?.size) connectionLinePaths.delete(connectionLine);
    connectionLinePointsCache.delete(path);
    // A dot on its way goes with its path, while the same activation runs on along the line's
    // other paths.
    for (const { circles } of activeConnectionLines) {
        circles.get(path)?.remove();
        circles.delete(path);
    }
}

/** A value has left along the line. */
export function activateConnectionLine(connectionLine: ConnectionLine): void {
    // New activations are pushed at the end, so the first one is the oldest and its dots have the
    // least way left.
    if (activeConnectionLines.length > MAX_ACTIVE_CONNECTION_LINES) end(activeConnectionLines.shift()!);
    activeConnectionLines.push({ connectionLine, start: performance.now(), circles: new Map() });
    // One loop serves all activations: while `frame` is set, no second one is requested.
    frame ??= requestAnimationFrame(step);
}

function end({ circles }: Activation): void {
    for (const circle of circles.values()) circle.remove();
}

function step(now: number): void {
    // Goes through a copy, because finished activations are spliced out of the list meanwhile.
    for (const activation of [...activeConnectionLines]) {
        // A frame's timestamp can lie before `start`, and a negative progress would give an index
        // outside the points. After 250 ms progress is 0.5, which picks index 50 of the 101
        // points.
        const progress = Math.max(0, (now - activation.start) / CIRCLE_TRAVEL_DURATION);
        if (progress > 1) {
            activeConnectionLines.splice(activeConnectionLines.indexOf(activation), 1);
            end(activation);
        } else for (const path of connectionLinePaths.get(activation.connectionLine) ?? []) moveCircle(activation, path, progress);
    }
    frame = activeConnectionLines.length ? requestAnimationFrame(step) : undefined;
}

function moveCircle({ circles }: Activation, path: SVGPathElement, progress: number): void {
    let circle = circles.get(path);
    if (!circle) {
        circle = document.createElementNS('http://www.w3.org/2000/svg', 'circle');
        circle.setAttribute('r', String(CIRCLE_RADIUS));
        circle.setAttribute('fill', isDarkTheme() ? CIRCLE_FILL_COLOR_DARK : CIRCLE_FILL_COLOR_LIGHT);
        // The path must already stand two levels deep in the drawing. The circle has no centre of
        // its own, so the transform alone places it.
        path.parentNode!.parentNode!.append(circle);
        circles.set(path, circle);
    }
    const points = pointsOf(path);
    circle.style.transform = points[Math.floor(progress * (points.length - 1))]!;
}

function pointsOf(path: SVGPathElement): string[] {
    let points = connectionLinePointsCache.get(path);
    if (!points) {
        const length = path.getTotalLength();
        points = Array.from({ length: SAMPLES + 1 }, (_, index) => {
            const { x, y } = path.getPointAtLength((length * index) / SAMPLES);
            return `translate(${Math.round(x)}px, ${Math.round(y)}px)`;
        });
        connectionLinePointsCache.set(path, points);
    }
    return points;
}
