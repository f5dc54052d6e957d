/** The keys that LVGL knows by numbers; all others are characters. */
export const Key = { up: 17, down: 18, right: 19, left: 20, escape: 27, delete: 127, backspace: 8, enter: 10, next: 9, previous: 11, home: 2, end: 3 } as const;
