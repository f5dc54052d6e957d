import { defineMirror } from './messages/contract.ts';

/** What the user must know of the running application, whatever he is doing. */
export interface Notice {
    kind: 'info' | 'warning' | 'error';
    text: string;
}

/** One notice for each matter, by its name. */
export const noticesMirror = defineMirror<{ notices: Readonly<Record<string, Notice>> }>('notices', { notices: {} });
