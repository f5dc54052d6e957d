import { makeEndInstruction } from '../../../flow/common/expression/instructions.ts';
import { templateLiteralToExpression } from '../../../flow/common/expression/template-literal.ts';
import { getComponentProperties, getFlowPropertyKind } from '../../../flow/common/flow-properties.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { ERROR_OUTPUT, SEQUENCE_OUTPUT } from '../../../pages/common/components/connectors.ts';
import { ActionComponent } from '../../../pages/common/actions/action-component.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getClassName, getHumanReadableObjectPath } from '../../../project/common/model/labels.ts';
import { getObjectPathAsString } from '../../../project/common/model/object-path.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { isFlowPropertyBuildable, isPropertyHidden } from '../../../project/common/model/property-flags.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { ComponentEntry, FlowEntry } from '../assets/asset-map.ts';
import type { FlowNumbers } from '../assets/flow-numbers.ts';
import type { RecordWriter } from './data-buffer.ts';

/** Writes what the engine needs of one component, and notes in the map which number means what. */
export function writeComponent(
    assets: Assets,
    writer: RecordWriter,
    numbers: FlowNumbers,
    component: Component,
    flowEntry: FlowEntry | undefined
): void {
    const entry = flowEntry && makeEntry(numbers, component);
    if (entry) flowEntry.components[entry.componentIndex] = entry;

    writer.writeUint16(findTypeId(assets, component));
    writer.writeUint16(assets.hasBreakpoint(component) ? 1 : 0);

    writer.writeNumberArray(component.buildInputs, ({ name, type }) => {
        const inputIndex = numbers.getInputIndex(component, name);
        writer.writeUint16(inputIndex);
        if (!entry) return;
        entry.inputIndexes[name] = inputIndex;
        flowEntry.componentInputs.push({ inputIndex, componentIndex: entry.componentIndex, inputName: name, inputType: type });
    });

    writer.writeArray(getComponentProperties(component), (propertyInfo, position) => {
        numbers.widgetDataItems.register(component, propertyInfo.name, numbers.getComponentIndex(component), position);
        writeProperty(assets, writer, component, propertyInfo);
        if (!entry) return;
        entry.properties[position] = { valueTypeIndex: assets.getTypeIndex(propertyInfo.expressionType ?? 'any') };
        entry.propertyIndexes[propertyInfo.name] = position;
    });

    const { buildOutputs } = component;
    writer.writeArray(buildOutputs, ({ name, type, valueType }, position) => {
        const actionFlowIndex = type === 'property' ? assets.getFlowIndexFromEventHandler(component, name) : -1;
        if (type === 'output') numbers.widgetActions.register(component, name, numbers.getComponentIndex(component), position);
        else numbers.widgetActions.register(component, name, -1, actionFlowIndex);

        const lines = numbers.findLines(component, name).filter(({ line, targetInputIndex }) => {
            if (targetInputIndex < 0) assets.reportError(line, 'The connection line leads to no input');
            return targetInputIndex >= 0;
        });
        writer.writeArray(lines, ({ targetComponentIndex, targetInputIndex }) => {
            writer.writeUint16(targetComponentIndex);
            writer.writeUint16(targetInputIndex);
        });
        writer.writeUint32(name === SEQUENCE_OUTPUT ? 1 : 0);
        if (!entry) return;
        const connectionLines = lines.map(({ targetComponentIndex, targetInputIndex }) => ({ targetComponentIndex, targetInputIndex }));
        entry.outputs[position] = { outputName: name, actionFlowIndex, valueTypeIndex: assets.getTypeIndex(valueType), connectionLines };
        entry.outputIndexes[name] = position;
    });

    writer.writeInt16(buildOutputs.findIndex(({ name }) => name === ERROR_OUTPUT));
    writer.writeUint16(0);
    try {
        component.buildFlowComponentSpecific(assets, writer);
    } catch (error) {
        assets.reportError(component, (error as Error).message);
    }
}

function makeEntry(numbers: FlowNumbers, component: Component): ComponentEntry {
    return {
        componentIndex: numbers.getComponentIndex(component),
        path: getObjectPathAsString(component),
        readablePath: getHumanReadableObjectPath(component),
        inputIndexes: {},
        outputs: [],
        outputIndexes: {},
        properties: [],
        propertyIndexes: {}
    };
}

function findTypeId(assets: Assets, component: Component): number {
    const { flowComponentId } = getClassInfo(component);
    const id = assets.componentTypeIds.getId({ type: getClassName(component), flowComponentId, isAction: component instanceof ActionComponent });
    if (id === undefined) assets.reportError(component, 'Component is not supported for the build target');
    return id ?? 0;
}

/** What doesn't apply or can't be compiled has no expression, so that the others keep their places. */
function writeProperty(assets: Assets, writer: RecordWriter, component: Component, propertyInfo: PropertyInfo): void {
    if (isPropertyHidden(component, propertyInfo) || !isFlowPropertyBuildable(component, propertyInfo))
        return writer.writeUint16NonAligned(makeEndInstruction());
    const value = getProperty(component, propertyInfo.name);
    const kind = getFlowPropertyKind(component, propertyInfo);
    const expression = kind === 'template-literal' ? templateLiteralToExpression(String(value ?? '')) : value;
    const report = (text: string) => assets.reportPropertyError(component, propertyInfo.name, text);
    assets.writeWords(writer, component, expression, kind === 'assignable', report);
}
