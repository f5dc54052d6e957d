import type { Model } from 'flexlayout-react';
import { providedFunction } from '../../base/common/provided.ts';

/** The home window keeps the widths of the tree and the page. */
export const [getDocumentationLayout, provideDocumentationLayout] = providedFunction<() => Model>(() => {
    throw new Error('The documentation has no layout here');
});
