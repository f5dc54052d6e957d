/** What stands on the memory card from the beginning: a recording of both outputs, a waveform and a document. */
export function makeRecordings(): Record<string, Buffer> {
    return { '/Recordings/outputs.dlog': makeDataLog(), '/Recordings/ripple.csv': makeWaveform(), '/Recordings/report.pdf': makeDocument() };
}

/**
 * 6000 rows at 0.1 s make the ten minutes named in the log's title.
 */
const ROWS = 6000;
const STEP = 0.1;
const [VOLT, AMPERE] = [1, 3];

/** A repeatable unrest between -1 and 1. */
const unrest = (row: number): number => ((row * 7919) % 2001) / 1000 - 1;

/** By time in seconds. */
const COLUMNS: { unit: number; channel: number; max: number; valueAt: (time: number) => number }[] = [
    { unit: VOLT, channel: 1, max: 20, valueAt: time => (time > 210 && time < 430 ? 11.75 : 12) },
    { unit: AMPERE, channel: 1, max: 2, valueAt: time => (time > 210 && time < 430 ? 1.4 : 0.55) },
    { unit: VOLT, channel: 2, max: 20, valueAt: time => (time < 90 ? 0 : time < 360 ? 5 : 3.3) },
    { unit: AMPERE, channel: 2, max: 2, valueAt: time => (time < 90 ? 0 : 0.05 + 0.04 * Math.sin(time / 20)) }
];

/**
 * Writes a head of 16 bytes, then tagged fields that describe the columns, then the readings row
 * by row. Numbers of more than one byte are little-endian throughout.
 */
function makeDataLog(): Buffer {
    const byte = (value: number) => Buffer.from([value]);
    const float = (value: number) => {
        const bytes = Buffer.alloc(4);
        bytes.writeFloatLE(value);
        return bytes;
    };
    const field = (id: number, ...content: Buffer[]) => {
        const head = Buffer.alloc(3);
        // The length counts the three head bytes too, so a reader can jump from field to field. A
        // field with one float has length 7, and the title with its 28 characters has 31.
        head.writeUInt16LE(Buffer.concat(content).length + head.length);
        head[2] = id;
        return Buffer.concat([head, ...content]);
    };
    const fields = Buffer.concat([
        field(1, Buffer.from('Both outputs for ten minutes')),
        field(11, float(STEP)),
        ...COLUMNS.flatMap(({ unit, channel, max }, index) => {
            // Columns are numbered from 1 in the file, in the order of COLUMNS. The rows below
            // must keep that order.
            const column = byte(index + 1);
            return [field(30, column, byte(unit)), field(32, column, float(0)), field(33, column, float(max)), field(35, column, byte(channel))];
        })
    ]);
    const head = Buffer.alloc(16);
    head.write('QEL-DLOG');
    head.writeUInt16LE(2, 8);
    // Tells where the readings begin: 16 bytes of head and 142 of fields give 158. It has to be
    // computed after the fields are complete.
    head.writeUInt32LE(head.length + fields.length, 12);
    // Each row holds four floats, 16 bytes. The unrest is a thousandth of the column's maximum, at
    // most 0.02 V or 0.002 A, and adding the column number keeps the columns from wavering in
    // step.
    const rows = Array.from({ length: ROWS }, (_, row) => COLUMNS.map(({ valueAt, max }, column) => float(valueAt(row * STEP) + 0.001 * max * unrest(row + column))));
    return Buffer.concat([head, fields, ...rows.flat()]);
}

/** The ripple of an output, a number a line. */
function makeWaveform(): Buffer {
    // The sine repeats every 1000 samples, so the file holds five periods.
    const samples = Array.from({ length: 5000 }, (_, i) => (0.05 * Math.sin((2 * Math.PI * i) / 1000) + 0.005 * unrest(i)).toFixed(6));
    return Buffer.from(`${samples.join('\n')}\n`);
}

function makeDocument(): Buffer {
    const text = 'BT /F1 28 Tf 60 760 Td (Test report) Tj /F1 14 Tf 0 -40 Td (Both outputs are within their limits.) Tj ET';
    // An object's number is its position plus 1, and the references such as "2 0 R" rely on it.
    // Inserting one in the middle shifts them.
    const objects = [
        '<< /Type /Catalog /Pages 2 0 R >>',
        '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
        '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
        '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>'
    ];
    let document = '%PDF-1.4\n';
    const places = objects.map((object, index) => {
        // Taken before the object is appended, so it is the offset of its first byte; the first
        // one is 9, right after the header line. Characters count as bytes here, so the text must
        // stay ASCII.
        const place = document.length;
        document += `${index + 1} 0 obj\n${object}\nendobj\n`;
        // Cross-reference entries must be exactly 20 bytes long, which is why a blank stands
        // before the line feed.
        return `${String(place).padStart(10, '0')} 00000 n \n`;
    });
    const index = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
    // The table is kept out of the document variable until here, so its length is still the offset
    // where the table starts.
    return Buffer.from(`${document}${index}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${document.length}\n%%EOF\n`);
}
