import { WaveformFormat } from '../../charts/common/samples/waveform-formats.ts';
import { checkMime } from '../../instrument/common/files/file-state.ts';
import { MIME_CSV, MIME_QEL_RAW } from '../../instrument/common/files/file-type.ts';

/** How the bytes of a file are read as samples. It stands in the message of the row. */
export interface WaveformDefinition {
    samplingRate: number;
    format: WaveformFormat;
    /** A key of `UNITS`. */
    unitName: string;
    offset: number;
    scale: number;
    /** Of the samples as they are stored, for the formats of oscilloscopes; of the values for all others. */
    cachedMinValue?: number | null | undefined;
    cachedMaxValue?: number | null | undefined;
    label?: string | undefined;
    /** For a dark ground, and for a light one. */
    color?: string | undefined;
    colorInverse?: string | undefined;
}

const WAVEFORM_TYPES = ['application/qel-binary-list', MIME_QEL_RAW, MIME_CSV];

/** Whether a file's message tells that its bytes are samples. */
export const isWaveformMessage = (message: string): boolean => checkMime(message, WAVEFORM_TYPES);

/** What older records left out of a definition. */
const LEFT_OUT = { samplingRate: 1_000_000, offset: 0, scale: 1 };

/** The definition in a message; without one, the file is taken as its type suggests. */
export function readWaveformDefinition(message: Record<string, any>): WaveformDefinition {
    const { waveformDefinition, fileType } = message;
    if (waveformDefinition) {
        const definition = { unitName: 'unknown', format: WaveformFormat.UNKNOWN, ...LEFT_OUT, ...withoutNothing(waveformDefinition) };
        // Scripts may have worked it out from what an instrument didn't tell.
        if (!(definition.samplingRate > 0 && definition.samplingRate < Infinity)) definition.samplingRate = LEFT_OUT.samplingRate;
        return definition;
    }
    const isCsv = (fileType?.mime ?? fileType) === MIME_CSV;
    return { samplingRate: 1, format: isCsv ? WaveformFormat.CSV_STRING : WaveformFormat.RIGOL_BYTE, unitName: 'unknown', offset: 0, scale: 1 };
}

const withoutNothing = (record: object): Partial<WaveformDefinition> => Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null && value !== undefined));

/** Formats whose smallest and largest sample are kept as they are stored. */
export const isRawFormat = (format: WaveformFormat): boolean => format === WaveformFormat.RIGOL_BYTE || format === WaveformFormat.RIGOL_WORD;
