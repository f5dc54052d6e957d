/*
 * Describes one axis to the charts, with the unit's name deciding in each getter where the answer
 * comes from. Limits of voltage and current come from the instrument, the end of the time axis
 * from the list, and the zoom from the list's axes. Apart from the unit, nothing is copied, so
 * later changes of the list show.
 */
import type { Unit } from '../../../base/common/unit.ts';
import { CURRENT_UNIT, TIME_UNIT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import { capitalize } from '../../../base/common/text.ts';
import type { IAxisModel } from '../../../charts/browser/axes/axis-model.ts';
import type { BaseList } from '../model/instrument-list.ts';
import { getMaxCurrent, getMaxVoltage, type ListInstrument } from '../model/list-instrument.ts';

/** The time, voltage or current axis of a list's charts. Its zoom is the list's. */
export class ListAxisModel implements IAxisModel {
    readonly unit: Unit;
    readonly minValue = 0;
    readonly defaultFrom = 0;

    constructor(
        private readonly instrument: ListInstrument,
        private readonly list: BaseList,
        unit: Unit
    ) {
        // The precision is set per instrument, so it must go on a clone; the unit constants are
        // shared. This is also why units are compared by name and not by identity.
        this.unit = unit.clone();
        this.unit.precision = instrument.getDigits(unit);
    }

    get maxValue(): number {
        if (this.unit.name === VOLTAGE_UNIT.name) return getMaxVoltage(this.instrument);
        // An empty list has axes too.
        return this.unit.name === CURRENT_UNIT.name ? getMaxCurrent(this.instrument) : this.list.getMaxTime() || 1;
    }

    /**
     * The default range is the whole axis, from 0 to the maximum.
     */
    get defaultTo(): number {
        return this.maxValue;
    }

    /**
     * A unit that is neither voltage nor current counts as time, as in maxValue.
     */
    private get axis() {
        const { timeAxis, voltageAxis, currentAxis } = this.list.axes;
        if (this.unit.name === VOLTAGE_UNIT.name) return voltageAxis;
        return this.unit.name === CURRENT_UNIT.name ? currentAxis : timeAxis;
    }

    get dynamic() {
        return this.axis.dynamic;
    }

    get fixed() {
        return this.axis.fixed;
    }

    get label(): string {
        return capitalize(this.unit.name);
    }

    /** Time has no line of its own to tell apart. */
    get color(): string {
        return this.unit.name === TIME_UNIT.name ? '#a9b3c0' : this.unit.color;
    }

    get colorInverse(): string {
        return this.unit.name === TIME_UNIT.name ? '#8a94a3' : this.unit.colorInverse;
    }
}
