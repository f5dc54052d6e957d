/** How samples are stored. The codes stand in rows of the history and never change their meaning. */
export const WaveformFormat = {
    UNKNOWN: 0,
    FLOATS_32BIT: 1,
    RIGOL_BYTE: 2,
    RIGOL_WORD: 3,
    CSV_STRING: 4,
    /** One column of a data-log file. */
    QEL_DLOG: 5,
    QEL_DLOG_LOGARITHMIC: 6,
    NUMBER_ARRAY: 7,
    FLOATS_64BIT: 8
} as const;

export type WaveformFormat = (typeof WaveformFormat)[keyof typeof WaveformFormat];

/** The formats that a user can choose, in the order of the list, and the texts by which flows name them. */
export const FORMAT_CHOICES: readonly { format: WaveformFormat; label: string; flowName?: string }[] = [
    { format: WaveformFormat.UNKNOWN, label: 'Unknown' },
    { format: WaveformFormat.FLOATS_32BIT, label: '32-bit float', flowName: 'float' },
    { format: WaveformFormat.FLOATS_64BIT, label: '64-bit float', flowName: 'double' },
    { format: WaveformFormat.RIGOL_BYTE, label: 'Byte (Rigol)', flowName: 'rigol-byte' },
    { format: WaveformFormat.RIGOL_WORD, label: 'Word (Rigol)', flowName: 'rigol-word' },
    { format: WaveformFormat.CSV_STRING, label: 'CSV', flowName: 'csv' }
];

/** What scripts can say of samples that they have, with the numbers that they use for it. */
export const FORMAT_NUMBERS = FORMAT_CHOICES.toSorted((a, b) => a.format - b.format)
    .map(({ format, label }) => `${format} = ${label}`)
    .join(', ');

/** The type of a column of a data log. Numbers are widths in bits; "BE" has the high byte first. */
export const DataType = {
    DATA_TYPE_BIT: 0,
    DATA_TYPE_INT8: 1,
    DATA_TYPE_UINT8: 2,
    DATA_TYPE_INT16: 3,
    DATA_TYPE_INT16_BE: 4,
    DATA_TYPE_UINT16: 5,
    DATA_TYPE_UINT16_BE: 6,
    DATA_TYPE_INT24: 7,
    DATA_TYPE_INT24_BE: 8,
    DATA_TYPE_UINT24: 9,
    DATA_TYPE_UINT24_BE: 10,
    DATA_TYPE_INT32: 11,
    DATA_TYPE_INT32_BE: 12,
    DATA_TYPE_UINT32: 13,
    DATA_TYPE_UINT32_BE: 14,
    DATA_TYPE_INT64: 15,
    DATA_TYPE_INT64_BE: 16,
    DATA_TYPE_UINT64: 17,
    DATA_TYPE_UINT64_BE: 18,
    DATA_TYPE_FLOAT: 19,
    DATA_TYPE_FLOAT_BE: 20,
    DATA_TYPE_DOUBLE: 21,
    DATA_TYPE_DOUBLE_BE: 22
} as const;

export type DataType = (typeof DataType)[keyof typeof DataType];
