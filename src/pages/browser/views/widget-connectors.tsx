import { observer } from 'mobx-react-lite';
import { getInputDisplayName, getOutputDisplayName } from '../../common/components/connectors.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import { getFlow } from '../../common/flows/get-flow.ts';
import { Widget } from '../../common/widgets/widget.ts';
import { type ComponentViewProps, registerView } from './component-views.ts';
import { ComponentInputSpan, ComponentOutputSpan } from './connector-spans.tsx';
import './widget-connectors.css';

/** What all widgets draw over their content: the ends of their lines, while the flow around them is shown. */
const WidgetConnectors = observer(({ component: widget, flowContext }: ComponentViewProps<Widget>) => {
    if (!showsConnectors(widget, flowContext)) return null;
    const { inputs, outputs } = widget;
    return (
        <>
            {inputs.length > 0 && (
                <div className="widget-connectors inputs">
                    {inputs.map(input => (
                        <ComponentInputSpan key={input.name} name={input.name} title={getInputDisplayName(widget, input, true)} />
                    ))}
                </div>
            )}
            {outputs.length > 0 && (
                <div className="widget-connectors outputs">
                    {outputs.map(output => (
                        <ComponentOutputSpan key={output.name} name={output.name} title={getOutputDisplayName(widget, output, true)} />
                    ))}
                </div>
            )}
        </>
    );
});

registerView(Widget, WidgetConnectors);

/** Lines end neither at the content of user widgets nor at the repeated items of lists. */
function showsConnectors(widget: Widget, { frontFace, flow, dataContext }: FlowContext): boolean {
    const isOfThisFlow = (getFlow(widget) ?? flow) === flow;
    return !frontFace && isOfThisFlow && !(dataContext.get('$index') > 0);
}
