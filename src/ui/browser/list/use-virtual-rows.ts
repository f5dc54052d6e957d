import { type RefCallback, useCallback, useLayoutEffect, useReducer, useState } from 'react';
import { RowWindow, type RowWindowOptions } from './row-window.ts';

/**
 * For views of many rows: draws only those near to what can be seen. The view gives `drawRows(rows, …)` as the children
 * of the element that takes `holder`.
 */
export function useVirtualRows(options: RowWindowOptions): { rows: RowWindow; holder: RefCallback<HTMLElement> } {
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const [rows] = useState(() => new RowWindow(options, redraw));
    rows.setOptions(options);
    const holder = useCallback((element: HTMLElement | null) => (element ? rows.attach(element) : undefined), [rows]);
    useLayoutEffect(() => rows.settle());
    return { rows, holder };
}
