/*
 * Describes what the list code needs of an instrument and derives limits, column formats and the
 * power message from it. The maxima come from the first channel and have defaults, so that callers
 * always get a number to work with.
 */
import type { CsvColumn } from '../../../base/common/csv.ts';
import { CURRENT_UNIT, POWER_UNIT, VOLTAGE_UNIT } from '../../../base/common/units.ts';
import type { HistoryInstrument } from '../../../history/browser/model/history-owner.ts';

/** What lists ask of their instrument. */
export type ListInstrument = Pick<
    HistoryInstrument,
    | 'id'
    | 'firstChannel'
    | 'getDigits'
    | 'listsMaxPointsProperty'
    | 'listsMinDwellProperty'
    | 'listsMaxDwellProperty'
    | 'listsDwellDigitsProperty'
    | 'listsVoltageDigitsProperty'
    | 'listsCurrentDigitsProperty'
>;

/**
 * `||` rather than `??` makes a maximum of 0 count as unknown too, so both 0 and a missing channel
 * give 40.
 */
export const getMaxVoltage = ({ firstChannel }: ListInstrument): number => firstChannel?.maxVoltage || 40;
export const getMaxCurrent = ({ firstChannel }: ListInstrument): number => firstChannel?.maxCurrent || 5;
/**
 * The default serves only the text of the message: `checkPower` lets any power pass when the
 * channel tells no maximum.
 */
const getMaxPower = ({ firstChannel }: ListInstrument): number => firstChannel?.maxPower || 200;

/** How the columns stand in files, in their order. */
export const getCsvDataColumnDefinitions = (instrument: ListInstrument): CsvColumn[] => [
    { id: 'dwell', digits: instrument.listsDwellDigitsProperty },
    { id: 'voltage', digits: instrument.listsVoltageDigitsProperty },
    { id: 'current', digits: instrument.listsCurrentDigitsProperty }
];

/** Only a limit that the instrument has told is one. */
export const checkPower = (power: number, { firstChannel }: ListInstrument): boolean => !firstChannel?.maxPower || power <= firstChannel.maxPower;

/**
 * The limit is shown with the finer of the two resolutions: 3 digits for voltage and 4 for current
 * give 4.
 */
export function getPowerLimitErrorMessage(instrument: ListInstrument): string {
    const digits = Math.max(instrument.getDigits(VOLTAGE_UNIT), instrument.getDigits(CURRENT_UNIT));
    return `Power limit of ${POWER_UNIT.formatValue(getMaxPower(instrument), digits)} exceeded`;
}
