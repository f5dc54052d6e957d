/*
 * Gives flows the actions for serial ports: creating a connection, opening and closing it,
 * reading, writing and listing ports. Creating one only checks the parameters and stores the
 * object in a variable; it has to be connected before reading or writing. The other actions take
 * that object from their connection property. What takes time runs through runLater, so its errors
 * become errors of the component, while wrong properties are noticed before that.
 */
import { registerSystemStructure } from '../../../flow/common/types/system-structures.ts';
import type { ActionComponentDefinition, PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { FlowStream, PushedBytes } from '../../../pages/common/running/flow-stream.ts';
import { mainProcess } from '../outside/main-process.ts';
import { runLater } from '../outside/run-later.ts';
import { SerialConnection } from './serial-connection.ts';
import { PARITIES, serialService } from './serial-service.ts';

// The type of the items that SerialListPorts gives out; the name there must match this one.
registerSystemStructure({
    name: '$SerialPort',
    fields: ['manufacturer', 'serialNumber', 'path'].map(name => ({ name, type: 'string' }))
});

const look = { icon: 'material:settings_ethernet', componentHeaderColor: '#cca3ba' };
/**
 * Spreading an undefined formText adds nothing, so the key is missing rather than undefined.
 */
const expression = (name: string, valueType: string, formText?: string): PropertyDefinition => ({ name, type: 'expression', valueType, ...(formText && { formText }) });
const connectionProperty = expression('connection', 'object:SerialConnection');

function init(context: ComponentExecution): void {
    // Evaluates and checks one parameter. The first wrong one throws, and then no connection is
    // made. The type never lets the result fit each of the differently typed parameters.
    const read = (name: string, isValid: (value: any) => boolean, message: string) => {
        const value: unknown = context.evalProperty(name);
        if (!isValid(value)) throw new Error(message);
        return value as never;
    };
    const connection = new SerialConnection({
        port: read('port', port => typeof port === 'string' && port !== '', 'invalid Port property'),
        baudRate: read('baudRate', rate => typeof rate === 'number' && rate > 0, 'invalid Baud rate property'),
        dataBits: read('dataBits', bits => [5, 6, 7, 8].includes(bits), 'invalid Data bits property'),
        stopBits: read('stopBits', bits => [1, 2].includes(bits), 'invalid Stop bits property'),
        parity: read('parity', parity => PARITIES.includes(parity), 'invalid Partiy property')
    });
    // Closes the port with the run, even if the flow never disconnects. With true, what is still
    // being written is cut off as well.
    context.own(() => connection.disconnect(true));
    context.assignProperty('connection', connection);
    context.propagateValueThroughSeqout();
}

/**
 * Nothing at all and an object of another kind have different messages, so a variable that was
 * never set can be told from a wrong one.
 */
function readConnection(context: ComponentExecution): SerialConnection {
    const connection: unknown = context.evalProperty('connection');
    if (!connection) throw new Error('invalid connection');
    if (!(connection instanceof SerialConnection)) throw new Error('serial connection not found');
    return connection;
}

/** A text has one byte for each of its characters. */
function toBytes(data: unknown): Uint8Array {
    // Nothing to send is no error; SerialWrite then skips the write.
    if (data === undefined || data === null) return new Uint8Array();
    // Passed on as it is, without a copy.
    if (data instanceof Uint8Array) return data;
    // By character code, not as UTF-8: 'é' is the one byte 233, not two.
    if (typeof data === 'string') return Uint8Array.from(data, character => character.charCodeAt(0));
    // [72, 105] gives the same bytes as 'Hi'; 256, -1 and 1.5 are refused.
    if (Array.isArray(data) && data.every(byte => Number.isInteger(byte) && byte >= 0 && byte <= 255)) return Uint8Array.from(data);
    throw new Error('data must be a string or an array of integers between 0 and 255');
}

/** Goes on for as long as the port is open and nobody else reads. */
function read(context: ComponentExecution): void {
    const connection = readConnection(context);
    if (!connection.isConnected) throw new Error('not connected');
    runLater(context, async later => {
        // Does nothing at first, because the callback below has to exist before connection.read
        // can give the real one.
        let stop = () => {};
        // Keeps the component busy until the callback of the bytes comes, which also gives up the
        // place as reader.
        await new Promise<void>(resolve => {
            const bytes = new PushedBytes(() => {
                stop();
                resolve();
            });
            // Puts in what has come unread since the port was opened, so the stream begins with
            // that. An earlier reader is ended by this.
            stop = connection.read(bytes);
            later.propagateValue('data', new FlowStream(bytes, 'characters'));
        });
    });
}

/**
 * Each entry spreads look first, so that an icon of its own replaces the common one.
 */
const serialActions: ActionComponentDefinition[] = [
    {
        ...look,
        name: 'SerialInit',
        properties: [
            { name: 'connection', type: 'assignable-expression', valueType: 'object:SerialConnection' },
            expression('port', 'string'),
            expression('baudRate', 'integer'),
            expression('dataBits', 'integer', '5, 6, 7, 8'),
            expression('stopBits', 'integer', '1, 2'),
            expression('parity', 'string', PARITIES.map(parity => `"${parity}"`).join(', '))
        ],
        defaults: { port: '"COM1"', baudRate: '9600', dataBits: '8', stopBits: '1', parity: '"even"' },
        bodyPropertyName: 'connection',
        execute: init
    },
    {
        ...look,
        name: 'SerialConnect',
        icon: 'material:link',
        properties: [connectionProperty],
        bodyPropertyName: 'connection',
        // The sequence goes on only once the port is open. If opening fails, the error goes to the
        // component and the sequence stops here.
        execute: context => {
            const connection = readConnection(context);
            runLater(context, async later => {
                await connection.connect();
                later.propagateValueThroughSeqout();
            });
        }
    },
    {
        ...look,
        name: 'SerialDisconnect',
        icon: 'material:link_off',
        properties: [connectionProperty],
        bodyPropertyName: 'connection',
        // Doesn't wait: what was written before still goes out while the flow continues.
        execute: context => {
            readConnection(context).disconnect();
            context.propagateValueThroughSeqout();
        }
    },
    { ...look, name: 'SerialRead', icon: 'material:file_download', properties: [connectionProperty], outputs: [dataOutput('data', 'stream')], execute: read },
    {
        ...look,
        name: 'SerialWrite',
        icon: 'material:file_upload',
        properties: [connectionProperty, expression('data', 'string')],
        bodyPropertyName: 'data',
        execute: context => {
            const connection = readConnection(context);
            // Evaluated before the asynchronous part, so wrong data throws at once.
            const bytes = toBytes(context.evalProperty('data'));
            runLater(context, async later => {
                // With no bytes, write isn't called, and so a closed port isn't noticed either.
                if (bytes.length > 0) await connection.write(bytes);
                later.propagateValueThroughSeqout();
            });
        }
    },
    {
        ...look,
        name: 'SerialListPorts',
        outputs: [dataOutput('ports', 'array:struct:$SerialPort')],
        // Needs no connection: the main process is asked for the ports anew each time.
        execute: context =>
            runLater(context, async later => {
                later.propagateValue('ports', await mainProcess().client(serialService).list());
                later.propagateValueThroughSeqout();
            })
    }
];
registerActionComponents('Serial Port', serialActions);
