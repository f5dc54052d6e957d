import { Part, State } from '../constants/codes.ts';
import { layoutStyles, type StyleName } from '../constants/style-properties.ts';
import type { LvObject } from './object.ts';
import { findStyle } from './style.ts';

/** Styles that change how far an object draws beyond its area, and no more. */
const isAround = (name: StyleName) => /^(outline|shadow|transform)_/.test(name);

/** In another state other styles count. */
export function followState(object: LvObject, before: number): void {
    const { state, styles, engine } = object;
    if (state & ~before & State.disabled && engine.traits.disablingEndsTouches) engine.inputs.pointer.lose(object);
    const others = styles.filter(use => (use.state & ~before) === 0 !== ((use.state & ~state) === 0));
    if (others.length === 0) return;
    const names = others.flatMap(({ style }) => Object.keys(style.values) as StyleName[]);
    const hasOtherLayout = names.some(name => layoutStyles.has(name));
    if (hasOtherLayout) object.changed();
    else object.invalidate();
    beginTransitions(object, before);
    if (engine.traits.tellsOfStyles && (hasOtherLayout || !names.some(isAround))) object.restyled();
}

const DURATION = 80;
/** What was pressed waits so long before it looks as before. */
const DELAY = 70;
/** What LVGL's theme lets change little by little. */
const gradual: StyleName[] = ['bg_opa', 'bg_color', 'transform_width', 'transform_height', 'translate_y', 'translate_x', 'recolor', 'recolor_opa'];
const buttons = ['button', 'win.button', 'msgbox.headerButton', 'msgbox.closeButton', 'msgbox.footerButton', 'calendar.headerArrow.button', 'menu.headerBackButton'];
/** The part of a widget that looks different when it is pressed. */
const pressedParts = new Map<string, number>([
    ...[...buttons, 'dropdown', 'calendar.headerDropdown.dropdown'].map(kind => [kind, Part.main] as const),
    ['checkbox', Part.indicator],
    ['slider', Part.knob]
]);

/** The preview shows a new look at once. LVGL gets there in a moment, and until then whatever else moves keeps to the same steps. */
function beginTransitions(object: LvObject, before: number): void {
    const { kind, state, styles, engine } = object;
    const begin = (part: number, delay = 0, duration = DURATION) => {
        if (gradual.every(name => findStyle(styles, name, part, before) === findStyle(styles, name, part, state))) return;
        engine.clock.animate(object, `look ${part} ${state}`, { from: 0, to: 0, duration, delay, apply: () => {} });
    };
    begin(Part.scrollbar);
    // Its knob takes longer to reach the other side.
    if (kind === 'switch') begin(Part.indicator, 0, Math.max(DURATION, object.style('anim_duration')));
    const part = pressedParts.get(kind);
    if (part !== undefined) begin(part, state & State.pressed ? 0 : DELAY);
}
