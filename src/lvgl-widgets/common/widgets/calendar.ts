/*
 * Defines the calendar widget: its properties and defaults, the check of its date, and the LVGL
 * calls that build it. Year, month and day are plain numbers that feed both the check and the
 * generated code, and registering the class at the end lets it be found by name.
 */
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { choiceProperty, numberProperty, switchProperty } from './bound-values.ts';
import { oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { isVersion9 } from './flags.ts';
import { LVGLWidget } from './lvgl-widget.ts';

export class LVGLCalendarWidget extends LVGLWidget {
    declare todayYear: number;
    declare todayMonth: number;
    declare todayDay: number;
    declare header: 'None' | 'Arrow' | 'Dropdown';
    declare chineseMode: boolean;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_calendar_create');
        // The choice becomes part of the function's name: "Arrow" calls
        // lv_calendar_add_header_arrow. A new choice therefore needs an LVGL function with the
        // matching lowercase ending.
        if (this.header !== 'None') code.callObjectFunction(`lv_calendar_add_header_${this.header.toLowerCase()}`);
        code.callObjectFunction('lv_calendar_set_today_date', this.todayYear, this.todayMonth, this.todayDay);
        code.callObjectFunction('lv_calendar_set_month_shown', this.todayYear, this.todayMonth);
        // The version is tested here as well, because a project for an older LVGL can still hold
        // true in this property, which is merely read-only there.
        if (this.chineseMode && code.isV9) code.callObjectFunction('lv_calendar_set_chinese_mode', code.constant('true'));
    }

    static override classInfo: ClassInfo<LVGLCalendarWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Input',
        icon: 'material:calendar_month',
        properties: [
            numberProperty('todayYear', 'Year'),
            numberProperty('todayMonth', 'Month'),
            numberProperty('todayDay', 'Day'),
            choiceProperty('header', ['None', 'Arrow', 'Dropdown']),
            { ...switchProperty('chineseMode'), readOnlyInPropertyGrid: calendar => !isVersion9(getProject(calendar)) }
        ],
        defaultValue: { left: 0, top: 0, width: 230, height: 240, clickableFlag: true, todayYear: 2022, todayMonth: 11, todayDay: 1, header: 'Arrow', chineseMode: false },
        lvgl: { parts: ['MAIN', 'ITEMS'], defaultFlags: STANDARD_FLAGS, ...oldScrolling },
        // Files saved without this property get false; a stored value stays.
        beforeLoadHook: (_calendar, json) => {
            json.chineseMode ??= false;
        },
        check: (calendar, messages) => {
            const { todayYear: year, todayMonth: month, todayDay: day } = calendar;
            const isDate = (...parts: number[]) => !Number.isNaN(Date.parse(parts.join('-')));
            const report = (name: string, text: string) => messages.push(propertyMessage(calendar, name, text));
            // The parts are tested from year to day, with 1 standing in for those not yet tested.
            // For 2022, 13, 5 the year passes as 2022-1-1, then 2022-13-1 fails, so only the month
            // is reported.
            if (!isDate(year, 1, 1)) report('todayYear', 'Invalid year');
            else if (!isDate(year, month, 1)) report('todayMonth', 'Invalid month');
            else if (!isDate(year, month, day)) report('todayDay', 'Invalid day');
        }
    });
}
registerClass('LVGLCalendarWidget', LVGLCalendarWidget);
