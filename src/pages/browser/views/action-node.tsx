/*
 * Draws an action as a box with a title bar and, where there is something to show, a content area
 * with data connectors on both sides of a body. `ActionNode` first takes the sequence connectors
 * out of the inputs and outputs, then lists the rest. Loading the module registers it as the view
 * of `ActionComponent`; other views can use it directly and pass their own `body` or `titleEnd`.
 * The body otherwise comes from the component itself, and the flow's state decides whether a
 * loader is shown.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getLabel, getObjectIcon } from '../../../project/common/model/labels.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { ActionComponent } from '../../common/components/action-component.ts';
import {
    ERROR_OUTPUT,
    getInputDisplayName,
    getOutputDisplayName,
    SEQUENCE_INPUT,
    SEQUENCE_OUTPUT
} from '../../common/components/connectors.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import { registerView } from './component-views.ts';
import { ComponentInputSpan, ComponentOutputSpan } from './connector-spans.tsx';
import './action-node.css';

interface Props {
    component: ActionComponent;
    flowContext: FlowContext;
    /** What stands between the inputs and the outputs, in place of the component's own text. */
    body?: ReactNode;
    /** Stands behind the label. */
    titleEnd?: ReactNode;
}

/** A step of a flow: its title between the connectors of the sequence, and below it the others around what the class shows. */
export const ActionNode = observer(({ component, flowContext, body = bodyOf(component, flowContext), titleEnd }: Props) => {
    // The default `body` is worked out only when the prop is undefined: a caller that passes null
    // gets no body, and `getBody` isn't called. As it runs during rendering, the observer also
    // follows what `getBody` reads.
    const { inputs, outputs } = component;
    // Both the name and the flag must fit. An input that merely bears the name stays among the
    // data inputs, with a row of its own.
    const sequenceInput = theOnly(inputs.filter(({ name, isSequenceInput }) => name === SEQUENCE_INPUT && isSequenceInput));
    const sequenceOutput = theOnly(outputs.filter(({ name, isSequenceOutput }) => name === SEQUENCE_OUTPUT && isSequenceOutput));
    // Without a single sequence input this compares with undefined and removes nothing, so no
    // connector is lost from the box.
    const dataInputs = inputs.filter(input => input !== sequenceInput);
    const dataOutputs = outputs.filter(output => output !== sequenceOutput);
    const icon = getObjectIcon(component);
    return (
        <div className="action-node">
            <div className="action-node-title" style={{ background: headerColorOf(component) }}>
                {sequenceInput && <ComponentInputSpan name={sequenceInput.name} title="Sequence input" />}
                {icon && <Icon icon={icon} size={14} />}
                {isBusy(component, flowContext) && <Loader size={12} />}
                <span>{getLabel(component)}</span>
                {titleEnd}
                {sequenceOutput && <ComponentOutputSpan name={sequenceOutput.name} title="Sequence output" />}
            </div>
            {(body || dataInputs.length > 0 || dataOutputs.length > 0) && (
                <div className="action-node-content">
                    {dataInputs.length > 0 && (
                        <ul className="inputs">
                            {dataInputs.map(input => (
                                <li key={input.name} title={getInputDisplayName(component, input, true)}>
                                    <ComponentInputSpan name={input.name} />
                                    {getInputDisplayName(component, input)}
                                </li>
                            ))}
                        </ul>
                    )}
                    <div className="action-node-body">{body}</div>
                    {dataOutputs.length > 0 && (
                        <ul className="outputs">
                            {dataOutputs.map(output => (
                                <li
                                    key={output.name}
                                    className={output.name === ERROR_OUTPUT ? 'action-node-error' : undefined}
                                    title={getOutputDisplayName(component, output, true)}
                                >
                                    {getOutputDisplayName(component, output)}
                                    <ComponentOutputSpan name={output.name} />
                                </li>
                            ))}
                        </ul>
                    )}
                </div>
            )}
        </div>
    );
});

registerView(ActionComponent, ({ component, flowContext }) => <ActionNode component={component} flowContext={flowContext} />);

/**
 * Two matches count like none: both then stay in the lists below the title, instead of one being
 * picked by chance.
 */
const theOnly = <T,>(found: T[]): T | undefined => (found.length === 1 ? found[0] : undefined);

/** Extensions may answer what the page can draw. */
function bodyOf(component: ActionComponent, flowContext: FlowContext): ReactNode {
    const body = component.getBody(flowContext);
    // Text is wrapped so that its line breaks show. An empty text stays an empty string, which is
    // falsy, so an action without data connectors then has no content area at all.
    return typeof body === 'string' ? body && <StepText text={body} /> : (body as ReactNode);
}

/** That fit without scrolling. */
const MOST_ROWS = 26;

/** Only a long text can scroll: the browser goes through all that can for each picture. Its rows may be drawn in another way, as `children`. */
export function StepText({ text, children = text }: { text: string; children?: ReactNode }) {
    // Rows are counted in `text` even when `children` are drawn, so both should have the same
    // rows. A text with 25 line breaks has 26 rows and is still short; one more break, even at the
    // very end, makes it long.
    return <pre className={text.split('\n').length > MOST_ROWS ? undefined : 'short'}>{children}</pre>;
}

function headerColorOf(component: ActionComponent): string | undefined {
    // A class gives either one colour or a function that picks it for each component. With
    // undefined, no background is set inline and the style sheet decides.
    const { componentHeaderColor: color } = getClassInfo(component);
    return typeof color === 'function' ? color(component) : color;
}

function isBusy(component: ActionComponent, { flowState }: FlowContext): boolean {
    // The state is asked for only while the flow runs, so what a stopped flow has left behind
    // shows no loader.
    const state = flowState?.isRunning ? flowState.getComponentState(component) : undefined;
    // Either state is enough: an action also counts as busy when only its asynchronous part is
    // set.
    return Boolean(state?.executionState || state?.asyncState);
}
