/** What of an object has to be laid out: nothing, some of its descendants and so perhaps itself, or all of it. */
export const LayoutNeed = { none: 0, part: 1, whole: 2 } as const;
