import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { ComponentInput, ComponentOutput } from '../../../pages/common/components/connectors.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { type HostState, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { FlowStream } from '../../../pages/common/running/flow-stream.ts';
import { executeWidget } from '../../../pages/common/widgets/widget-execution.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { registerSystemStructure } from '../../../flow/common/types/system-structures.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { forDashboards, INPUT_GROUP } from '../dashboard/dashboard-widget.ts';

export const ON_DATA_PARAMS_STRUCT_NAME = '$TerminalWidgetOnDataParams';

registerSystemStructure({
    name: ON_DATA_PARAMS_STRUCT_NAME,
    fields: [
        { name: 'index', type: 'integer' },
        { name: 'indexes', type: 'array:integer' },
        { name: 'data', type: 'string' }
    ]
});

/** What "onData" carries: the text, and where the terminal stands in the lists around it. */
export function makeOnDataParamsValue({ dataContext }: FlowContext, data: string) {
    const indexes = (dataContext.get('$indexes') as number[] | undefined) ?? [0];
    return { index: indexes[0], indexes, data };
}

/** Shows the text that its flow gives, and tells the flow what the user types. */
export class TerminalWidget extends Widget {
    override getInputs(): ComponentInput[] {
        return [{ name: 'clear', type: 'any', isSequenceInput: false, isOptionalInput: true }, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        const type = `struct:${ON_DATA_PARAMS_STRUCT_NAME}`;
        return [{ name: 'onData', type, isSequenceOutput: false, isOptionalOutput: false }, ...super.getOutputs()];
    }

    static override classInfo: ClassInfo<TerminalWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [makeDataPropertyInfo('data', {}, 'string')],
        defaultValue: { left: 0, top: 0, width: 240, height: 240 },
        icon: 'material:terminal',
        check: (terminal, messages) => {
            if (terminal.data && !terminal.customInputs.length) messages.push(propertyMessage(terminal, 'data', NO_INPUT, MessageType.WARNING));
        }
    });
}
registerClass('TerminalWidget', TerminalWidget);

const NO_INPUT = 'Text is written when a value arrives at an input, not when a variable changes. Add an input, and name it here';

/** Text that comes while nobody shows the terminal waits here; of very much, the end. */
const MAX_WAITING = 1_000_000;

interface TerminalView {
    write(text: string): void;
    clear(): void;
}

/** What one running flow has written into a terminal. */
export class TerminalExecutionState implements HostState {
    private waiting = '';
    private view: TerminalView | undefined;
    private readonly streams = new Map<FlowStream, () => void>();

    write(text: string): void {
        if (this.view) this.view.write(text);
        else this.waiting = (this.waiting + text).slice(-MAX_WAITING);
    }

    clear(): void {
        this.waiting = '';
        this.view?.clear();
    }

    /** Shows what has waited and what comes, until the answer is called. */
    attach(view: TerminalView): () => void {
        this.view = view;
        if (this.waiting) view.write(this.waiting);
        this.waiting = '';
        return () => {
            if (this.view === view) this.view = undefined;
        };
    }

    /** Each stream is read once, however often the flow gives it. A person reads it here, so a device may speak UTF-8 or Latin-1. */
    follow(stream: FlowStream): void {
        if (this.streams.has(stream)) return;
        this.streams.set(stream, stream.pipeText(text => this.write(text), 'either').stop);
        void stream.closed.then(() => this.streams.delete(stream));
    }

    onDestroy(): void {
        for (const stop of this.streams.values()) stop();
        this.streams.clear();
    }
}

registerExecution(TerminalWidget, context => {
    executeWidget(context);
    let state = context.getComponentExecutionState<TerminalExecutionState>();
    const clear: unknown = context.getInputValue('clear');
    if (clear !== undefined) {
        context.clearInputValue('clear');
        if (clear) state?.clear();
        // The text that came last isn't written again.
        return;
    }
    const data: unknown = context.evalProperty('data');
    const isText = typeof data === 'string' && data !== '';
    if (!isText && !(data instanceof FlowStream)) return;
    if (!state) context.setComponentExecutionState((state = new TerminalExecutionState()));
    if (isText) state.write(data);
    else state.follow(data as FlowStream);
});
