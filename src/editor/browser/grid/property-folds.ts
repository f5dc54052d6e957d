import { FoldStates } from '../../../ui/browser/property/fold-states.ts';

/** Groups of properties that are folded, by their ids: in every grid, for objects of all kinds. */
export const groupFolds = new FoldStates('GroupCollapsedStore');

/** Objects and lists inside others that are folded, by the names of their properties. */
export const propertyFolds = new FoldStates('PropertyCollapsedStore');
