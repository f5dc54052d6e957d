/*
 * Works out in advance how the components of a flow start, wait and handle errors, and packs that
 * into one number for each component and each input. numberConnections first reduces components
 * and their lines to plain indexes, on which findRunConditions and findHandlingSteps then work.
 * findRunFacts turns their answers into flags. Its lists run parallel to the components and
 * componentInputs of the flow, so writers can look facts up by the same index.
 */
import { LabelOutActionComponent } from '../../../actions/common/basic/labels.ts';
import { COMPONENT_TYPE_CATCH_ERROR_ACTION, COMPONENT_TYPE_INPUT_ACTION, COMPONENT_TYPE_START_ACTION, FIRST_DASHBOARD_ACTION_COMPONENT_TYPE } from '../../../flow/common/component-type-ids.ts';
import { findHandlingSteps, findRunConditions } from '../../../flow/common/run-conditions.ts';
import { isComponentInputOptional, SEQUENCE_OUTPUT } from '../../../pages/common/components/connectors.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { ComponentNumbers, FlowNumbers } from '../assets/flow-numbers.ts';
import { findTypedInputs } from './device-records.ts';

/*
 * What the engine of the editor finds out from the lines of a flow before it runs. Devices have no memory for that: they read it in their
 * image.
 */

/* Of a component; the place of "@seqout" among the outputs stands above them. */
const STARTS = 1;
const HANDLES_ERRORS = 2;
const WAITS_FOR_SEQUENCE = 4;
const IS_INPUT = 8;
const IS_START = 16;
/**
 * The five flags below add up to 31 at most, so the place begins at bit 5.
 */
const PLACE_UNIT = 32;
/**
 * The highest place that 11 bits can hold; with the five flags below it, a component fits into 16
 * bits.
 */
const NO_PLACE = 0x7ff;

/* Of an input, beside its other flags. */
const NEEDS_NO_SEQUENCE = 4;
/**
 * Beside the needs for a sequence, this says that no other required input has to have a value.
 */
const NEEDS_NOTHING_ELSE = 8;
const HAS_TYPE = 16;

export interface RunFacts {
    components: readonly number[];
    inputs: readonly number[];
    /** The number of the CatchError; -1 when there is none. */
    errorCatcher: number;
}

/** To be asked when everything has its number. */
export function findRunFacts(assets: Assets, flow: FlowNumbers): RunFacts {
    const { components, componentInputs } = flow;
    const numbered = components.map(numbers => numberConnections(assets, numbers));
    const inputs = componentInputs.map(({ component, input }) => ({ isSequence: input.isSequenceInput, isOptional: isComponentInputOptional(component, input) }));
    const conditions = findRunConditions(numbered, inputs);
    // With several of them, the first in the order of the components counts.
    const errorCatcher = numbered.findIndex(({ type }) => type === COMPONENT_TYPE_CATCH_ERROR_ACTION);
    // Without a catcher there are no handling steps, and no component gets HANDLES_ERRORS.
    const handling = errorCatcher < 0 ? undefined : findHandlingSteps(numbered, inputs, conditions, errorCatcher);
    const inputFacts = inputs.map(() => 0);
    const componentFacts = numbered.map(({ type, inputs: own, sequenceOutput }, index) => {
        const { sequenceInputs, requiredInputs, isStarter } = conditions[index]!;
        // These are numbers within the whole flow, so the facts of all components go into one
        // shared list.
        for (const input of own) {
            const needsNoSequence = inputs[input]!.isSequence || sequenceInputs.length === 0;
            // True as well when nothing is required. If input 7 is the only required one and there
            // are no sequence inputs, 7 gets 4 | 8 = 12, while input 9 of the same component gets
            // only 4.
            const needsNothing = needsNoSequence && requiredInputs.every(required => required === input);
            inputFacts[input] = (needsNoSequence ? NEEDS_NO_SEQUENCE : 0) | (needsNothing ? NEEDS_NOTHING_ELSE : 0);
        }
        // Widgets are LVGL's own.
        const starts = isStarter && type < FIRST_DASHBOARD_ACTION_COMPONENT_TYPE;
        const kind = type === COMPONENT_TYPE_INPUT_ACTION ? IS_INPUT : type === COMPONENT_TYPE_START_ACTION ? IS_START : 0;
        const conditionFlags = (starts ? STARTS : 0) | (handling?.has(index) ? HANDLES_ERRORS : 0) | (sequenceInputs.length > 0 ? WAITS_FOR_SEQUENCE : 0);
        return kind + conditionFlags + PLACE_UNIT * (sequenceOutput < 0 ? NO_PLACE : sequenceOutput);
    });
    // Has to come after the loop over the components, which assigns the facts of an input afresh
    // and would wipe out this flag.
    for (const { index } of findTypedInputs(assets, flow)) inputFacts[index]! |= HAS_TYPE;
    return { components: componentFacts, inputs: inputFacts, errorCatcher };
}

/**
 * Where there is nothing to point to, labelIn and sequenceOutput are -1; findRunFacts turns the
 * latter into NO_PLACE.
 */
function numberConnections(assets: Assets, numbers: ComponentNumbers) {
    const { component } = numbers;
    const { typeId: type, inputs, outputs } = assets.getPlan(numbers);
    const labelIn = component instanceof LabelOutActionComponent ? component.labelInComponent : undefined;
    return {
        type,
        inputs: inputs.map(({ index }) => index),
        outputs: outputs.map(({ connectionLines }) => ({
            lines: connectionLines.map(({ targetComponentIndex: component, targetInputIndex: input }) => ({ component, input }))
        })),
        labelIn: labelIn ? assets.getComponentIndex(labelIn) : -1,
        sequenceOutput: outputs.findIndex(({ name }) => name === SEQUENCE_OUTPUT)
    };
}
