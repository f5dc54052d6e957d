import type { ReactNode } from 'react';
import type { InstrumentsStore } from './instruments-store.ts';

type Addition = (store: InstrumentsStore) => ReactNode;

export const toolbarAdditions: Addition[] = [];

/** Lets features of the application add buttons for what they do with all instruments. */
export const addToInstrumentsToolbar = (addition: Addition): void => void toolbarAdditions.push(addition);
