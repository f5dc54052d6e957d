/*
 * Shows a range of values on a roller that can be dragged, thrown, clicked or turned. The widget's
 * value is the goal, and position is what is seen: drag changes position, and move brings it to
 * the value once nothing is held. Release, click and turn end in select, which assigns a changed
 * value and sends the event. The flow can send the roller back to its first value through a
 * counter that move watches; this sends no event.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import { WIDGET_TYPE_ROLLER } from '../../../../flow/common/component-type-ids.ts';
import { getRollerBand, paintRoller } from '../../../../widgets/common/device/painters/roller.ts';
import { registerComponent } from '../../components/registry.ts';
import { ofComponent } from '../of-component.ts';
import { HOLD } from '../scroll.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

/** How long it takes to come to rest, and how far a throw reaches, in milliseconds. */
const SETTLING = 80;
const REACH = 200;
/** In parts of a value. */
const NEAR = 0.01;

/** How often the flow has sent a roller back to its first value. */
const getClears = ofComponent(() => ({ count: 0 }));
// The widget isn't at hand here, so the run is just counted. Two runs between two moves lead to
// one return.
registerComponent(WIDGET_TYPE_ROLLER, (_engine, component) => state => void getClears(state, component).count++);

interface Rolling {
    /** Which value is in the middle, counted from 0; between two of them while it rolls. */
    position: number;
    /**
     * y and position stay as they were when the drag began; last, time and speed follow the
     * pointer. Speed is in pixels per millisecond and positive upwards.
     */
    held?: { y: number; position: number; last: number; time: number; speed: number } | undefined;
    clears: number;
}

registerWidget(WIDGET_TYPE_ROLLER, ({ specific, data }) => {
    const [min, max, text, selectedValueStyle, unselectedValueStyle] = specific.int16s(0, 5);
    const componentIndex = specific.uint16(10);
    const clearsOf = (roller: ShownWidget) => getClears(roller.state, roller.getComponent(componentIndex)).count;
    const getFirst = (roller: ShownWidget) => roller.getNumber(min, 0);
    // From 5 to 9 the last index is 4. A max below min gives 0, so that there is still one value.
    const getLastIndex = (roller: ShownWidget) => Math.max(roller.getNumber(max, 0) - getFirst(roller), 0);
    const getIndex = (roller: ShownWidget) => clamp(roller.getNumber(data, 0) - getFirst(roller), 0, getLastIndex(roller));
    const getRolling = (roller: ShownWidget) => roller.keep<Rolling>(() => ({ position: getIndex(roller), clears: clearsOf(roller) }));
    // The height stands in for a band of 0, as distances are divided by the result.
    const bandOf = (roller: ShownWidget) => getRollerBand(roller.getStyle(selectedValueStyle)) || roller.height;

    // With a first value of 5, an index of 2.6 is rounded to 3 and selects 8. Landing on the
    // present value sends no event.
    const select = (roller: ShownWidget, index: number) => {
        const value = getFirst(roller) + clamp(Math.round(index), 0, getLastIndex(roller));
        if (value === roller.getValue()) return;
        roller.assign(value);
        roller.sendEvent();
    };

    return {
        paint(surface, roller) {
            const getText = (index: number) => {
                if (index < 0 || index > getLastIndex(roller)) return undefined;
                return text === 0 ? String(getFirst(roller) + index) : roller.getText(text, index);
            };
            const values = { position: getRolling(roller).position, getText, unselectedValueStyle: roller.getStyle(unselectedValueStyle) };
            const styles = { style: roller.getStyle(), selectedValueStyle: roller.getStyle(selectedValueStyle) };
            paintRoller(surface, { ...styles, values });
        },
        move(roller, elapsed) {
            const rolling = getRolling(roller);
            const clears = clearsOf(roller);
            if (clears !== rolling.clears) roller.assign(getFirst(roller));
            rolling.clears = clears;
            // The way left shrinks by the same share in equal times, however they are cut into
            // frames: after 80 milliseconds about 63 percent is done, from 0 towards 2 about 1.26.
            // Below NEAR it jumps to the goal, which ends the repainting.
            const way = getIndex(roller) - rolling.position;
            if (rolling.held || way === 0) return;
            rolling.position = Math.abs(way) < NEAR ? getIndex(roller) : rolling.position + way * (1 - Math.exp(-elapsed / SETTLING));
            roller.invalidate();
        },
        drag(roller, { y }) {
            const rolling = getRolling(roller);
            const time = roller.screen.engine.clock.now();
            const held = (rolling.held ??= { y, position: rolling.position, last: y, time, speed: 0 });
            // Two drags in the same millisecond would divide by zero. The second one is left out
            // and its distance counts with the next.
            if (time > held.time) Object.assign(held, { speed: (held.last - y) / (time - held.time), last: y, time });
            // Measured from where the drag began, so that errors don't add up: 30 pixels upwards
            // with a band of 20 lead from 1 to 2.5.
            rolling.position = clamp(held.position + (held.y - y) / bandOf(roller), 0, getLastIndex(roller));
            roller.invalidate();
        },
        release(roller) {
            const rolling = getRolling(roller);
            const { speed = 0, time = 0 } = rolling.held ?? {};
            rolling.held = undefined;
            // A pointer that rested for HOLD or longer throws nothing. Otherwise a speed of 0.5
            // reaches 100 pixels, which is five values with a band of 20.
            const reach = roller.screen.engine.clock.now() - time < HOLD ? speed * REACH : 0;
            select(roller, rolling.position + reach / bandOf(roller));
        },
        // A click in the middle keeps the value there, and one a band lower selects the next.
        click: (roller, point) => point && select(roller, getRolling(roller).position + (point.y - roller.height / 2) / bandOf(roller)),
        turn: (roller, step) => select(roller, getIndex(roller) - step)
    };
});
