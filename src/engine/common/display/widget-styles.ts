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

/** Half of the time texts that blink are there, in milliseconds. */
const BLINK = 500;

/** The styles of a built project as they are now: in the theme that is chosen, and with those that flows have put in place of others. */
export class WidgetStyles {
    /** Grows whenever what blinks comes or goes. */
    blinks = 0;
    private readonly looks = new WeakMap<DeviceStyle, Partial<Record<'active' | 'focused' | 'away', DeviceStyle>>>();
    private lastTheme = 0;
    private lastOverrides = '';

    constructor(
        private readonly resources: DeviceResources,
        private readonly context: EngineContext
    ) {}

    /** Answers whether everything may look different. */
    refresh(now: number): boolean {
        this.blinks = Math.floor(now / BLINK);
        const { selectedTheme, styleOverrides } = this.context;
        const overrides = styleOverrides.size ? [...styleOverrides].join() : '';
        const hasChanged = selectedTheme !== this.lastTheme || overrides !== this.lastOverrides;
        this.lastTheme = selectedTheme;
        this.lastOverrides = overrides;
        return hasChanged;
    }

    get(index: number, look?: WidgetLook): DeviceStyle {
        const { selectedTheme, styleOverrides } = this.context;
        const style = this.resources.getStyle(styleOverrides.get(index) || index, selectedTheme) ?? PLAIN;
        const seen = look ? this.getLook(style, look) : style;
        return style.blink && this.blinks % 2 === 1 ? this.getLook(seen, 'away') : seen;
    }

    private getLook(style: DeviceStyle, look: 'active' | 'focused' | 'away'): DeviceStyle {
        let looks = this.looks.get(style);
        if (!looks) this.looks.set(style, (looks = {}));
        return (looks[look] ??= { ...style, ...getChanges(style, look) });
    }

    getColor(index: number): string {
        return this.resources.getColor(index, this.context.selectedTheme);
    }

    /** Of what marks the widget that has the focus, where its own colours can't tell. */
    getFocusColor(index: number): string {
        return this.get(index).focusBackgroundColor;
    }
}

function getChanges(style: DeviceStyle, look: 'active' | 'focused' | 'away'): Partial<DrawnStyle> {
    if (look === 'active') return { color: style.activeColor, backgroundColor: style.activeBackgroundColor };
    if (look === 'focused') return { color: style.focusColor, backgroundColor: style.focusBackgroundColor };
    // Without a font there is only the ground.
    return { font: undefined };
}
