/*
 * Fills in complete connection parameters for tests, by default Ethernet on this machine; a given
 * field replaces the whole default, nested objects included.
 */
import type { ConnectionParameters } from '../../common/connection-parameters.ts';

export function parametersOf(parameters: Partial<ConnectionParameters>): ConnectionParameters {
    return {
        type: 'ethernet',
        ethernetParameters: { address: '127.0.0.1', port: 5025 },
        serialParameters: { port: '', baudRate: 9600 },
        usbtmcParameters: { idVendor: 0, idProduct: 0 },
        visaParameters: { resource: '' },
        webSimulatorParameters: { id: '' },
        ...parameters
    };
}
