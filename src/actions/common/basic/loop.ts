/*
 * Defines a step that runs a sequence for the values of a counting variable. "start" begins the
 * loop and "next" asks for the following value; the sequence leaves by the plain output for a
 * value and by "done" at the end. The variable can be one of the custom outputs, which changes
 * what has to be connected. Stored data without a version is converted on loading, as its end
 * value was exclusive.
 */
import { COMPONENT_TYPE_LOOP_ACTION } from '../../../flow/common/component-type-ids.ts';
import { isNumericType } from '../../../flow/common/expression/operators.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import type { CustomOutput } from '../../../pages/common/components/custom-connectors.ts';
import { makeAssignableExpressionProperty, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';

const CURRENT_VERSION = 1;

/** The last value of a loop that stopped before it reached the value in an older file. */
function makeInclusive(to: string, step: string): string {
    // A blank end has nothing to convert, and appending to it would leave a broken expression.
    if (!to.trim()) return to;
    const isWhole = /^\s*\d+\s*$/.test(to);
    const isDescending = /^\s*-/.test(step);
    // The end moves one step back against the direction: "10" with step "1" becomes "10 - 1", and
    // "0" with step "-1" becomes "0 + 1". Anything but a plain name or number goes into
    // parentheses first, as in "(count + 2) - 1".
    return `${isWhole || /^[\w.]+$/.test(to.trim()) ? to : `(${to})`} ${isDescending ? '+' : '-'} 1`;
}

/** Counts a variable, or an output of that name, from a first to a last value. */
export class LoopActionComponent extends ActionComponent {
    declare variable: string;
    declare from: string;
    declare to: string;
    declare step: string;
    declare version: number;

    /**
     * Compares with the trimmed text, so " i " still finds the output i.
     */
    get variableOutput(): CustomOutput | undefined {
        return this.customOutputs.find(({ name }) => name === this.variable?.trim());
    }

    override getInputs(): ComponentInput[] {
        const input = { ...sequenceInput, isOptionalInput: false };
        return [{ ...input, name: 'start' }, { ...input, name: 'next' }, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // If the variable is an output, its values can be taken from there and the plain sequence
        // output may stay unconnected; otherwise it is required.
        const isOptionalOutput = this.variableOutput !== undefined;
        return [{ ...sequenceOutput, isOptionalOutput }, { ...sequenceOutput, name: 'done' }, ...super.getOutputs()];
    }

    override getBody(): string {
        const { variable = '', from = '', to = '', step = '' } = this;
        // Counting i from 0 to 9 reads "i ← [ 0 ... 9 ]"; a step of 2 adds " step 2", while a step
        // of 1 is left out.
        return `${variable} ← [ ${from} ... ${to} ]${step === '1' ? '' : ` step ${step}`}`;
    }

    static override classInfo: ClassInfo<LoopActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:loop',
        flowComponentId: COMPONENT_TYPE_LOOP_ACTION,
        properties: [
            makeAssignableExpressionProperty({ name: 'variable', propertyGridGroup: 'specific' }, 'integer'),
            makeExpressionProperty({ name: 'from', propertyGridGroup: 'specific' }, 'integer'),
            makeExpressionProperty({ name: 'to', propertyGridGroup: 'specific' }, 'integer'),
            makeExpressionProperty({ name: 'step', propertyGridGroup: 'specific' }, 'integer'),
            { name: 'version', type: PropertyType.Number, hideInPropertyGrid: true }
        ],
        defaultValue: { from: '0', step: '1', version: CURRENT_VERSION },
        componentHeaderColor: '#E2D96E',
        // Setting the version keeps the end from being shifted again on the next load. A missing
        // step counts as "1", so such a loop is taken as ascending.
        beforeLoadHook: (_component, json) => {
            if (json.version !== undefined) return;
            json.version = CURRENT_VERSION;
            json.to = makeInclusive(String(json.to ?? ''), String(json.step ?? '1'));
        },
        // Applies to a custom output alone; for any other variable the output is undefined and no
        // message is added.
        check: ({ variableOutput: output }, messages) => {
            if (output && !isNumericType(output.type))
                messages.push(propertyMessage(output, 'name', `Output "${output.name}" type must be integer, float or double`));
        }
    });
}
registerClass('LoopActionComponent', LoopActionComponent);
