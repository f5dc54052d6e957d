#pragma once
#include "../run/flows.h"

const int32_t FRAME = 16;

/** Moves the timeline at a pace of one second in a second, or another one, and goes on when it has arrived. The newest animation counts. */
bool run_ANIMATE_ACTION(const Step &step) {
    Animation &animation = step.state.animation;
    if (!step.isLater()) {
        double from, to, speed;
        if (!step.readNumber(0, from) || !step.readNumber(1, to) || !step.readNumber(2, speed)) return false;
        if (!isFinite(from + to + speed)) return fail("The positions and the speed must be numbers");
        animation.from = (float)from;
        animation.to = (float)to;
        const float distance = animation.to > animation.from ? animation.to - animation.from : animation.from - animation.to;
        animation.duration = speed > 0 ? distance / (float)speed * 1000 : 0;
        animation.start = now();
        animation.number++;
    }
    const bool isCurrent = !step.isLater() || step.value.words[0] == animation.number;
    const float elapsed = (float)(now() - animation.start);
    const float part = elapsed < animation.duration ? elapsed / animation.duration : 1;
    if (isCurrent) {
        step.state.timelinePosition = animation.from + (animation.to - animation.from) * part;
        changeCount++;
    }
    return part == 1 || !isCurrent ? step.goOn() : runLater(step, FRAME, makeInteger((int32_t)animation.number));
}
