/** The numbers that stand for lengths which follow from something else. Generated C writes their names. */
export interface LvglCoord {
    LV_COORD_MAX: number;
    LV_SIZE_CONTENT: number;
    LV_PCT(percent: number): number;
}

const TYPE_BIT_8 = 2 ** 13;
export const coord8: LvglCoord = {
    LV_COORD_MAX: TYPE_BIT_8 - 1,
    LV_SIZE_CONTENT: TYPE_BIT_8 | 2001,
    LV_PCT: percent => TYPE_BIT_8 | (percent < 0 ? 1000 - percent : percent)
};

const TYPE_BIT_9 = 2 ** 29;
const MOST_PERCENT_9 = TYPE_BIT_9 / 2 - 1;
export const coord9: LvglCoord = {
    LV_COORD_MAX: TYPE_BIT_9 - 1,
    LV_SIZE_CONTENT: TYPE_BIT_9 | (TYPE_BIT_9 - 1),
    LV_PCT: percent => TYPE_BIT_9 | (percent < 0 ? MOST_PERCENT_9 - Math.max(percent, -MOST_PERCENT_9) : Math.min(percent, MOST_PERCENT_9))
};
