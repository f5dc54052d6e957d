/*
 * Turns a list of styles into the description of one page, lets `createObject` make it in the
 * store of the first style, and keeps a map from style to widget. Styles for the screen share the
 * screen widget, the others get a child of it each. The constructor does all the work;
 * `findWidget` only reads the map that it has filled.
 */
import { Page } from '../../../pages/common/pages/page.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { getDefaultValue } from '../../../project/common/file/default-value.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLStyle } from '../styles/lvgl-style.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';

export const STYLE_PAGE_SIZE = 400;
const SCREEN = 'LVGLScreenWidget';
const AROUND = { pad_top: 10, pad_bottom: 10, pad_left: 10, pad_right: 10 };

/** A page that stands in no project: on it is a widget for each of some named styles, which shows how the style looks. */
export class StylePage {
    readonly page: Page;
    private readonly widgets = new Map<LVGLStyle, LVGLWidget>();

    /** The state is that of the widgets: "CHECKED|PRESSED". */
    constructor(styles: readonly LVGLStyle[], states = '') {
        // The list must hold at least one style, because the store comes from the first.
        const store = getProjectStore(styles[0]!);
        const make = ({ name, forWidgetType: type }: LVGLStyle) => {
            const classInfo = findClass(type)?.classInfo;
            return { ...(classInfo && getDefaultValue(store, classInfo)), type, useStyle: name, states, left: 0, top: 0 };
        };
        const [ofScreen, others] = [true, false].map(isScreen => styles.filter(({ forWidgetType }) => (forWidgetType === SCREEN) === isScreen)) as [LVGLStyle[], LVGLStyle[]];
        const look = ofScreen[0] ? make(ofScreen[0]) : { type: SCREEN };
        // `localStyles` and `children` follow the spread, so they replace what the defaults of the
        // class hold there.
        const screen = { ...look, localStyles: { definition: { MAIN: { DEFAULT: AROUND } } }, children: others.map(make) };
        this.page = createObject(store, { name: 'Style', left: 0, top: 0, width: STYLE_PAGE_SIZE, height: STYLE_PAGE_SIZE, components: [screen] }, Page);
        const screenWidget = this.page.lvglScreenWidget as LVGLWidget;
        for (const style of ofScreen) this.widgets.set(style, screenWidget);
        // Children stand in the order of `others`: of [screen style, a, b], a belongs to child 0
        // and b to child 1.
        for (const [index, style] of others.entries()) this.widgets.set(style, screenWidget.children[index]!);
    }

    findWidget(style: LVGLStyle): LVGLWidget | undefined {
        return this.widgets.get(style);
    }
}
