/*
 * Shows the connection parameters that an instrument has stored as a read-only list of names and
 * values. The component takes the last connection from the instrument, a plain function turns it
 * into rows according to its type, and each row becomes one static property. As an observer, it
 * renders again when the stored parameters are replaced.
 */
import { observer } from 'mobx-react-lite';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { StaticProperty } from '../../../ui/browser/property/static-property.tsx';
import type { ConnectionParameters } from '../../common/connection-parameters.ts';
import type { InstrumentObject } from '../instrument-object.ts';

/**
 * The name is also the React key of the row, so it must be unique within one kind of connection.
 */
type Row = [name: string, value: string];

/**
 * No padding: 1155 becomes "0x483".
 */
const toHex = (id: number) => `0x${id.toString(16)}`;

/** Connection parameters as names and values; none of a kind that this version doesn't know. */
function describeConnectionParameters(parameters: ConnectionParameters): Row[] {
    const { ethernetParameters, serialParameters, usbtmcParameters, visaParameters } = parameters;
    switch (parameters.type) {
        case 'ethernet':
            return [['Interface', 'Ethernet'], ['Server address', ethernetParameters.address], ['Port', String(ethernetParameters.port)]];
        case 'serial':
            // Settings after the baud rate may be absent from a record; the row then shows 8, 1 or
            // "none".
            return [
                ['Interface', 'Serial'],
                ['Port', serialParameters.port],
                ['Baud rate', String(serialParameters.baudRate)],
                ['Data bits', String(serialParameters.dataBits ?? 8)],
                ['Stop bits', String(serialParameters.stopBits ?? 1)],
                ['Parity', serialParameters.parity ?? 'none'],
                ['Flow control', serialParameters.flowControl ?? 'none']
            ];
        case 'usbtmc':
            // An absent or empty serial number adds no row. The cast keeps the pair a tuple, which
            // would otherwise widen to an array of strings.
            return [
                ['Interface', 'USBTMC'],
                ['Vendor ID', toHex(usbtmcParameters.idVendor)],
                ['Product ID', toHex(usbtmcParameters.idProduct)],
                ...(usbtmcParameters.serialNumber ? [['Serial number', usbtmcParameters.serialNumber] as Row] : [])
            ];
        case 'web-simulator':
            return [['Interface', 'WebSimulator']];
        case 'visa':
            return [['Interface', 'VISA'], ['Resource', visaParameters.resource]];
        default:
            return [];
    }
}

/** How the instrument is connected now, or was last. */
export const ConnectionParametersDetails = observer(function ConnectionParametersDetails({ instrument }: { instrument: InstrumentObject }) {
    const { lastConnection } = instrument;
    // An instrument that was never connected has no parameters, so not even an empty list appears.
    if (!lastConnection) return null;
    return (
        <PropertyList>
            {describeConnectionParameters(lastConnection).map(([name, value]) => (
                <StaticProperty key={name} name={name} value={value} />
            ))}
        </PropertyList>
    );
});
