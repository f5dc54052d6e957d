import { COMPONENT_TYPE_ANIMATE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toNumber } from '../../../flow/common/expression/dynamic-values.ts';
import type { FlowState } from '../run/flow-state.ts';
import { registerComponent } from './registry.ts';

const FRAME = 16;
/** Half a millisecond: so near to its end an animation has arrived, or a rounding would cost it a frame more here than on devices. */
const ROUNDING = 0.5;

/** The animation that moves a page's timeline now. The newest counts; those before it are over where they stand. */
const current = new WeakMap<FlowState, object>();

/** Moves the timeline at a pace of one second in a second, or another one, and goes on when it has arrived. */
registerComponent(COMPONENT_TYPE_ANIMATE_ACTION, (engine, component) => {
    const [evaluateFrom, evaluateTo, evaluateSpeed] = [0, 1, 2].map(property => engine.decodeProperty(component, property));
    return state => {
        const [from, to, speed] = [evaluateFrom!, evaluateTo!, evaluateSpeed!].map(evaluate => toNumber(evaluate(state))) as [number, number, number];
        if (![from, to, speed].every(Number.isFinite)) throw new Error('The positions and the speed must be numbers');
        const start = engine.clock.now();
        const duration = speed > 0 ? (Math.abs(to - from) / speed) * 1000 : 0;
        const animation = {};
        const { page } = state;
        current.set(page, animation);
        const move = () => {
            const elapsed = engine.clock.now() - start;
            const hasArrived = elapsed + ROUNDING >= duration;
            const isNewest = current.get(page) === animation;
            // The sum can miss the end by a rounding, and then a keyframe that begins there.
            if (isNewest) engine.moveTimeline(page, hasArrived ? to : from + ((to - from) * elapsed) / duration);
            if (hasArrived || !isNewest) engine.sendSequence(state, component);
            else engine.background.delay(state, component, FRAME, move);
        };
        move();
    };
});
