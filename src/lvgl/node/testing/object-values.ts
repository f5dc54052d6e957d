import { Flag, State } from '../../common/constants/codes.ts';
import type { LvObject } from '../../common/objects/object.ts';
import { Arc } from '../../common/widgets/arc.ts';
import { Bar, BarMode } from '../../common/widgets/bar.ts';
import { ButtonMatrix, Control, NO_BUTTON } from '../../common/widgets/button-matrix.ts';
import { Calendar } from '../../common/widgets/calendar.ts';
import { Chart } from '../../common/widgets/chart.ts';
import { ColorWheel } from '../../common/widgets/color-wheel.ts';
import { TileView } from '../../common/widgets/containers.ts';
import { Dropdown } from '../../common/widgets/dropdown.ts';
import { Keyboard } from '../../common/widgets/keyboard.ts';
import { Menu } from '../../common/widgets/menu.ts';
import { Roller } from '../../common/widgets/roller.ts';
import { SpinBox } from '../../common/widgets/spin-box.ts';
import { TabView } from '../../common/widgets/tab-view.ts';
import { NO_CELL, Table } from '../../common/widgets/table.ts';
import { TextArea } from '../../common/widgets/text-area.ts';

type Values = { [name: string]: unknown };

const matrixValue = ({ selected }: ButtonMatrix) => (selected === NO_BUTTON ? -1 : selected);

/** What a widget shows and holds, under the names that the records of LVGL have. Objects in it are named by `nameOf`. */
export function readValues(object: LvObject, nameOf: (object: LvObject | undefined) => string | null): Values {
    if (object instanceof SpinBox) return { value: object.value, text: object.text, cursor: object.cursorPosition, step: object.step };
    if (object instanceof TextArea) return { text: object.text, cursor: object.cursorPosition };
    if (object instanceof Keyboard) return { value: matrixValue(object), mode: object.mode };
    if (object instanceof ButtonMatrix)
        return { value: matrixValue(object), checked: object.buttons.flatMap(({ control }, index) => (control & Control.checked ? [index] : [])) };
    if (object instanceof Bar) return { value: object.mode === BarMode.range ? [object.startValue, object.value] : object.value };
    if (object instanceof Arc) return { value: object.value };
    if (object instanceof Dropdown) return { value: object.selected, open: object.isOpen };
    if (object instanceof Roller) return { value: object.selected };
    if (object instanceof Table) return { value: object.selected.row === NO_CELL ? null : [object.selected.row, object.selected.column] };
    if (object instanceof Calendar) {
        const { pressedDate: date, month } = object;
        return { value: date ? [date.year, date.month, date.day] : null, shown: [month.year, month.month] };
    }
    if (object instanceof TabView) return { value: object.active };
    if (object instanceof TileView) return { value: nameOf(object.shown) };
    if (object instanceof Menu) return { page: nameOf(object.shownPage) };
    if (object instanceof ColorWheel) return { value: object.hsv };
    if (object instanceof Chart) return { value: object.pressedPoint ?? null };
    return object.has(Flag.checkable) ? { value: object.hasState(State.checked) } : {};
}
