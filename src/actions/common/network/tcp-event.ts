/*
 * Lets a flow react to what happens on a TCP socket. The component writes, for each event, which
 * output and which action belong to it; on execution those entries are read back to find the
 * events that matter, and a listener for just these is put on the socket. Each event goes to its
 * action or, failing that, to its output. The sequence goes on at once, while the listening lasts
 * until the socket is released.
 */
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { ComponentOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { registerExecution } from '../../../pages/common/running/component-execution.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { callEventAction, ConnectionEventHandler, describeHandler, getEventOutputs, writeEventActions } from '../connections/connection-event-handler.ts';
import { runLater } from '../outside/run-later.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { readSocket } from './tcp.ts';
import { TCP_SOCKET_EVENTS } from './tcp-socket.ts';

export class TCPEventHandler extends ConnectionEventHandler {
    static override classInfo: ClassInfo<TCPEventHandler> = describeHandler(TCP_SOCKET_EVENTS, () => TCPEventHandler);
}
registerClass('TCPEventHandler', TCPEventHandler);

/** Gives out what happens to a connection, until that is over. */
export class TCPEventActionComponent extends StepActionComponent {
    declare socket: string;
    declare eventHandlers: TCPEventHandler[];

    override getOutputs(): ComponentOutput[] {
        const [sequence, ...others] = super.getOutputs();
        // The outputs of the events come right behind the first one of the base class, and the
        // others keep their order after them.
        return [sequence!, ...getEventOutputs(this.eventHandlers, TCP_SOCKET_EVENTS), ...others];
    }

    override getBody(): string | undefined {
        return this.socket;
    }

    /** For each event the number of its output, then the actions. */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const names = new Set(this.buildOutputs.map(({ name }) => name));
        // Entries are four bytes wide, and an event without a built output gets -1, so the place
        // of an event depends only on its index: index 2 is at byte 8. ACTIONS relies on this
        // width.
        for (const { id } of TCP_SOCKET_EVENTS) writer.writeInt32(names.has(id) ? assets.getComponentOutputIndex(this, id) : -1);
        writeEventActions(this, TCP_SOCKET_EVENTS, assets, writer);
    }

    static override classInfo: ClassInfo<TCPEventActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        properties: [
            makeExpressionProperty({ name: 'socket', propertyGridGroup: 'specific' }, 'object:TCPSocket'),
            { name: 'eventHandlers', type: PropertyType.Array, typeClass: TCPEventHandler, propertyGridGroup: 'specific', partOfNavigation: false, enumerable: false, defaultValue: [] }
        ],
        icon: 'material:lan',
        componentPaletteGroupName: 'Network',
        componentHeaderColor: '#cca3ba',
        beforeLoadHook: (_component, json) => {
            // JSON that has the socket under connection is given it under the name that the class
            // reads.
            if (json.connection) json.socket = takeKey(json, 'connection');
        }
    });
}
registerClass('TCPEventActionComponent', TCPEventActionComponent);

/**
 * The -1 that the build writes as a signed number, as it looks when read back unsigned.
 */
const NONE = 0xffffffff;
/** Where the component's data has the actions of the events: behind the outputs. */
const ACTIONS = TCP_SOCKET_EVENTS.length * 4;

registerExecution(TCPEventActionComponent, context => {
    const socket = readSocket(context, 'tcp socket not found');
    // Checked before anything listens, so a socket that isn't held fails the action and the
    // sequence stops.
    if (!socket.isHeld) throw new Error('tcp socket is not connected');
    // An event has one entry among the outputs and one among the actions, ACTIONS bytes further
    // on. For index 1 these are at 4 and ACTIONS + 4; one of them being set is enough.
    const isHandled = (index: number) => [index * 4, ACTIONS + index * 4].some(offset => context.getUint32Param(offset) !== NONE);
    const events = new Set(TCP_SOCKET_EVENTS.filter((_, index) => isHandled(index)).map(({ id }) => id));
    runLater(context, later => {
        // The output is used only when callEventAction hasn't dealt with the event.
        const hear = async (event: string, value: string | null) => {
            if (!(await callEventAction(later, ACTIONS, TCP_SOCKET_EVENTS, event, value))) await later.passOn(event, value);
        };
        // The promise resolves when the socket calls onReleased, and that ends the work begun by
        // runLater.
        return new Promise(resolve => socket.listen({ events, hear, onReleased: resolve }));
    });
    // Goes on without waiting for any event, so the following actions run while the socket is
    // being listened to.
    context.propagateValueThroughSeqout();
});
