import { lighten } from '../../../base/common/colors.ts';
import type { DlogDescription, DlogYAxis } from '../../common/dlog/decode-dlog.ts';
import { dlogUnitToBrivonUnit } from '../../common/dlog/dlog-units.ts';

/** A column of a data log, as charts show it. */
export interface DlogChannel {
    /** Its place in the file. */
    column: number;
    yAxis: DlogYAxis;
    /** For a dark ground, and for a light one. */
    color: string;
    colorInverse: string;
}

/** Lines of one chart are told apart by these. */
const COLORS = ['#4470ee', '#c28400', '#cc3b76', '#1a9fb8', '#4c8c2b', '#8a5bd6', '#b4552d', '#5a6576'];

const isSameRange = (a: DlogYAxis['range'], b: DlogYAxis['range']): boolean => a?.min === b?.min && a?.max === b?.max;

/** Columns of the same unit and range share a chart. */
export function groupChannels({ yAxes }: Pick<DlogDescription, 'yAxes'>): DlogChannel[][] {
    const groups: { column: number; yAxis: DlogYAxis }[][] = [];
    for (const [column, yAxis] of yAxes.entries()) {
        const fits = groups.find(([first]) => first!.yAxis.dlogUnit === yAxis.dlogUnit && isSameRange(first!.yAxis.range, yAxis.range));
        if (fits) fits.push({ column, yAxis });
        else groups.push([{ column, yAxis }]);
    }
    return groups.map(group => group.map((channel, index) => ({ ...channel, ...colorsOf(channel.yAxis, index, group.length) })));
}

/** A line that is alone has the colour of its unit. */
function colorsOf({ color, colorInverse, dlogUnit }: DlogYAxis, index: number, count: number): { color: string; colorInverse: string } {
    const unit = dlogUnitToBrivonUnit(dlogUnit);
    const own = COLORS[index % COLORS.length]!;
    const usual = count > 1 ? { color: lighten(own), colorInverse: own } : unit;
    return { color: color ?? usual.color, colorInverse: colorInverse ?? usual.colorInverse };
}
