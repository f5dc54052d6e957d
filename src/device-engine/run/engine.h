#pragma once
#include "../image/image.h"
#include "../values/value.h"

struct Answer;
struct Connection;
struct FlowState;
struct Step;

/** Steps in the order in which they will be taken. */
struct StepList {
    Step *first;
    /** Where the next one comes. */
    Step **end;
    /** Only right for those that wait for their turn: from the others, steps are also taken all at once. */
    uint16_t length;

    void add(Step *step, Step **place);
    void add(Step *step) { add(step, first ? end : &first); }
    Step *takeFirst();
};

/** Those that wait for their turn, for a time, or for a change; those of this turn; and what components keep between their executions. */
enum StepListNumber { WAITING, DELAYED, WATCHING, DUE, KEPT, STEP_LISTS };

/** Where "Change to Previous Screen" goes back to. */
const unsigned MOST_PREVIOUS_SCREENS = 16;

/**
 * Values that the engine holds: the array with the variables of the project, that with the JSON values of the image, what went wrong,
 * nothing, what a program has asked for, and the texts that it got last.
 */
enum HeldValue { HELD_GLOBALS, HELD_JSON, HELD_FAILURE, HELD_NOTHING, HELD_RESULT, HELD_TEXTS };
/** Who has asked for a text may ask for some more before it is used. */
const unsigned LENT_TEXTS = 4;
const unsigned HELD_VALUES = HELD_TEXTS + LENT_TEXTS;

/**
 * What the engine knows between two calls. It stands in one piece, so that a function finds all of it from one address. Before a project is
 * opened it is empty, and after its end again.
 */
struct Engine {
    /** What waits in expressions to be used. */
    Value *stackBottom;
    Value *stackTop;
    /** All is over: only the values are still there. */
    bool isStopped;
    /** Set by an error after which a flow can't be saved by handling its errors. */
    bool isFatal;
    /** Set when an expression asks for what changes without being counted: native variables, the time, chance. */
    bool dependsOnMore;
    /** Whether flows are in use now, and whether all ends when they aren't any more; see `Use`. */
    bool isInUse;
    bool endsLater;
    /** Whether a call has ended since memory was last given back. */
    bool hasEnded;
    /** The program has asked for the shown screen, and LVGL doesn't have it yet. */
    bool isScreenWaiting;
    uint8_t previousScreenCount;
    uint8_t nextLent;
    /** Counts the changes of values: without one, expressions have the values that they had. */
    uint32_t changeCount;
    const qel_flow_project_t *project;
    Image image;
    /** The variables of the project, as many as the image has. */
    Value *globals;
    /** The running instances, the newest first. */
    FlowState *flowStates;
    StepList steps[STEP_LISTS];
    /** Memory for further ones. */
    Step *freeSteps;
    /** The flow whose expression is evaluated. */
    FlowState *currentState;
    /** The component that has called the native action which runs now. */
    const Step *callingStep;
    Connection *connections;
    int32_t lastConnectionId;
    Answer *answers;
    int shownScreen;
    uint16_t previousScreens[MOST_PREVIOUS_SCREENS];
    uint8_t heldMemory[HELD_VALUES * sizeof(Value)];
    uint8_t stackMemory[(QEL_FLOW_EVAL_STACK_SIZE + 1) * sizeof(Value)];
};

alignas(8) static Engine engine;

void end();

/** Stands while flows are used. They call functions of the program, and what these want to end is needed until it is gone. */
struct Use {
    const bool isOuter;

    Use() : isOuter(!engine.isInUse) { engine.isInUse = true; }
    ~Use() {
        if (!isOuter) return;
        engine.isInUse = false;
        if (engine.endsLater) end();
    }
};

inline Value *heldValues() { return (Value *)(void *)engine.heldMemory; }

inline const Value &nothing() { return heldValues()[HELD_NOTHING]; }
/** Holds what a program has asked for until it asks again. */
const Value &holdResult(Value &&result) { return heldValues()[HELD_RESULT] = static_cast<Value &&>(result); }
