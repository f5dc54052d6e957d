/*
 * Gives the charts their axes: one model for the values of a waveform and one for the time of a
 * whole item. Both hold a reference to what they describe and compute ranges, labels and colours
 * at each read, so they follow an item that grows. Only the zoom states, and the controller set on
 * the time axis, are kept in the models themselves.
 */
import { hslToRgb, rgbToHsl } from '../../../base/common/color-models.ts';
import { getColorRGB, rgbToHexString } from '../../../base/common/colors.ts';
import type { Unit } from '../../../base/common/unit.ts';
import { UNITS, UNKNOWN_UNIT } from '../../../base/common/units.ts';
import { capitalize } from '../../../base/common/text.ts';
import { type IAxisModel, newDynamicZoom, newFixedZoom } from '../../../charts/browser/axes/axis-model.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { WaveformDefinition } from '../../common/waveform-definition.ts';

/** What is shown above and below the values, of their range. */
const CONF_RANGE_OVERFLOW_PERCENT = 5;

/** A waveform as its value axis sees it. */
interface ShownWaveform {
    readonly waveformDefinition: WaveformDefinition;
    readonly range: { min: number; max: number };
    readonly yDivision: { offset: number; scale: number } | undefined;
}

/** How a chart of several waveforms shows one of them. */
export interface WaveformLink {
    id: string;
    label?: string | undefined;
    color?: string | undefined;
    colorInverse?: string | undefined;
}

const DARKER = 0.15;

function darken(color: string): string {
    const { r, g, b } = getColorRGB(color);
    const { h, s, l } = rgbToHsl(r, g, b);
    // Stops at black: a lightness of 0.5 becomes 0.35, and 0.1 becomes 0 rather than -0.05.
    const darker = hslToRgb(h, s, Math.max(l - DARKER, 0));
    return rgbToHexString(darker.r, darker.g, darker.b);
}

/** The axis of a waveform's values. What a link says counts before what the waveform says of itself. */
export class WaveformAxisModel implements IAxisModel {
    readonly dynamic = newDynamicZoom();
    readonly fixed = newFixedZoom();

    constructor(
        private readonly waveform: ShownWaveform,
        private readonly link?: WaveformLink
    ) {}

    private get definition(): WaveformDefinition {
        return this.waveform.waveformDefinition;
    }

    get unit(): Unit {
        // A unit name that isn't in the table still gives an axis, with the unknown unit.
        return UNITS[this.definition.unitName] ?? UNKNOWN_UNIT;
    }

    get minValue(): number {
        return this.waveform.range.min - this.margin;
    }

    get maxValue(): number {
        return this.waveform.range.max + this.margin;
    }

    private get margin(): number {
        const { min, max } = this.waveform.range;
        // For values from 0 to 10 this is 0.5, so the axis runs from -0.5 to 10.5. If all values
        // are equal it is 0, and both ends of the axis fall together.
        return ((max - min) * CONF_RANGE_OVERFLOW_PERCENT) / 100;
    }

    get defaultFrom(): number {
        return this.minValue;
    }

    get defaultTo(): number {
        return this.maxValue;
    }

    get defaultSubdivisionOffset(): number | undefined {
        return this.waveform.yDivision?.offset;
    }

    get defaultSubdivisionScale(): number | undefined {
        return this.waveform.yDivision?.scale;
    }

    get label(): string {
        // An empty label counts as none, so the next source is tried, down to the name of the
        // unit.
        return this.link?.label || this.definition.label || capitalize(this.unit.name);
    }

    get color(): string {
        return this.ownColor || this.unit.color;
    }

    get colorInverse(): string {
        // An inverse colour that was set explicitly wins, the link's before the waveform's.
        // Otherwise it is derived from the own colour, so the two belong together; the unit's
        // inverse is used only where the unit's colour is.
        return this.link?.colorInverse || this.definition.colorInverse || (this.ownColor ? darken(this.ownColor) : this.unit.colorInverse);
    }

    private get ownColor(): string | undefined {
        return this.link?.color || this.definition.color;
    }
}

/** A chart item as its time axis sees it. */
interface ShownTime {
    readonly length: number;
    readonly samplingRate: number;
    readonly xAxisUnit: Unit;
    readonly xAxisLabel?: string | undefined;
    /** What a major division of fixed lines stands for at first. */
    readonly xDivision?: number | undefined;
}

export class WaveformTimeAxisModel implements IAxisModel {
    readonly dynamic = newDynamicZoom();
    readonly fixed = newFixedZoom();
    readonly color = '#eee';
    readonly colorInverse = '#333';
    readonly minValue = 0;
    readonly defaultFrom = 0;
    /** Its width decides how much one sample per pixel is. */
    chartsController: ChartsController | undefined;

    constructor(
        private readonly item: ShownTime,
        readonly semiLogarithmic?: { a: number; b: number }
    ) {}

    get unit(): Unit {
        return this.item.xAxisUnit;
    }

    get maxValue(): number {
        // The first sample stands at 0, so 1001 samples at 1000 per second end at 1. The lower
        // bound keeps an empty item at 0 instead of a negative time.
        return Math.max(this.item.length - 1, 0) / this.item.samplingRate;
    }

    get defaultTo(): number {
        // One sample per pixel: a chart 800 wide at 1000 samples per second shows 0.8 s at first.
        // Until a controller is set the width counts as 1. A semi-logarithmic axis starts with its
        // whole range.
        return this.semiLogarithmic ? this.maxValue : (this.chartsController?.chartWidth ?? 1) / this.item.samplingRate;
    }

    get defaultSubdivisionOffset(): number | undefined {
        // Fixed lines are counted from 0 where the item has a division; otherwise both defaults
        // stay undefined.
        return this.item.xDivision === undefined ? undefined : 0;
    }

    get defaultSubdivisionScale(): number | undefined {
        return this.item.xDivision;
    }

    get label(): string {
        return this.item.xAxisLabel ?? '';
    }
}
