import { WIDGET_OUTPUT } from '../components/connectors.ts';
import { registerExecution } from '../running/component-execution.ts';
import { Widget } from './widget.ts';

/** Values that flow into a widget are read by its expressions; all that it does itself is to tell flows who it is. */
registerExecution(Widget, context => {
    if (!context.getOutputType(WIDGET_OUTPUT)) return;
    const handle = context.newWidgetHandle();
    if (handle !== undefined) context.propagateValue(WIDGET_OUTPUT, handle);
});
