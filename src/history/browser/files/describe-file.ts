import { SAMPLING_RATE_UNIT } from '../../../base/common/units.ts';

const PREAMBLE = ', Preamble:';

/** What a script said of samples, in paragraphs: its own words, and the preamble of the instrument. */
export function describeFile(description: string): string[] {
    const mark = description.indexOf(PREAMBLE);
    if (mark < 0) return [description];
    const preamble = description.slice(mark + 2).replaceAll(',', ', ');
    return [description.slice(0, mark).replace(/^(.*Sampling rate: )(.*)$/m, (line, start: string, rate: string) => (isNaN(parseFloat(rate)) ? line : start + writeRate(rate))), preamble];
}

const writeRate = (text: string): string => SAMPLING_RATE_UNIT.formatValue(Math.round(parseFloat(text)), undefined, ' ');
