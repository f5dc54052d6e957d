/*
 * Checks steps against the instrument's limits and returns a message for the first limit broken,
 * or undefined. Voltage comes first, then current, then power.
 */
import { CURRENT_UNIT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import type { TableData } from '../../common/list-data.ts';
import { checkPower, getMaxCurrent, getMaxVoltage, getPowerLimitErrorMessage, type ListInstrument } from '../model/list-instrument.ts';

/** What is wrong with the steps of a list for its instrument. */
export function findLimitError(data: TableData, instrument: ListInstrument): string | undefined {
    // The limits themselves are allowed: with a maximum of 30, a value of 30 passes and 30.1
    // doesn't.
    const [maxVoltage, maxCurrent] = [getMaxVoltage(instrument), getMaxCurrent(instrument)];
    if (data.voltage.some(value => value < 0)) return 'Voltage must be >= 0';
    if (data.voltage.some(value => value > maxVoltage)) return `Voltage must be <= ${VOLTAGE_UNIT.formatValue(maxVoltage, instrument.getDigits(VOLTAGE_UNIT))}`;
    if (data.current.some(value => value < 0)) return 'Current must be >= 0';
    if (data.current.some(value => value > maxCurrent)) return `Current must be <= ${CURRENT_UNIT.formatValue(maxCurrent, instrument.getDigits(CURRENT_UNIT))}`;
    return findPowerLimitError(data, instrument);
}

/**
 * Values are paired by index, so 10 V and 3 A in one step are checked as 30. Current needs a value
 * for each voltage, or the product is NaN.
 */
export const findPowerLimitError = ({ voltage, current }: TableData, instrument: ListInstrument): string | undefined =>
    voltage.some((value, index) => !checkPower(value * current[index]!, instrument)) ? getPowerLimitErrorMessage(instrument) : undefined;
