import type { Model } from 'flexlayout-react';
import { useState } from 'react';
import { copyLayout } from './layout-json.ts';

/** A model can be shown in one view only. Each view that is given it shows a copy, and the given one is kept as the user has arranged a copy last. */
export function useOwnLayout(given: Model): Model {
    const [copies] = useState(() => new WeakMap<Model, Model>());
    const known = copies.get(given);
    if (known) return known;
    const own = copyLayout(given);
    copies.set(given, own);
    return own;
}
