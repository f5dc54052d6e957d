import type { JsonObject } from '../../../project/common/model/class-info.ts';
import type { ActionComponentDefinition, PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { type ComponentInput, dataOutput, optionalOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution, HostState } from '../../../pages/common/running/component-execution.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { mainProcess } from '../outside/main-process.ts';
import { readNumber, readOptional, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { socketsService } from './sockets-service.ts';
import { TCPSocket } from './tcp-socket.ts';

const look = { icon: 'material:lan', componentHeaderColor: '#cca3ba' };
const expression = (name: string, valueType: string, more: Partial<PropertyDefinition> = {}): PropertyDefinition => ({ name, type: 'expression', valueType, ...more });
const socketProperty = expression('socket', 'object:TCPSocket');
const migrateProperties = (json: JsonObject) => {
    if (json.connection !== undefined) json.socket ??= json.connection;
    delete json.connection;
};

/** A variable that has no socket yet holds nothing, or a record without one. */
export function readSocket(context: ComponentExecution, message = 'TCP socket not found'): TCPSocket {
    const socket: unknown = context.evalProperty('socket');
    if (!socket) throw new Error('invalid Socket property');
    if (!(socket instanceof TCPSocket)) throw new Error(message);
    return socket;
}

/** Keeps a connection open until no flow holds it any more, and at most until the run ends. */
function own(context: ComponentExecution, socket: TCPSocket): TCPSocket {
    const release = context.own(() => socket.disconnect(true));
    socket.listen({ events: new Set(), hear: async () => {}, onReleased: release });
    return socket;
}

function connect(context: ComponentExecution): void {
    const ipAddress = readText(context, 'ipAddress', 'invalid IP Address property');
    if (!ipAddress) throw new Error('invalid IP Address property');
    const port = readNumber(context, 'port', 'invalid Port property');
    const socket = own(context, new TCPSocket({ ipAddress, port }));
    context.assignProperty('socket', socket);
    context.propagateValueThroughSeqout();
    void socket.connect();
}

/** The server of a component. It ends with the flow. */
interface Listening extends HostState {
    stream: ByteStream;
}

function listen(context: ComponentExecution): void {
    const listening = context.getComponentExecutionState<Listening>();
    const isStart = context.getInputValue('@seqin') !== undefined;
    if (!isStart) {
        if (!listening) throw new Error('Never started');
        listening.stream.end();
        return;
    }
    if (listening) return;
    const port = readNumber(context, 'port', 'invalid Port property');
    const ipAddress = readOptional<string>(context, 'ipAddress', readText, 'invalid IP Address property');
    const maxConnections = readNumber(context, 'maxConnections', 'invalid Max. connections property');
    const stream = mainProcess().openStream();
    context.setComponentExecutionState({ stream, onDestroy: () => stream.end() } as Listening);
    runLater(context, async later => {
        const service = mainProcess().client(socketsService);
        try {
            await service.listen({ port, ...(ipAddress && { ipAddress }), maxConnections }, stream.id);
            while (true) {
                const socket = new TCPSocket({ ipAddress: '', port: 0 });
                const address = await service.accept(stream.id, socket.streamId);
                if (!address) {
                    socket.disconnect();
                    break;
                }
                Object.assign(socket.constructorParams, address);
                // The flow may ask at once whether it is connected.
                void own(later, socket).open();
                await later.passOn('connection', socket);
            }
            later.propagateValue('close', null);
        } finally {
            later.setComponentExecutionState(undefined);
        }
    });
    context.propagateValueThroughSeqout();
}

const endInput: ComponentInput = { name: 'end', type: 'any', isSequenceInput: true, isOptionalInput: true };

const tcpActions: ActionComponentDefinition[] = [
    {
        ...look,
        name: 'TCPConnect',
        icon: 'material:link',
        properties: [
            { name: 'socket', type: 'assignable-expression', valueType: 'object:TCPSocket' },
            expression('ipAddress', 'string', { displayName: 'IP Address' }),
            expression('port', 'integer')
        ],
        migrateProperties,
        bodyPropertyName: 'socket',
        execute: connect
    },
    {
        ...look,
        name: 'TCPListen',
        icon: 'material:hearing',
        properties: [
            expression('port', 'integer'),
            expression('ipAddress', 'string', { displayName: 'IP Address', optional: () => true, formText: 'This property is optional' }),
            expression('maxConnections', 'integer', { displayName: 'Max. Connections' })
        ],
        inputs: [endInput],
        outputs: [dataOutput('connection', 'object:TCPSocket'), optionalOutput('close', 'string')],
        bodyPropertyCallback: ([port, ipAddress]) => (ipAddress ? `${ipAddress as string}:${port as string}` : (port as string)),
        execute: listen
    },
    {
        ...look,
        name: 'TCPWrite',
        icon: 'material:file_upload',
        properties: [socketProperty, expression('data', 'string')],
        migrateProperties,
        bodyPropertyCallback: ([socket, data]) => `${(socket as string) ?? ''} ← ${(data as string) ?? ''}`,
        execute: context => {
            const socket = readSocket(context);
            const data = readText(context, 'data', 'invalid Data property');
            void socket.write(new TextEncoder().encode(data));
            context.propagateValueThroughSeqout();
        }
    },
    {
        ...look,
        name: 'TCPDisconnect',
        icon: 'material:link_off',
        properties: [socketProperty],
        migrateProperties,
        bodyPropertyName: 'socket',
        execute: context => {
            readSocket(context).disconnect();
            context.propagateValueThroughSeqout();
        }
    }
];
registerActionComponents('Network', tcpActions);
