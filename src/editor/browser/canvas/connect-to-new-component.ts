/*
 * Completes a line that was let go over empty canvas with a component chosen in a dialog. The
 * chosen component is matched with the line's known end, adjusted and measured while it is still
 * outside the flow, and only then added and connected.
 */
import type { Component } from '../../../pages/common/components/component.ts';
import type { ComponentInput, ComponentOutput } from '../../../pages/common/components/connectors.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { addComponent } from './add-component.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { Connector } from './flow-document.ts';
import type { LineSide } from './gestures/connection-line-mouse-handler.tsx';
import { measureNewComponent } from './measure-new-component.tsx';
import { selectComponentDialog } from './palette/select-component-dialog.tsx';

/** Lets the user choose a step of the flow for the loose end of a line; its connector comes to the point. One undo step. */
export async function connectToNewComponent(context: EditorFlowContext, connector: Connector, side: LineSide, point: Point): Promise<void> {
    const { projectStore, document } = context;
    const component = await selectComponentDialog(projectStore, 'actions');
    // A dialog closed without a choice leaves the flow untouched.
    if (!component) return;
    const { inputs, outputs } = connector.component;
    const output = outputs.find(({ name }) => name === connector.name);
    const input = inputs.find(({ name }) => name === connector.name);
    // The side tells which end the given connector is: as the source it is an output and needs an
    // input of the new component, otherwise the reverse.
    const fitting = side === 'source' ? output && findInput(component, output) : input && findOutput(component, input);

    // Has to come before measuring and adding, since it changes the inputs that both work with.
    if (side === 'source' && fitting) takeValueFromLine(component, fitting as ComponentInput);
    const geometry = measureNewComponent(context, component);
    // Where the connector sits within the component. With the point at (200, 100) and the
    // connector at (0, 20), the component goes to (200, 80). Without a fitting connector its own
    // corner comes to the point.
    const { x, y } = (fitting && (side === 'source' ? geometry?.inputs : geometry?.outputs)?.[fitting.name]?.position) || { x: 0, y: 0 };

    projectStore.undoManager.inGroup(() => {
        addComponent(context, component, { x: point.x - x, y: point.y - y });
        // A component with no fitting connector is still added, just without a line.
        const end = fitting && { component, name: fitting.name };
        if (end) document.connect(...((side === 'source' ? [connector, end] : [end, connector]) as [Connector, Connector]));
    });
    context.element?.focus();
}

/**
 * Prefers an input of the same kind, sequence or value, then takes the first; undefined if there
 * are none.
 */
function findInput({ inputs }: Component, { isSequenceOutput }: ComponentOutput): ComponentInput | undefined {
    return inputs.find(({ isSequenceInput }) => isSequenceInput === isSequenceOutput) ?? inputs[0];
}

function findOutput({ outputs }: Component, { isSequenceInput }: ComponentInput): ComponentOutput | undefined {
    return outputs.find(({ isSequenceOutput }) => isSequenceOutput === isSequenceInput) ?? outputs[0];
}

/** These two begin with an input for the value that they work with. A sequence brings none, so they have to be told it. */
function takeValueFromLine(component: Component, { isSequenceInput }: ComponentInput): void {
    if (!isSequenceInput || !/^(IsTrue|Log)(ActionComponent)?$/.test(component.type)) return;
    // Changed directly, not through the store, as the component isn't part of the flow yet.
    component.customInputs.shift();
    Object.assign(component, { value: '' });
}
