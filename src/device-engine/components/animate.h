#pragma once
#include "../run/flows.h"

const uint32_t FRAME = 16;
/** Half a millisecond: so near to its end an animation has arrived, or a rounding would cost it a frame. */
const float ROUNDING = 0.5f;

/** Moves the timeline at a pace of one second in a second, or another one, and goes on when it has arrived. The newest animation counts. */
bool run_ANIMATE_ACTION(Step &step) {
    FlowState &page = step.state.page();
    Animation &animation = page.animation;
    if (!step.isLater()) {
        float numbers[3];
        for (unsigned i = 0; i < 3; i++) {
            if (!step.readProperty(i)) return false;
            const double number = toNumber(step.value);
            if (!isFinite(number)) return fail("The positions and the speed must be numbers");
            numbers[i] = (float)number;
        }
        animation.from = numbers[0];
        animation.to = numbers[1];
        // Where there is no way to go, or no speed, it has arrived at once.
        animation.duration = numbers[2] > 0 ? __builtin_fabsf(animation.to - animation.from) / numbers[2] * 1000 : 0;
        animation.start = now();
        step.value = makeInteger(++animation.number);
    }
    if (integerOf(step.value) != animation.number) return true;
    const float elapsed = (float)(now() - animation.start);
    const bool isMoving = elapsed + ROUNDING < animation.duration;
    page.timelinePosition = isMoving ? animation.from + (animation.to - animation.from) * elapsed / animation.duration : animation.to;
    engine.changeCount++;
    return !isMoving || runLater(step, FRAME);
}
