import type { DrawnStyle } from '../../../pages/common/device-drawing/drawn.ts';
import type { DeviceResources, DeviceStyle } from '../image/device-resources.ts';
import type { EngineContext } from '../run/engine-context.ts';

const NOTHING = { top: 0, right: 0, bottom: 0, left: 0 };
const SQUARE = { topLeftX: 0, topLeftY: 0, topRightX: 0, topRightY: 0, bottomLeftX: 0, bottomLeftY: 0, bottomRightX: 0, bottomRightY: 0 };
/** Of widgets whose project has no style for them. */
const PLAIN: DeviceStyle = {
    ...{ color: '#000000', backgroundColor: 'transparent', focusColor: '#ffffff', focusBackgroundColor: '#000000', blink: false },
    ...{ borderSize: NOTHING, borderRadius: SQUARE, padding: NOTHING, opacity: 255 }
};

/** What the user does with a widget, as far as its colours tell. */
export type WidgetLook = 'active' | 'focused' | undefined;

/** The styles of a built project as they are now: in the theme that is chosen, and with those that flows have put in place of others. */
export class WidgetStyles {
    private readonly looks = new WeakMap<DeviceStyle, { active?: DrawnStyle; focused?: DrawnStyle }>();
    private lastTheme = 0;
    private lastOverrides = '';

    constructor(
        private readonly resources: DeviceResources,
        private readonly context: EngineContext
    ) {}

    /** Answers whether everything may look different. */
    refresh(): boolean {
        const { selectedTheme, styleOverrides } = this.context;
        const overrides = styleOverrides.size ? [...styleOverrides].join() : '';
        const hasChanged = selectedTheme !== this.lastTheme || overrides !== this.lastOverrides;
        this.lastTheme = selectedTheme;
        this.lastOverrides = overrides;
        return hasChanged;
    }

    get(index: number, look?: WidgetLook): DrawnStyle {
        const { selectedTheme, styleOverrides } = this.context;
        const style = this.resources.getStyle(styleOverrides.get(index) || index, selectedTheme) ?? PLAIN;
        return look ? this.getLook(style, look) : style;
    }

    private getLook(style: DeviceStyle, look: 'active' | 'focused'): DrawnStyle {
        let looks = this.looks.get(style);
        if (!looks) this.looks.set(style, (looks = {}));
        return (looks[look] ??=
            look === 'active'
                ? { ...style, color: style.activeColor, backgroundColor: style.activeBackgroundColor }
                : { ...style, color: style.focusColor, backgroundColor: style.focusBackgroundColor });
    }

    getColor(index: number): string {
        return this.resources.getColor(index, this.context.selectedTheme);
    }

    /** Of what marks the widget that has the focus, where its own colours can't tell. */
    getFocusColor(index: number): string {
        return (this.get(index) as DeviceStyle).focusBackgroundColor;
    }
}
