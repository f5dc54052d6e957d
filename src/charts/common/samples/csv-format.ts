/** How numbers stand in CSV files of a locale. */
export interface CsvFormat {
    separator: string;
    /** With the digits that it takes to read the same number again, and without an exponent. */
    write(value: number): string;
}

/** Between numbers with a decimal comma stand semicolons. */
export function csvFormat(locale: string): CsvFormat {
    const hasComma = (0.1).toLocaleString(locale).includes(',');
    return { separator: hasComma ? ';' : ',', write: value => (hasComma ? writePlainly(value).replace('.', ',') : writePlainly(value)) };
}

const withoutExponent = new Intl.NumberFormat('en', { useGrouping: false, maximumSignificantDigits: 17 });

function writePlainly(value: number): string {
    const text = String(value);
    return text.includes('e') ? withoutExponent.format(value) : text;
}
