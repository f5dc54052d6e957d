/*
 * Runs a project with one user widget page, "Gauge", and two instances of it on the page "Main". A
 * small widget class stands for an instance: it declares the connectors and writes the record that
 * the engine reads. The logs show what went in and came out, and the states show which flows are
 * still there.
 */
import { expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { WIDGET_TYPE_USER_WIDGET } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { getAdditionalFlowPropertiesForUserProperties, type UserPropertyValues, userPropertyValuesProperty } from '../../../pages/common/flows/user-property-values.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { TestRun } from '../testing/run-flow.ts';

/** An instance of the page "Gauge". */
class GaugeInstanceWidget extends Widget {
    /**
     * `declare` makes no field at run time, so a value set by a base class isn't overwritten.
     */
    declare userPropertyValues: UserPropertyValues;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, { name: 'value', type: 'double', isSequenceInput: false, isOptionalInput: false }, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [sequenceOutput, dataOutput('twice', 'double'), ...super.getOutputs()];
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The order and widths have to match the reader: i16 flow index, then two u8 positions.
        // Both are 1, since the sequence connector takes position 0 among the inputs and among the
        // outputs.
        writer.writeInt16(assets.getFlowIndex(findPage(getProject(this), 'Gauge')!));
        writer.writeUint8(1);
        writer.writeUint8(1);
    }

    static override classInfo: ClassInfo<GaugeInstanceWidget> = makeDerivedClassInfo(Widget.classInfo, {
        flowComponentId: WIDGET_TYPE_USER_WIDGET,
        getReferencedFlow: widget => findPage(getProject(widget), 'Gauge'),
        getAdditionalFlowProperties: getAdditionalFlowPropertiesForUserProperties,
        properties: [userPropertyValuesProperty]
    });
}
// Lets the descriptions below name the class by its type.
registerClass('GaugeInstanceWidget', GaugeInstanceWidget);

test('each instance of a user widget has a flow of its own, with inputs, outputs and properties that follow the outer flow', () => {
    const gauge = {
        name: 'Gauge',
        isUsedAsUserWidget: true,
        ...describeFlow(
            {
                begin: 'Start',
                in: { type: 'Input', name: 'value', inputType: 'double' },
                double: { type: 'EvalExpr', expression: 'x * 2', customInputs: [{ name: 'x', type: 'double' }] },
                out: { type: 'Output', name: 'twice', outputType: 'double' },
                show: { type: 'Log', value: 'title + " of " + count' },
                end: 'End'
            },
            ['in -> double.x', 'begin -> double', 'double.result -> out', 'double -> show', 'show -> end']
        ),
        userProperties: [{ objID: 'title', id: 'title', name: 'title', type: 'string' }]
    };
    // The title is the text of an expression, hence the inner quotes in "Amps".
    const instance = (title: string) => ({ type: 'GaugeInstanceWidget', userPropertyValues: { values: { title } } });
    const main = describeFlow(
        {
            start: 'Start',
            count: setVariable('count = count + 1'),
            five: { type: 'EvalExpr', expression: 'count * 5' },
            a: instance('"Volts " + count'),
            b: instance('"Amps"'),
            got: { type: 'Log', value: 'x', customInputs: [{ name: 'x', type: 'double' }] }
        },
        ['start -> count', 'count -> five', 'five.result -> a.value', 'five -> a', 'a.twice -> got.x', 'a -> got']
    );
    const run = new TestRun({ globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0' }], userPages: [{ name: 'Main', ...main }], userWidgets: [gauge] });
    run.start();
    expect(run.recorder.error).toBeUndefined();
    // `count` becomes 1, so 5 goes in and 10 comes out. "Volts 1" and not "Volts 0" shows that the
    // title is evaluated when it is read, not when the instance starts.
    expect(run.logs).toEqual(['Volts 1 of 1', '10']);
    // Flow 0 is the main page, and both instances have a state of flow 1. That of `b` exists
    // although no sequence reaches it, which is why "Amps" isn't logged.
    expect([...run.engine.flows.states.values()].map(({ flowIndex }) => flowIndex)).toEqual([0, 1, 1]);
});
