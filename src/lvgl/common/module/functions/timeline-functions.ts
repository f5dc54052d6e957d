/*
 * Passes keyframes and positions from callers to the engine's timeline, which holds them. A
 * position can be shown with or without a flow state.
 */
import { KeyframeBends } from '../../constants/codes.ts';
import { define, defineWithList, integer, number, object } from '../calls.ts';

const SETTINGS = 7;

/** An object, a flow state, start, end, flags, a value and an easing for each setting, and two points. */
defineWithList('lvglAddTimelineKeyframe', ([target, flowState, start, end, flags, ...values], host) => {
    // Bit i of the flags enables setting i, whose value and easing stand at 2i and 2i + 1. Flag 16
    // is bit 4, so it takes values 8 and 9; a setting without its bit stays undefined.
    const targets = Array.from({ length: SETTINGS }, (_, index) => (flags! & (1 << index) ? { value: values[index * 2]!, easing: values[index * 2 + 1]! } : undefined));
    // The points follow the seven pairs, at values 14 to 17.
    const [x1, y1, x2, y2] = values.slice(SETTINGS * 2) as [number, number, number, number];
    const bends = flags! & KeyframeBends.two ? [{ x: x1, y: y1 }, { x: x2, y: y2 }] : flags! & KeyframeBends.one ? [{ x: x1, y: y1 }] : [];
    host.engine.timeline.add(object(target!, host, 'lvglAddTimelineKeyframe'), { start: start!, end: end!, targets, bends }, flowState);
});
define('lvglClearTimeline', [], host => host.engine.timeline.clear());
define('lvglSetTimelinePosition', [number], (position, host) => host.engine.timeline.show(position));
define('lvglSetFlowTimelinePosition', [integer, number], (flowState, position, host) => host.engine.timeline.show(position, flowState));
