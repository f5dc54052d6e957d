import * as v from 'valibot';

/** How an instrument is reached. Every record carries all groups; the one that `type` names is used. */
export const connectionParametersSchema = v.object({
    type: v.picklist(['ethernet', 'serial', 'usbtmc', 'visa', 'web-simulator']),
    ethernetParameters: v.object({ address: v.string(), port: v.number() }),
    serialParameters: v.object({
        port: v.string(),
        baudRate: v.number(),
        dataBits: v.optional(v.number()),
        stopBits: v.optional(v.number()),
        parity: v.optional(v.string()),
        flowControl: v.optional(v.string())
    }),
    /** The serial number tells apart those that are alike. */
    usbtmcParameters: v.object({ idVendor: v.number(), idProduct: v.number(), serialNumber: v.optional(v.string()) }),
    visaParameters: v.object({ resource: v.string() }),
    webSimulatorParameters: v.object({ id: v.string() }),
    /** How long a query waits for its answer, in milliseconds. */
    timeout: v.optional(v.number()),
    /** The least time between two writes, in milliseconds. */
    delay: v.optional(v.number())
});

export type ConnectionParameters = v.InferOutput<typeof connectionParametersSchema>;
export type ConnectionType = ConnectionParameters['type'];

/** Old records lack some of the groups, and have texts for numbers. */
const number = v.union([v.number(), v.string()]);
const storedSchema = v.looseObject({
    type: connectionParametersSchema.entries.type,
    ethernetParameters: v.looseObject({ address: v.string(), port: number }),
    serialParameters: v.optional(v.looseObject({ port: v.string(), baudRate: number })),
    usbtmcParameters: v.optional(v.looseObject({ idVendor: v.number(), idProduct: v.number() })),
    visaParameters: v.optional(v.looseObject({ resource: v.string() })),
    webSimulatorParameters: v.optional(v.looseObject({ id: v.string() }))
});

/** Whether somebody could connect with what was stored. */
export const areConnectionParameters = (stored: unknown): stored is ConnectionParameters => v.is(storedSchema, stored);

export const DEFAULT_TIMEOUT = 60_000;
export const DEFAULT_DELAY = 0;

/** Parameters in a few words, such as "192.168.1.20:5025" or "COM3:115200". */
export function getConnectionParametersInfo(parameters: ConnectionParameters | undefined): string {
    if (!parameters) return '';
    const { ethernetParameters, serialParameters } = parameters;
    switch (parameters.type) {
        case 'ethernet':
            return `${ethernetParameters.address}:${ethernetParameters.port}`;
        case 'serial':
            return `${serialParameters.port}:${serialParameters.baudRate}`;
        case 'usbtmc':
            return 'USBTMC';
        case 'web-simulator':
            return 'WebSimulator';
        case 'visa':
            return 'VISA';
    }
}
