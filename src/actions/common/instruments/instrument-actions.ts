/*
 * Gives flows the steps that choose, find, connect, read, write and describe instruments. Steps
 * that act on an instrument share a base class for the property and `readInstrument` for the
 * checks, which run before anything else is done. What takes time goes through `runLater`, and its
 * sequence output follows when that part is done. Connecting and disconnecting are only started,
 * and the sequence doesn't wait for them. An instrument travels between steps as a value of type
 * `object:Instrument`.
 */
import { charactersToBytes } from '../../../base/common/bytes.ts';
import { isStructType } from '../../../flow/common/types/value-type-names.ts';
import { type ComponentOutput, dataOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { FlowStream, PushedBytes } from '../../../pages/common/running/flow-stream.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { ReachedStepActionComponent } from '../step-action-component.ts';
import { type FlowInstrument, flowInstruments, isInstrument, sendToInstrument, switchOn } from './instrument-value.ts';

const look = { componentPaletteGroupName: 'Instrument', componentHeaderColor: '#FDD0A2' } as const;

/** Lets the user choose an instrument. */
export class SelectInstrumentActionComponent extends ReachedStepActionComponent {
    override getOutputs(): ComponentOutput[] {
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, dataOutput('instrument', 'object:Instrument'), ...others];
    }

    static override classInfo: ClassInfo<SelectInstrumentActionComponent> = makeDerivedClassInfo(ReachedStepActionComponent.classInfo, {
        ...look,
        icon: 'material:touch_app'
    });
}
registerClass('SelectInstrumentActionComponent', SelectInstrumentActionComponent);

registerExecution(SelectInstrumentActionComponent, context =>
    runLater(context, async later => {
        // Flows connect it again as it was connected before.
        const instrument = await flowInstruments().choose({ connect: 'first' });
        // When the user chooses nothing, `value` stays out but the sequence still goes on, so
        // later steps can't count on an instrument.
        if (instrument) {
            // Does something only for an instrument that was switched off, and doesn't wait until
            // it is connected.
            switchOn(instrument);
            later.propagateValue('instrument', instrument);
        }
        later.propagateValueThroughSeqout();
    })
);

/** Finds an instrument by its id. */
export class GetInstrumentActionComponent extends ReachedStepActionComponent {
    declare instrumentId: string;

    override getOutputs(): ComponentOutput[] {
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, dataOutput('instrument', 'object:Instrument'), ...others];
    }

    static override classInfo: ClassInfo<GetInstrumentActionComponent> = makeDerivedClassInfo(ReachedStepActionComponent.classInfo, {
        ...look,
        icon: 'material:search',
        properties: [makeExpressionProperty({ name: 'instrumentId', displayName: 'Instrument ID', propertyGridGroup: 'specific' }, 'string')]
    });
}
registerClass('GetInstrumentActionComponent', GetInstrumentActionComponent);

registerExecution(GetInstrumentActionComponent, context => {
    // The lookup needs no waiting, so all of this happens within the step. An id that isn't known
    // is an error here, not an empty output.
    const instrument = flowInstruments().find(readText(context, 'instrumentId', 'Invalid Instrument ID property'));
    if (!instrument) throw new Error('Instrument not found');
    switchOn(instrument);
    context.propagateValue('instrument', instrument);
    context.propagateValueThroughSeqout();
});

/** An action that does something with an instrument. */
abstract class InstrumentActionComponent extends ReachedStepActionComponent {
    declare instrument: string;

    /** Nothing where a line says which instrument it is. */
    override getBody(): string | undefined {
        // The expression is compared with the names of the custom inputs. With an input called
        // `scope`, the expression `scope` shows no body, while `scopes[0]` is shown as it stands.
        const { instrument, customInputs } = this;
        return instrument && !customInputs.some(({ name }) => name === instrument) ? instrument : undefined;
    }

    static override classInfo: ClassInfo<InstrumentActionComponent> = makeDerivedClassInfo(ReachedStepActionComponent.classInfo, {
        ...look,
        properties: [makeExpressionProperty({ name: 'instrument', propertyGridGroup: 'specific' }, 'object:Instrument')]
    });
}

/** Flows may hold one that has been deleted since. */
function readInstrument(context: ComponentExecution): FlowInstrument {
    const instrument: unknown = context.evalProperty('instrument');
    // A value that is no object at all gets a message of its own; an object that isn't an
    // instrument, or whose id is no longer known, counts as not found.
    if (instrument === null || typeof instrument !== 'object') throw new Error('Invalid instrument property');
    if (!isInstrument(instrument) || !flowInstruments().find(instrument.id)) throw new Error('Instrument not found');
    return instrument;
}

export class ConnectInstrumentActionComponent extends InstrumentActionComponent {
    static override classInfo: ClassInfo<ConnectInstrumentActionComponent> = makeDerivedClassInfo(InstrumentActionComponent.classInfo, { icon: 'material:link' });
}
registerClass('ConnectInstrumentActionComponent', ConnectInstrumentActionComponent);

export class DisconnectInstrumentActionComponent extends InstrumentActionComponent {
    static override classInfo: ClassInfo<DisconnectInstrumentActionComponent> = makeDerivedClassInfo(InstrumentActionComponent.classInfo, { icon: 'material:link_off' });
}
registerClass('DisconnectInstrumentActionComponent', DisconnectInstrumentActionComponent);

// How it goes is told by the state of the instrument.
registerExecution(ConnectInstrumentActionComponent, context => {
    // This is one attempt, without the repeated tries of `connectInstrument`. The step after it
    // may run before the connection stands. The empty `catch` keeps a failed attempt from becoming
    // an unhandled rejection, while errors of `readInstrument` are thrown before it and still
    // reach the flow.
    readInstrument(context)
        .connection.connect()
        .catch(() => {});
    context.propagateValueThroughSeqout();
});

registerExecution(DisconnectInstrumentActionComponent, context => {
    // Started but not awaited, so the instrument may still be connected when the next step runs.
    readInstrument(context)
        .connection.disconnect()
        .catch(() => {});
    context.propagateValueThroughSeqout();
});

/** Gives out all that an instrument sends, as a stream. */
export class InstrumentRead extends InstrumentActionComponent {
    override getOutputs(): ComponentOutput[] {
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, dataOutput('data', 'stream'), ...others];
    }

    static override classInfo: ClassInfo<InstrumentRead> = makeDerivedClassInfo(InstrumentActionComponent.classInfo, { icon: 'material:file_download' });
}
registerClass('InstrumentRead', InstrumentRead);

registerExecution(InstrumentRead, context => {
    const { connection } = readInstrument(context);
    runLater(context, async later => {
        // Tells whether the reader of this step is still the one on the connection.
        let isReading = true;
        // Resolves when the bytes come to their end. The function given to the promise runs at
        // once, so the reader is in place and the stream is sent out before the sequence goes on
        // below.
        const ended = new Promise<void>(resolve => {
            const bytes = new PushedBytes(() => {
                // Another reader may have taken its place: that one must not be ended.
                if (isReading) connection.offRead();
                resolve();
            });
            // Ends the bytes when the run ends; calling `release` takes that back.
            const release = later.own(() => bytes.end());
            connection.onRead(data => {
                // Undefined means that nothing more comes for this reader; every other value, an
                // empty text too, is pushed on as bytes.
                if (data !== undefined) return bytes.push(charactersToBytes(data));
                // Has to be cleared before `bytes.end()`, because the callback above looks at it
                // to decide whether to call `offRead`.
                isReading = false;
                release();
                bytes.end();
            });
            later.propagateValue('data', new FlowStream(bytes, 'characters'));
        });
        later.propagateValueThroughSeqout();
        // The sequence has already gone on; this keeps the work of the step open for as long as
        // the stream can still receive something.
        await ended;
    });
});

/** Writes a text to an instrument as it is. */
export class InstrumentWrite extends InstrumentActionComponent {
    declare data: string;

    override getBody(): string | undefined {
        // Where an input supplies the instrument there is no first line, and then the data isn't
        // shown either. Otherwise `scope` with the data `"*RST"` gives two lines.
        const instrument = super.getBody();
        return instrument && `${instrument}\n${this.data ?? ''}`;
    }

    static override classInfo: ClassInfo<InstrumentWrite> = makeDerivedClassInfo(InstrumentActionComponent.classInfo, {
        icon: 'material:file_upload',
        properties: [makeExpressionProperty({ name: 'data', propertyGridGroup: 'specific' }, 'string')]
    });
}
registerClass('InstrumentWrite', InstrumentWrite);

registerExecution(InstrumentWrite, context => {
    const instrument = readInstrument(context);
    // Evaluated before the waiting begins, so a variable that changes while the instrument is
    // being connected doesn't change what is sent.
    const data = readText(context, 'data', 'Data is not a string');
    runLater(context, async later => {
        // May first have to connect the instrument, and throws when that fails, so the sequence
        // goes on only after the command has completed. Through `own`, a request still open when
        // the run ends is given up.
        await sendToInstrument(later.projectStore, instrument, data, { isQuery: false, own: release => later.own(release) });
        later.propagateValueThroughSeqout();
    });
});

/** Gives out what the instrument's extension tells of it. */
export class GetInstrumentPropertiesActionComponent extends InstrumentActionComponent {
    /**
     * Hides the body that the base class would show.
     */
    override getBody(): undefined {}

    static override classInfo: ClassInfo<GetInstrumentPropertiesActionComponent> = makeDerivedClassInfo(InstrumentActionComponent.classInfo, {
        icon: 'material:info',
        defaultValue: { customOutputs: [{ name: 'properties', type: 'any' }] as never },
        // The output comes with a new component as a custom one, so it can be renamed, removed or
        // given another type. The execution sends to it by the name "properties", hence the check
        // for that name first and for a struct type only if it is there.
        check: (component, messages) => {
            const output = component.customOutputs.find(({ name }) => name === 'properties');
            if (!output) messages.push(new Message(MessageType.ERROR, 'Output "properties" not found', component));
            else if (!isStructType(output.type)) messages.push(new Message(MessageType.ERROR, 'Output "properties" must be of struct type', component));
        }
    });
}
registerClass('GetInstrumentPropertiesActionComponent', GetInstrumentPropertiesActionComponent);

registerExecution(GetInstrumentPropertiesActionComponent, context => {
    // Read from what the application holds of the instrument: nothing is sent to the instrument,
    // and it needn't be connected.
    context.propagateValue('properties', readInstrument(context).properties);
    context.propagateValueThroughSeqout();
});
