import { Key } from '../constants/keys.ts';
import { widthOf } from '../draw/area.ts';
import type { ButtonMatrix } from './button-matrix.ts';

const NONE = -1;

/** Which button of a matrix is chosen after a key; those that can't be pressed are left out. */
export function moveByKey(matrix: ButtonMatrix, key: number): number {
    if (key === Key.right) return along(matrix, 1);
    if (key === Key.left) return along(matrix, -1);
    if (key === Key.down || key === Key.up) return across(matrix, key === Key.down ? 1 : -1);
    return matrix.selected;
}

/** After the last button comes the first. */
function along(matrix: ButtonMatrix, step: 1 | -1): number {
    const { buttons, selected } = matrix;
    const { length } = buttons;
    const from = buttons[selected] ? selected : step > 0 ? -1 : 0;
    for (let i = 1; i <= length; i++) {
        const index = (from + step * i + length) % length;
        if (matrix.isAble(index)) return index;
    }
    return NONE;
}

/** The nearest one of another row that lies over or under the middle of this one. */
function across(matrix: ButtonMatrix, step: 1 | -1): number {
    const { buttons, selected } = matrix;
    const current = buttons[selected];
    if (!current) return buttons.findIndex((_, index) => matrix.isAble(index));
    const gap = matrix.style('pad_column');
    const middle = current.area.x1 + (widthOf(current.area) >> 1);
    for (let index = selected + step; buttons[index]; index += step) {
        const { area, row } = buttons[index]!;
        const isUnder = middle >= area.x1 - (step < 0 ? gap : 0) && middle <= area.x2 + (step > 0 ? gap : 0);
        if (row !== current.row && isUnder && matrix.isAble(index)) return index;
    }
    return selected;
}
