/*
 * Works out the numbers and expression words of one component for the image and the map.
 * `planComponent` goes through the inputs, properties and outputs of the component, compiles each
 * property and resolves the connection lines to numbers. On the way it gives out input numbers and
 * ties the flow's widget items to what serves them, so it changes shared state of the flow. Faults
 * are reported through `assets`, and an empty expression, a zero or a left-out line takes the
 * place of what failed.
 */
import { findPlaceType } from '../../../flow/common/expression/expression.ts';
import { templateLiteralToExpression } from '../../../flow/common/expression/template-literal.ts';
import { makeEndInstruction, makeEndInstructionWithType } from '../../../flow/common/expression/instructions.ts';
import { getComponentProperties } from '../../../flow/common/flow-properties.ts';
import { hasOwnForm } from '../../../flow/common/types/value-type-names.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { mayBeEmpty } from '../../../pages/common/components/component-check.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { isUserPropertyValue } from '../../../pages/common/flows/user-property-values.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getFlowPropertyKind, isFlowPropertyBuildable, isPropertyHidden } from '../../../project/common/model/property-flags.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import { countListsAround } from '../../../widgets/common/containers/child-widgets.ts';
import { hasDeviceRecords } from '../image/device-records.ts';
import type { Assets } from './asset-collector.ts';
import type { ComponentNumbers, LineTarget } from './flow-numbers.ts';

/** What a build writes of a component, apart from what its class writes itself: worked out once, when everything gets its numbers. */
export interface ComponentPlan {
    index: number;
    typeId: number;
    inputs: { name: string; type: string; index: number }[];
    /**
     * `words` holds at least the end instruction where the property has no expression; `placeType`
     * is set for widgets only.
     */
    properties: { name: string; valueTypeIndex: number; placeType: string | undefined; words: readonly number[] }[];
    outputs: {
        name: string;
        /**
         * -1 unless the output is an event of type 'property'.
         */
        actionFlowIndex: number;
        valueTypeIndex: number;
        connectionLines: readonly LineTarget[];
    }[];
    listCount: number;
}

export function planComponent(assets: Assets, numbers: ComponentNumbers): ComponentPlan {
    const { component, index, flow, project } = numbers;
    const isForDevice = hasDeviceRecords(assets);
    // The order of the fields matters, since an input gets its number when it is first asked for.
    // The component's own inputs come first, then those its lines lead to. If component 0 has two
    // inputs and a line to component 2, a fresh flow numbers them 0, 1 and 2, before component 1
    // gets any.
    return {
        index,
        typeId: findTypeId(assets, component),
        inputs: numbers.inputs.map(({ name, type }) => ({ name, type: project.toMainType(type), index: numbers.getInputIndex(name) })),
        properties: getComponentProperties(component).map((propertyInfo, position) => {
            const { name, expressionType = 'any' } = propertyInfo;
            // Has an effect only if a widget's record has already asked for this item. One that is
            // asked for later stays unserved, with -1 for its component and position.
            flow.widgetDataItems.register(component, name, index, position);
            const type = project.toMainType(expressionType);
            const compiled = compileProperty(assets, component, propertyInfo);
            const isParameter = isForDevice && isUserPropertyValue(propertyInfo) && getFlowPropertyKind(component, propertyInfo) !== 'assignable';
            // A typed ending replaces the last word: [a, b, end] keeps a and b and gets the new
            // ending. Assignable properties are left out because they name a place to write to,
            // not a value to hand over.
            const words = isParameter ? endWithType(assets, compiled, type) : compiled;
            // A single word is just the end instruction, so there is no expression whose place
            // could have a type.
            const placeType = component instanceof Widget && words.length > 1 ? getPlaceType(numbers, propertyInfo) : undefined;
            return { name, valueTypeIndex: assets.getTypeIndex(type), placeType, words };
        }),
        outputs: component.buildOutputs.map(({ name, type, valueType }, position) => {
            const actionFlowIndex = type === 'property' ? assets.getFlowIndexFromEventHandler(component, name) : -1;
            // For an output the item holds component and position. For an event it holds -1 and
            // the index of the action's flow, so whoever reads the item can tell the two apart by
            // the -1.
            if (type === 'output') flow.widgetActions.register(component, name, index, position);
            else flow.widgetActions.register(component, name, -1, actionFlowIndex);
            // A line whose target or input can't be found is reported and left out of the list.
            // Disabled lines were dropped when the flow was numbered, so they cause no message.
            const connectionLines = flow.findTargets(numbers, name, line => assets.reportError(line, 'The connection line leads to no input'));
            return { name, actionFlowIndex, valueTypeIndex: assets.getTypeIndex(project.toMainType(valueType)), connectionLines };
        }),
        listCount: countListsAround(component)
    };
}

/**
 * An unsupported component is reported and gets 0, so that planning can go on.
 */
function findTypeId(assets: Assets, component: Component): number {
    const { flowComponentId, isPlaceholder } = getClassInfo(component);
    // Whoever runs it tells by this name what is missing.
    const type = isPlaceholder ? component.type : getClassName(component);
    const id = assets.componentTypeIds.getId({ type, flowComponentId, isAction: component instanceof ActionComponent });
    if (id === undefined) assets.reportError(component, 'Component is not supported for the build target');
    return id ?? 0;
}

/** What doesn't apply or can't be compiled has no expression, so that the others keep their places. */
function compileProperty(assets: Assets, component: Component, propertyInfo: PropertyInfo): readonly number[] {
    // The position in the list of properties is the number that data items and the map use.
    // Leaving a property out would shift all later ones.
    if (isPropertyHidden(component, propertyInfo) || !isFlowPropertyBuildable(component, propertyInfo)) return [makeEndInstruction()];
    const value = getProperty(component, propertyInfo.name);
    const kind = getFlowPropertyKind(component, propertyInfo);
    // An empty target is an error only where the component doesn't allow it. Either way nothing is
    // compiled.
    if (kind === 'assignable' && !value) {
        if (!mayBeEmpty(component, component, propertyInfo)) assets.report(propertyNotSetMessage(component, propertyInfo.name));
        return [makeEndInstruction()];
    }
    // A template that isn't set counts as empty text; without the fallback it would read
    // "undefined" or "null".
    const expression = kind === 'template-literal' ? templateLiteralToExpression(String(value ?? '')) : value;
    // The third argument marks the expression as a target, which gets written to rather than read.
    return assets.compile(component, expression, kind === 'assignable', propertyInfo.name);
}

/** What another flow gets takes the type that this one declares: computers read that in the map. */
const endWithType = (assets: Assets, words: readonly number[], type: string): readonly number[] =>
    words.length > 1 && hasOwnForm(type) && assets.getTypeIndex(type) >= 0 ? [...words.slice(0, -1), ...makeEndInstructionWithType(assets, type)] : words;

/** The type of the variable or field that a widget shows, and into which it writes what the user enters. */
function getPlaceType(numbers: ComponentNumbers, propertyInfo: PropertyInfo): string | undefined {
    const { component } = numbers;
    const kind = getFlowPropertyKind(component, propertyInfo);
    // A template makes a text out of its parts, so there is no single variable or field behind it.
    if (kind === 'template-literal') return undefined;
    const type = findPlaceType(numbers, getProperty(component, propertyInfo.name), kind === 'assignable');
    // 'any' says nothing about the place, so it is treated like an unknown type and the map leaves
    // the field out.
    return type === 'any' || !type ? undefined : numbers.project.toMainType(type);
}
