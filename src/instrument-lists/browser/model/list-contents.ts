/*
 * Makes the data that new lists start with, and turns lists of either type into the steps of a
 * table. New envelopes take their levels from the maxima of the instrument, and existing ones are
 * sampled within its dwell limits.
 */
import type { EnvelopeData, EnvelopePoint, ListType, TableData } from '../../common/list-data.ts';
import { sampleEnvelope } from '../../common/sample-envelope.ts';
import { type BaseList, createEmptyTableListData, EnvelopeList, TableList } from './instrument-list.ts';
import { getMaxCurrent, getMaxVoltage, type ListInstrument } from './list-instrument.ts';

/** A level line at half of what the instrument gives. */
export const createEmptyCurve = (maxValue: number, duration: number): EnvelopePoint[] => [
    { time: 0, value: maxValue / 2 },
    { time: duration, value: maxValue / 2 }
];

type EnvelopeSize = Pick<EnvelopeData, 'duration' | 'numSamples'>;

/**
 * An instrument that tells no maxima counts as 40 and 5, so its curves start level at 20 and 2.5.
 */
export const createEmptyEnvelopeListData = ({ duration, numSamples }: EnvelopeSize, instrument: ListInstrument): EnvelopeData => ({
    duration,
    numSamples,
    voltage: createEmptyCurve(getMaxVoltage(instrument), duration),
    current: createEmptyCurve(getMaxCurrent(instrument), duration)
});

export const createEmptyListData = (type: ListType, size: EnvelopeSize, instrument: ListInstrument): TableData | EnvelopeData =>
    type === 'table' ? createEmptyTableListData() : createEmptyEnvelopeListData(size, instrument);

/** The steps of any list, as instruments and files take them. */
export function getTableListData(list: BaseList, instrument: ListInstrument): TableData {
    // This is the list's own data and no copy, so callers mustn't change it in place.
    if (list instanceof TableList) return list.data;
    if (list instanceof EnvelopeList) return sampleFor(instrument, list.data);
    throw new Error('UNKNOWN LIST TYPE');
}

/**
 * Passes the dwell limits on under the names that `sampleEnvelope` knows. The values aren't
 * rounded here; `sendList` does that for each column.
 */
export const sampleFor = (instrument: ListInstrument, envelope: EnvelopeData): TableData =>
    sampleEnvelope(envelope, { minDwell: instrument.listsMinDwellProperty, maxDwell: instrument.listsMaxDwellProperty });
