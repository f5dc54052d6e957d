#pragma once
#include "step.h"

const double FRAME = 16;

/* What an animation remembers between its frames. */
enum AnimationField { ANIMATION_FROM, ANIMATION_TO, ANIMATION_START, ANIMATION_DURATION, ANIMATION_NUMBER, ANIMATION_FIELD_COUNT };

/** Moves the timeline at a pace of one second in a second, or another one, and goes on when it has arrived. The newest animation counts. */
Value run_ANIMATE_ACTION(const Step &step) {
    FlowState &state = step.state;
    Value animation = step.value;
    if (!step.isLater) {
        double numbers[3];
        for (unsigned i = 0; i < 3; i++) {
            const Value value = step.evaluate(i);
            if (isError(value)) return value;
            numbers[i] = toNumber(value);
            if (!(numbers[i] - numbers[i] == 0)) return makeError("The positions and the speed must be numbers");
        }
        const double distance = numbers[1] > numbers[0] ? numbers[1] - numbers[0] : numbers[0] - numbers[1];
        animation = makeArray(ANIMATION_FIELD_COUNT);
        if (isError(animation)) return animation;
        Value *const fields = elementsOf(animation);
        fields[ANIMATION_FROM] = makeNumber(numbers[0]);
        fields[ANIMATION_TO] = makeNumber(numbers[1]);
        fields[ANIMATION_START] = makeInteger((int32_t)now());
        fields[ANIMATION_DURATION] = makeNumber(numbers[2] > 0 ? distance / numbers[2] * 1000 : 0);
        fields[ANIMATION_NUMBER] = makeInteger((int32_t)++state.animation);
    }
    const Value *const fields = elementsOf(animation);
    const bool isCurrent = fields[ANIMATION_NUMBER].words[0] == state.animation;
    const double duration = toNumber(fields[ANIMATION_DURATION]);
    const double elapsed = now() - fields[ANIMATION_START].words[0];
    const double part = elapsed < duration ? elapsed / duration : 1;
    if (isCurrent) {
        const double from = toNumber(fields[ANIMATION_FROM]);
        state.timelinePosition = (float)(from + (toNumber(fields[ANIMATION_TO]) - from) * part);
        changeCount++;
    }
    return part == 1 || !isCurrent ? step.goOn() : runLater(state, step.number, FRAME, animation);
}
