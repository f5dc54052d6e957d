import { WIDGET_OUTPUT } from '../components/connectors.ts';
import { type ExecuteComponent, registerExecution } from '../running/component-execution.ts';
import { Widget } from './widget.ts';

/** Values that flow into a widget are read by its expressions; all that it does itself is to tell flows who it is. */
export const executeWidget: ExecuteComponent = context => {
    if (!context.getOutputType(WIDGET_OUTPUT)) return;
    const handle = context.newWidgetHandle();
    if (handle !== undefined) context.propagateValue(WIDGET_OUTPUT, handle);
};
registerExecution(Widget, executeWidget);
