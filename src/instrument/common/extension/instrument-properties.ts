import * as v from 'valibot';

// Extensions come from others, and users type these properties by hand: what isn't as it should be counts as missing.
const optional = <Schema extends v.GenericSchema>(schema: Schema) => v.fallback(v.optional(schema), undefined);

const flag = optional(v.boolean());
const text = optional(v.string());
/** Some write numbers in quotes. */
const number = optional(v.pipe(v.union([v.number(), v.pipe(v.string(), v.regex(/\d/), v.transform(Number))]), v.finite()));
/** Scripts can read all that there is. */
const group = <Fields extends v.ObjectEntries>(fields: Fields) => optional(v.looseObject(fields));

const schema = v.looseObject({
    connection: group({
        ethernet: group({ port: number }),
        serial: group({
            baudRates: optional(v.array(v.number())),
            defaultBaudRate: number,
            defaultDataBits: number,
            defaultStopBits: number,
            defaultParity: text,
            defaultFlowControl: text
        }),
        /** Numbers, or texts such as "0x0483". */
        usbtmc: group({ idVendor: optional(v.union([v.number(), v.string()])), idProduct: optional(v.union([v.number(), v.string()])) }),
        /** A page of the extension that behaves like the instrument. */
        webSimulator: optional(v.looseObject({ src: v.string(), width: number, height: number }))
    }),
    /** The limits of each output, in volt, ampere and watt. */
    channels: optional(v.array(v.looseObject({ maxVoltage: number, maxCurrent: number, maxPower: number }))),
    commandLineEnding: text,
    /** How files are sent to the instrument. */
    fileDownload: group({
        shortFileName: flag,
        startCommand: text,
        fileSizeCommand: text,
        sendChunkCommand: text,
        finishCommand: text,
        abortCommand: text,
        chunkSize: number,
        favoriteDestinationPaths: optional(v.array(v.object({ ext: v.string(), path: v.string() })))
    }),
    /** The limits of lists of dwell, voltage and current. */
    lists: group({ maxPoints: number, minDwell: number, maxDwell: number, dwellDigits: number, voltageDigits: number, currentDigits: number })
});

/** What an extension tells about its kind of instrument. All of it may be absent. */
export type InstrumentProperties = v.InferOutput<typeof schema>;

export const readInstrumentProperties = (properties: unknown): InstrumentProperties => v.parse(v.fallback(schema, {}), properties);

const dashboardsSchema = optional(v.array(v.fallback(v.object({ title: v.string(), icon: text }), { title: 'Dashboard' })));

/** Each stands for a file by its place. */
export const readDashboards = (dashboards: unknown): { title: string; icon?: string | undefined }[] | undefined => v.parse(dashboardsSchema, dashboards);

/** The file of a package that holds one of its dashboards, by its place among them. */
export const getDashboardFile = (index: number): string => `d${index}.qel-project`;
