import { watchInstruments } from '../instruments.ts';

/** The instruments in the trash, by their ids. */
export const deletedInstruments = watchInstruments({ deletedOption: 'only' }).objects;

type ReadCreationDate = (instrumentId: string) => Promise<Date | undefined>;

let read: ReadCreationDate = async () => undefined;

/** The history knows when an instrument was added. */
export const provideCreationDates = (provider: ReadCreationDate): void => void (read = provider);

/** Nothing when it isn't known any more. */
export const readCreationDate: ReadCreationDate = instrumentId => read(instrumentId).catch(() => undefined);
