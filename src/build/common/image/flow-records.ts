/*
 * Writes the part of an image that holds the flows: for the project its flows, constants and
 * global variables, for each flow its components, variables, inputs, widget items and property
 * flags. Data goes from the numbers that Assets gives a flow straight to the RecordWriter, so the
 * order of the calls is the layout that a reader meets. Lists that still grow while other parts
 * are written go through writeFutureArray. With device records, the facts found once per flow are
 * shared by the components, the input flags and the closing device part.
 */
import { isComponentInputOptional } from '../../../pages/common/components/connectors.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { FlowNumbers, WidgetItem } from '../assets/flow-numbers.ts';
import { writeComponents } from './component-records.ts';
import type { RecordWriter } from './data-buffer.ts';
import { hasDeviceRecords, writeFlowForDevices } from './device-records.ts';
import { findRunFacts } from './run-facts.ts';
import { writeValue } from './value-records.ts';

export const SEQUENCE_INPUT_FLAG = 1;
export const OPTIONAL_INPUT_FLAG = 2;

/** Writes the offset to everything that the engine needs to run the flows. */
export function writeFlowData(assets: Assets, writer: RecordWriter): void {
    // Without flow support a 0 takes the place of the offset, so the field is still there.
    if (!assets.project.projectTypeTraits.hasFlowSupport) return writer.writeUint32(0);
    const { lists, constants } = assets;
    writer.writeObjectOffset(() => {
        writer.writeArray(lists.flows, flow => {
            if (flow) writeFlow(assets, writer, assets.getFlowNumbers(flow));
        });
        // Expressions are written later, and add constants.
        writer.writeFutureArray(() =>
            writer.writeArray(constants.constants, ({ value, valueType }) => writeValue(assets, writer, value, valueType, true), 8)
        );
        // A native variable stays only when the option is not 'buildFiles' and it has no id. An id
        // of 0 counts as an id here.
        const kept = lists.globalVariables.filter(({ native, id }) => !native || (assets.option !== 'buildFiles' && id === undefined));
        writer.writeArray(kept, variable => writeValue(assets, writer, assets.variables.getDefaultValue(variable), assets.variables.getType(variable)), 8);
    });
}

function writeFlow(assets: Assets, writer: RecordWriter, numbers: FlowNumbers): void {
    const { flow, components, componentInputs, widgetDataItems, widgetActions } = numbers;
    const variables = flow.userPropertiesAndLocalVariables;
    // A dry run goes without facts: each input still takes its one byte, and the error catcher
    // falls back to -1 through the default of writeFlowForDevices.
    const facts = hasDeviceRecords(assets) && !writer.isDryRun ? findRunFacts(assets, numbers) : undefined;

    writeComponents(assets, writer, components, facts);
    writer.writeArray(variables, variable => writeValue(assets, writer, assets.variables.getDefaultValue(variable), assets.variables.getType(variable)), 8);
    // Components and their lines, which are written later, give inputs their numbers.
    writer.writeFutureArray(() =>
        writer.writeNumberArray(componentInputs, ({ component, input }, index) => {
            const flags = isComponentInputOptional(component, input) ? OPTIONAL_INPUT_FLAG : 0;
            // The flags here take bits 1 and 2, the facts 4, 8 and 16, so they can share a byte:
            // an optional sequence input with fact 4 gives 1 | 2 | 4 = 7.
            writer.writeUint8(flags | (input.isSequenceInput ? SEQUENCE_INPUT_FLAG : 0) | (facts?.inputs[index] ?? 0));
        })
    );
    const writeItem = (problem: string) => (item: WidgetItem) => {
        // An item that nothing serves is reported in the real run only, but written in both, so
        // that the items behind it keep their places.
        if (!item.isServed && !writer.isDryRun) assets.reportError(item.widget, problem);
        writer.writeInt16(item.componentIndex);
        writer.writeInt16(item.position);
    };
    writer.writeArray(widgetDataItems.items, writeItem('Widget data item not found'));
    writer.writeArray(widgetActions.items, writeItem('Widget action output not found'));
    writer.writeNumberArray(flow.userProperties ?? [], ({ assignable }) => writer.writeUint8(assignable ? 1 : 0));
    if (hasDeviceRecords(assets)) writeFlowForDevices(assets, writer, numbers, facts?.errorCatcher);
}
