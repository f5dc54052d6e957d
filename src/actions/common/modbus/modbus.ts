/*
 * Lets a flow read or write the coils and registers of a Modbus device. The chosen command is
 * stored as text, built into the flow as one byte, and read back from there when the component
 * runs; its number decides which properties are evaluated, which request is made and whether there
 * is an output for values. A run first checks its inputs and builds the request, then waits for
 * askModbus and passes the result on. The kind of connection decides the framing, so the requests
 * themselves are the same for serial lines and the network.
 */
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentOutput, dataOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { TCPSocket } from '../network/tcp-socket.ts';
import { readNumber } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { SerialConnection } from '../serial/serial-connection.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { askModbus } from './modbus-client.ts';
import { rtuFraming, tcpFraming } from './modbus-framing.ts';
import {
    makeReadRequest,
    makeWriteCoilRequest,
    makeWriteCoilsRequest,
    makeWriteRegisterRequest,
    makeWriteRegistersRequest,
    READ_INPUT_REGISTERS,
    WRITE_MULTIPLE_COILS,
    WRITE_MULTIPLE_REGISTERS,
    WRITE_SINGLE_COIL,
    WRITE_SINGLE_REGISTER
} from './modbus-messages.ts';

/**
 * The id is what a component stores, and its number is the function code: '15' becomes 15. The
 * label has a fixed form, two words of numbers before the name, on which the label of the
 * component relies.
 */
const COMMANDS = [
    { id: '01', label: '01 (0x01) Read Coils' },
    { id: '02', label: '02 (0x02) Read Discrete Inputs' },
    { id: '03', label: '03 (0x03) Read Holding Registers' },
    { id: '04', label: '04 (0x04) Read Input Registers' },
    { id: '05', label: '05 (0x05) Write Single Coil' },
    { id: '06', label: '06 (0x06) Write Single Register' },
    { id: '15', label: '15 (0x0F) Write Multiple Coils' },
    { id: '16', label: '16 (0x10) Write Multiple Registers' }
];

/**
 * A property is disabled unless one of these commands is chosen. Without a command nothing
 * matches, so it is disabled then too.
 */
const inOnly = (...commands: string[]) => ({ propertyGridGroup: 'specific', disabled: ({ command }: { command?: string }) => !commands.includes(command ?? '') });
/**
 * The reverse: disabled for these commands, and therefore enabled as long as no command is chosen.
 */
const notIn = (...commands: string[]) => ({ propertyGridGroup: 'specific', disabled: ({ command }: { command?: string }) => commands.includes(command ?? '') });

/** Asks a device on a serial line or in the network, or sets something there. */
export class ModbusActionComponent extends StepActionComponent {
    declare connection: string;
    declare serverAddress: string;
    declare command?: string;
    declare registerAddress: string;
    declare startingRegisterAddress: string;
    declare quantityOfRegisters: string;
    declare coilValue: string;
    declare registerValue: string;
    declare coilValues: string;
    declare registerValues: string;
    declare timeout: string;

    override getOutputs(): ComponentOutput[] {
        // Counts on the inherited outputs starting with that of the sequence, which has to stay
        // first; the values go right behind it.
        const [sequence, ...others] = super.getOutputs();
        const code = Number(this.command);
        // Codes 1 and 2 read bits and give booleans, 3 and 4 read registers and give integers.
        // Without a command the number is NaN, which fails both comparisons, so there is no such
        // output. The name must be the one under which the execution below propagates.
        const values = code >= 1 && code <= READ_INPUT_REGISTERS ? [dataOutput('values', code <= 2 ? 'array:boolean' : 'array:integer')] : [];
        return [sequence!, ...values, ...others];
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // The execution reads this byte back as parameter 0. NaN, from a command that isn't set,
        // becomes 0, which stands for no command.
        writer.writeUint8(Number(this.command) || 0);
    }

    static override classInfo: ClassInfo<ModbusActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        properties: [
            makeExpressionProperty({ name: 'connection', propertyGridGroup: 'specific' }, 'any'),
            makeExpressionProperty({ name: 'serverAddress', propertyGridGroup: 'specific' }, 'integer'),
            { name: 'command', type: PropertyType.Enum, enumItems: COMMANDS, propertyGridGroup: 'specific' },
            makeExpressionProperty({ name: 'registerAddress', ...inOnly('05', '06') }, 'integer'),
            makeExpressionProperty({ name: 'startingRegisterAddress', ...notIn('05', '06') }, 'integer'),
            makeExpressionProperty({ name: 'quantityOfRegisters', ...notIn('05', '06', '15', '16') }, 'integer'),
            makeExpressionProperty({ name: 'coilValue', ...inOnly('05') }, 'boolean'),
            makeExpressionProperty({ name: 'registerValue', ...inOnly('06') }, 'integer'),
            makeExpressionProperty({ name: 'coilValues', ...inOnly('15') }, 'array:boolean'),
            makeExpressionProperty({ name: 'registerValues', ...inOnly('16') }, 'array:integer'),
            makeExpressionProperty({ name: 'timeout', displayName: 'Timeout (ms)', propertyGridGroup: 'specific' }, 'integer')
        ],
        label: ({ command }) => {
            const label = COMMANDS.find(({ id }) => id === command)?.label;
            // Drops the two words of numbers: '03 (0x03) Read Holding Registers' is shown as
            // 'Modbus - Read Holding Registers'.
            return label ? `Modbus - ${label.split(' ').slice(2).join(' ')}` : 'Modbus';
        },
        icon: 'material:memory',
        componentPaletteGroupName: 'Instrument',
        componentPaletteLabel: 'Modbus',
        componentHeaderColor: '#D0FDA2'
    });
}
registerClass('ModbusActionComponent', ModbusActionComponent);

function makeRequest(context: ComponentExecution, code: number): Uint8Array {
    // These are functions so that only the properties which the command uses are evaluated. A bad
    // expression left in a disabled property then can't stop a run.
    const start = () => readNumber(context, 'startingRegisterAddress', 'invalid Starting register address');
    const address = () => readNumber(context, 'registerAddress', 'invalid Register address');
    const list = (name: string, message: string) => {
        const values: unknown = context.evalProperty(name);
        // Makes sure of the list alone. Its length, and for registers the range of each value, are
        // checked where the request is made.
        if (!Array.isArray(values)) throw new Error(message);
        return values;
    };
    switch (code) {
        case WRITE_SINGLE_COIL: {
            const [register, value] = [address(), context.evalProperty('coilValue') as unknown];
            // Numbers are refused rather than converted, so 1 doesn't pass for true.
            if (typeof value !== 'boolean') throw new Error('invalid Coil value');
            return makeWriteCoilRequest(register, value);
        }
        case WRITE_SINGLE_REGISTER:
            return makeWriteRegisterRequest(address(), readNumber(context, 'registerValue', 'invalid Register value'));
        case WRITE_MULTIPLE_COILS:
            return makeWriteCoilsRequest(start(), list('coilValues', 'invalid Coil values'));
        case WRITE_MULTIPLE_REGISTERS:
            return makeWriteRegistersRequest(start(), list('registerValues', 'invalid Register values'));
        // Left for the reading codes 1 to 4, which differ only in the code and in the largest
        // quantity. Code 0 doesn't get here, because the execution returns before.
        default:
            return makeReadRequest(code, start(), readNumber(context, 'quantityOfRegisters', 'invalid Quantity of registers'));
    }
}

/**
 * Picks the framing that belongs to the kind of connection: device number and checksum on serial
 * lines, a numbered header over TCP. A connection that is of the right class but not open ends in
 * the same error as a value of another kind.
 */
function findLine(connection: unknown) {
    if (connection instanceof SerialConnection && connection.isConnected) return { line: connection, framing: rtuFraming };
    if (connection instanceof TCPSocket && connection.isHeld) return { line: connection, framing: tcpFraming };
    throw new Error('failed to create Modbus client');
}

// The inputs are evaluated and checked at once, and only the exchange with the device is put off.
// A wrong input therefore throws before anything is sent.
registerExecution(ModbusActionComponent, context => {
    const connection: unknown = context.evalProperty('connection');
    if (!connection) throw new Error('modbus invalid Connection');
    const unit: unknown = context.evalProperty('serverAddress');
    if (!Number.isInteger(unit) || (unit as number) < 1 || (unit as number) > 255) throw new Error('invalid Server address');
    const code = context.getUint8Param(0);
    const timeout: unknown = context.evalProperty('timeout');
    // Written as a negation so that NaN is refused as well; `timeout <= 0` would let it through.
    if (typeof timeout !== 'number' || !(timeout > 0)) throw new Error('invalid Timeout');
    const { line, framing } = findLine(connection);
    // No command is chosen, so nothing is asked. The connection, address and timeout have been
    // checked by then all the same.
    if (code === 0) return;
    // The bytes are fixed here, before the wait. askModbus may hold the request back behind others
    // on the same line, and variables that change meanwhile no longer affect it.
    const message = makeRequest(context, code);
    runLater(context, async later => {
        // Rejects on silence, a lost connection or an exception from the device, and then neither
        // of the outputs below is reached.
        const values = await askModbus(line, framing, { unit: unit as number, message, timeout });
        // The values go out before the sequence, so that what follows in the flow finds them in
        // place. The condition matches that of getOutputs; for writing, the list is empty and
        // there is no output to take it.
        if (code <= READ_INPUT_REGISTERS) later.propagateValue('values', values);
        later.propagateValueThroughSeqout();
    });
});
