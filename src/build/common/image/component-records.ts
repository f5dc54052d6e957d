/*
 * Writes one record for each component of a flow: first the fields taken from its plan, then
 * whatever the component adds itself. Lists inside a record are only queued by the writer and
 * follow later. In a dry run the plans are still requested and the components still called, but
 * the plan fields are skipped.
 */
import type { Component } from '../../../pages/common/components/component.ts';
import { ERROR_OUTPUT, SEQUENCE_OUTPUT } from '../../../pages/common/components/connectors.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { ComponentPlan } from '../assets/component-plan.ts';
import type { ComponentNumbers, LineTarget } from '../assets/flow-numbers.ts';
import type { RecordWriter } from './data-buffer.ts';
import { hasDeviceRecords } from './device-records.ts';
import type { RunFacts } from './run-facts.ts';

/** Most properties of LVGL's widgets have no expression, and many have the same constant. */
const getKeyOfShortExpression = ({ words }: ComponentPlan['properties'][number]) => (words.length > 2 ? undefined : words[0]! * 0x10000 + (words[1] ?? 0));

/** Writes what the engine needs of each component. There are thousands: what writes their parts is made once for all. */
export function writeComponents(assets: Assets, writer: RecordWriter, components: readonly ComponentNumbers[], facts?: RunFacts): void {
    const writeInput = ({ index }: ComponentPlan['inputs'][number]) => writer.writeUint16(index);
    const writeProperty = ({ words }: ComponentPlan['properties'][number]) => {
        for (const word of words) writer.writeUint16NonAligned(word);
    };
    // Asked once, as the answer holds for the whole image.
    const isShared = hasDeviceRecords(assets);
    const writeLine = ({ targetComponentIndex, targetInputIndex }: LineTarget) => {
        writer.writeUint16(targetComponentIndex);
        writer.writeUint16(targetInputIndex);
    };
    const writeOutput = ({ name, connectionLines }: ComponentPlan['outputs'][number]) => {
        writer.writeArray(connectionLines, writeLine);
        writer.writeUint32(name === SEQUENCE_OUTPUT ? 1 : 0);
    };
    // Fields come in pairs of 16 bits around the lists because the head of a list must begin at a
    // multiple of four, or the buffer throws. The whole part takes 4 + 3 * 8 + 4 = 32 bytes.
    const writePlan = (component: Component, { index, typeId, inputs, properties, outputs }: ComponentPlan) => {
        writer.writeUint16(typeId);
        writer.writeUint16(assets.hasBreakpoint(component) ? 1 : 0);
        writer.writeNumberArray(inputs, writeInput);
        // Words [3, 7] have the key 3 * 65536 + 7 = 196615; later properties with that key point
        // to the first copy. Three words or more give no key and are written each time.
        if (isShared) writer.writeSharedArray(properties, writeProperty, getKeyOfShortExpression);
        else writer.writeArray(properties, writeProperty);
        writer.writeArray(outputs, writeOutput);
        // Signed, since findIndex gives -1 for a component without an error output.
        writer.writeInt16(outputs.findIndex(({ name }) => name === ERROR_OUTPUT));
        writer.writeUint16(facts?.components[index] ?? 0);
    };
    writer.writeArray(components, numbers => {
        const { component } = numbers;
        const plan = assets.getPlan(numbers);
        // Everything that the plan refers to got its number when it was made.
        if (!writer.isDryRun) writePlan(component, plan);
        try {
            // Continues the same record directly behind the plan's 32 bytes, so the order of these
            // two calls is part of the layout.
            component.buildFlowComponentSpecific(assets, writer);
        } catch (error) {
            assets.reportError(component, (error as Error).message);
        }
    });
}
