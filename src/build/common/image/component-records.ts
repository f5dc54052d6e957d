import type { Component } from '../../../pages/common/components/component.ts';
import { ERROR_OUTPUT, SEQUENCE_OUTPUT } from '../../../pages/common/components/connectors.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { ComponentPlan } from '../assets/component-plan.ts';
import type { RecordWriter } from './data-buffer.ts';

/** Writes what the engine needs of one component. */
export function writeComponent(assets: Assets, writer: RecordWriter, component: Component, plan: ComponentPlan): void {
    // Everything that the plan refers to got its number when it was made.
    if (!writer.isDryRun) writePlan(assets, writer, component, plan);
    try {
        component.buildFlowComponentSpecific(assets, writer);
    } catch (error) {
        assets.reportError(component, (error as Error).message);
    }
}

function writePlan(assets: Assets, writer: RecordWriter, component: Component, { typeId, inputs, properties, outputs }: ComponentPlan): void {
    writer.writeUint16(typeId);
    writer.writeUint16(assets.hasBreakpoint(component) ? 1 : 0);
    writer.writeNumberArray(inputs, ({ index }) => writer.writeUint16(index));
    writer.writeArray(properties, ({ words }) => {
        for (const word of words) writer.writeUint16NonAligned(word);
    });
    writer.writeArray(outputs, ({ name, connectionLines }) => {
        writer.writeArray(connectionLines, ({ targetComponentIndex, targetInputIndex }) => {
            writer.writeUint16(targetComponentIndex);
            writer.writeUint16(targetInputIndex);
        });
        writer.writeUint32(name === SEQUENCE_OUTPUT ? 1 : 0);
    });
    writer.writeInt16(outputs.findIndex(({ name }) => name === ERROR_OUTPUT));
    writer.writeUint16(0);
}
