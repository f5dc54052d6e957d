import { providedFunction } from '../../../base/common/provided.ts';
import { watchInstruments } from '../instruments.ts';

/** The instruments in the trash, by their ids. */
export const deletedInstruments = watchInstruments({ deletedOption: 'only' }).objects;

/** When an instrument was added, which the history knows; nothing when it isn't known any more. */
export const [readCreationDate, provideCreationDates] = providedFunction<(instrumentId: string) => Promise<Date | undefined>>(async () => undefined);
