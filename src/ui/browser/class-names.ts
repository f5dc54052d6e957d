/** Joins the class names that are given; falsy ones drop out. */
export const classNames = (...names: (string | false | null | undefined)[]): string => names.filter(Boolean).join(' ');
