/*
 * Describes the default look of the widgets as plain data: shared style fragments, a base table by
 * widget and selector, and the differences of earlier versions. Theme.describe copies a widget's
 * entry and lays the version changes over it, then Theme.resolve turns colour roles, size lists
 * and shorthands into final values. In a spread the later key wins, so an entry's own keys come
 * after the fragments. A change replaces the whole style of its selector, so it has to repeat what
 * stays the same, and undefined removes the selector. Fragments are shared between entries, so
 * editing one changes the look of its other users too.
 */
import type { ThemeTable, ThemeVersionChanges } from './theme.ts';

/** A radius that makes a circle of any box. */
const CIRCLE = 0x7fff;

/**
 * The bordered surface under obj, dropdown, textarea and similar widgets. It sets no padding,
 * because that differs by user: obj adds 13, 16 or 20, and msgbox adds 0. The radius is 7 on small
 * and medium displays and 10 on large ones. The line colour is a number, so unlike the colours
 * given by role it stays the same in a dark theme.
 */
const card = { bg_color: 'card', bg_opa: 255, border_color: 'grey', border_post: 1, border_width: 2, line_color: 0x9e9e9e, line_width: 1, radius: [7, 7, 10], text_color: 'text' };
/**
 * Shape without colour, so that users can pair it with primary, as button does, or with grey, as
 * the items of buttonmatrix do. The four sides are written out because the horizontal padding is
 * larger. They also win over the shorthand: adding pad_all: 0 after this fragment would still
 * leave pad_top at 8 on a small display, since Theme.resolve lets single sides override pad_all.
 */
const button = { pad_top: [8, 10, 11], pad_bottom: [8, 10, 11], pad_left: [13, 16, 20], pad_right: [13, 16, 20], pad_gap: 4, radius: [7, 10, 13] };
/**
 * For widgets that fill an area, such as screen, win.content and tileview. The word in text_font
 * is not looked up: Theme.resolveValue goes by the property name and returns the font that the
 * theme was constructed with. A widget placed on such a surface inherits the text colour and font
 * unless its own style sets them.
 */
const background = { bg_color: 'screen', bg_opa: 255, text_color: 'text', text_font: 'font', rotary_sensitivity: 8192 };
/**
 * An opacity of 102 out of 255 is 40 percent, so the bar is faint at rest. The SCROLLBAR/SCROLLED
 * entries set bg_opa to 255 and nothing else, and therefore rely on this fragment for colour,
 * width and radius. With a width of 4 the huge radius simply gives round ends. Theme.resolve
 * spreads the padding of 6 to the four sides.
 */
const scrollbar = { bg_color: 'scrollbar', bg_opa: 102, pad_all: 6, radius: CIRCLE, width: 4 };
/**
 * Marks focus from a keypad or encoder. An outline is drawn around the box and takes no space in
 * the layout, so gaining focus does not move neighbours. With a pad of 2 and a width of 2 the ring
 * reaches 4 pixels beyond the edge, and a parent that clips closer than that cuts it off.
 */
const focusRing = { outline_color: 'primary', outline_opa: 127, outline_pad: 2, outline_width: 2 };
/**
 * The same ring pulled inwards: a pad of -2 with a width of 2 puts it on the outermost 2 pixels
 * inside the box. The tab bar and its buttons use it because they fill the space they are given
 * and leave no room for a ring outside. Pad and width have to change together to keep the ring
 * flush with the edge.
 */
const innerFocusRing = { outline_color: 'primary', outline_opa: 127, outline_pad: -2, outline_width: 2 };
/**
 * Shows in the second accent colour that an encoder now edits the value instead of moving the
 * focus. It sets no outline_pad, so that property comes from another style that applies at the
 * same time: 2 where focusRing is active, or -2 on a tab button, which uses innerFocusRing. The
 * ring thus changes colour without jumping.
 */
const editedRing = { outline_color: 'secondary', outline_opa: 127, outline_width: 2 };
/**
 * Fades whatever the part already shows instead of naming new colours, so one fragment suits
 * primary buttons, cards and switches alike. 127 out of 255 mixes in about half of the role's
 * colour. In a light theme the red channel of the primary colour, 0x21 or 33, moves halfway to
 * 0xe0 or 224 and ends near 128.
 */
const disabled = { recolor: 'disabled', recolor_opa: 127 };
/**
 * Darkens the part by mixing in black at 35 out of 255, about 14 percent, so a white channel of
 * 255 drops to about 220. Black is given as a number and not as a role, so the effect is the same
 * in light and dark themes and works on top of a checked or default colour.
 */
const pressed = { recolor: 0x000000, recolor_opa: 35 };
/**
 * Draws the part 2 pixels larger on each side without a new layout, so a button 40 wide appears 44
 * wide while its neighbours stay in place. It is separate from pressed because some users want
 * just one of the two: the buttons of msgbox darken without growing, and the knob of slider grows
 * without darkening.
 */
const grown = { transform_width: 2, transform_height: 2 };
/**
 * A solid accent with white text. The text is a number because the accents are the same in light
 * and dark themes, so the contrast does not change either. The opacity is part of the fragment
 * since some users, such as a focused menu.container, have no background in their default style,
 * and a colour alone would stay invisible there.
 */
const primary = { bg_color: 'primary', bg_opa: 255, text_color: 0xffffff };
/**
 * Sets the same three properties as primary, so when a button becomes checked nothing of its
 * default colours shows through: the background goes from 0x2196f3 to 0xf44336 and the text stays
 * white. Keep the two fragments equal in their keys, or the checked look would mix with the
 * default one.
 */
const secondary = { bg_color: 'secondary', bg_opa: 255, text_color: 0xffffff };
/**
 * The accent at 51 out of 255, which is 20 percent, lets the surface below shine through: over
 * white it gives about 0xd3eafd. Bar and slider use it as a track under an indicator in solid
 * primary. In menu.container it is repeated for CHECKED|PRESSED, because otherwise the grey of the
 * PRESSED style would replace the tint while a checked row is held down.
 */
const primaryTint = { bg_color: 'primary', bg_opa: 51, text_color: 'primary' };
/**
 * The counterpart of primaryTint for items that are being edited. Keyboard gives its items
 * primaryTint on focus and this one in the edited state, so the change of mode shows as a change
 * of colour and not as a ring. Both set the same keys, which lets one fully cover the other.
 */
const secondaryTint = { bg_color: 'secondary', bg_opa: 51, text_color: 'secondary' };
/**
 * White in a light theme only: the role gives 0xffffff there but 0x282b30 in a dark one. What has
 * to stay white in both, such as the knob of switch, uses the number 0xffffff instead. Unlike card
 * this has no border or radius, so table, menu and chart add their own after it.
 */
const white = { bg_color: 'card', bg_opa: 255, text_color: 'text' };
/**
 * A neutral fill for headers, unchecked items and the track of switch: 0xe0e0e0 in a light theme
 * and 0x2f3237 in a dark one. The text follows its own role, so it turns from dark to light
 * together with the fill. The borders of card use the same role, so a change of that colour
 * affects them as well.
 */
const grey = { bg_color: 'grey', bg_opa: 255, text_color: 'text' };
/**
 * The three parts of scale share this one object, so a change here alters its main line and both
 * kinds of ticks together. To set one part apart, spread the fragment in that entry and override
 * there. Colour and width are given twice, for arcs and for lines, since a scale can be round or
 * straight.
 */
const ticks = { arc_color: 'text', arc_width: 2, length: 5, line_color: 'text', line_width: 2 };
/**
 * The flow has an effect only together with the flex layout, hence the pair. Children with
 * flex_grow share the space that is left: three tab buttons that grow by 1 in a tab bar 300 wide
 * get 100 each, whatever width their own style asks for.
 */
const row = { layout: 1, flex_flow: 0 };
/**
 * Stacks children from top to bottom, with a fixed height for some and flex_grow for the one that
 * takes the rest. In a tabview 300 high, without padding or gap, the tab bar takes 65 and the
 * content gets the remaining 235. The children set a width of 100% themselves, because growing
 * works along the column and not across it.
 */
const column = { layout: 1, flex_flow: 1 };
/**
 * Leaves children at the start along the flow and centres them across it, which in a header lines
 * up title and buttons at mid height. It sets no layout, so it needs row or column beside it. With
 * column, as in menu.page, the centring becomes horizontal.
 */
const centeredInRow = { flex_main_place: 0, flex_cross_place: 2, flex_track_place: 2 };
/**
 * Theme.resolve unpacks the nested group in a light theme and drops it in a dark one, so a dark
 * button gets no shadow properties at all. A key outside the group wins over the same key inside:
 * the items of keyboard set shadow_width: 0 that way. Spreads are shallow, so an entry that writes
 * its own inLight after this fragment replaces the whole group and does not add to it.
 */
const lightShadow = { inLight: { shadow_width: 2, shadow_opa: 127, shadow_color: 0x9e9e9e, shadow_offset_y: 2 } };

/**
 * The styles that LVGL's default theme gives to each widget and to the parts that it is composed of, by part and state.
 * Three values in a list are for small, medium and large displays.
 */
export const themeTable: ThemeTable = {
    screen: {
        'MAIN/DEFAULT': { ...background, pad_gap: [8, 10, 11] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    obj: {
        'MAIN/DEFAULT': { ...card, pad_all: [13, 16, 20], pad_gap: [8, 10, 11] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    button: {
        'MAIN/DEFAULT': { ...button, ...primary, ...lightShadow },
        'MAIN/CHECKED': secondary,
        'MAIN/PRESSED': { ...pressed, ...grown },
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing
    },
    buttonmatrix: {
        'MAIN/DEFAULT': { ...card, pad_all: [13, 16, 20], pad_gap: [8, 10, 11] },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'ITEMS/DEFAULT': { ...button, ...grey, ...lightShadow },
        'ITEMS/CHECKED': primary,
        'ITEMS/PRESSED': pressed,
        'ITEMS/DISABLED': disabled,
        'ITEMS/FOCUS_KEY': focusRing,
        'ITEMS/EDITED': editedRing
    },
    scale: {
        'MAIN/DEFAULT': ticks,
        'INDICATOR/DEFAULT': ticks,
        'ITEMS/DEFAULT': ticks
    },
    spinner: {
        'MAIN/DEFAULT': { arc_width: 12, arc_color: 'grey', arc_rounded: 1 },
        'INDICATOR/DEFAULT': { arc_color: 'primary', arc_width: 12, arc_rounded: 1 }
    },
    msgbox: {
        'MAIN/DEFAULT': { ...card, ...column, align: 9, clip_corner: 1, pad_all: 0, pad_gap: 0 }
    },
    'msgbox.header': {
        'MAIN/DEFAULT': { ...grey, ...row, ...centeredInRow, width: '100%', height: 43, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] }
    },
    'msgbox.title': {
        'MAIN/DEFAULT': { flex_grow: 1 }
    },
    'msgbox.headerButton': {
        'MAIN/DEFAULT': { ...button, ...primary, ...lightShadow },
        'MAIN/CHECKED': secondary,
        'MAIN/PRESSED': pressed,
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing
    },
    'msgbox.content': {
        'MAIN/DEFAULT': { ...column, flex_grow: 0, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    'msgbox.text': {
        'MAIN/DEFAULT': { width: '100%' }
    },
    'msgbox.footerButton': {
        'MAIN/DEFAULT': { ...button, ...primary, ...lightShadow },
        'MAIN/CHECKED': secondary,
        'MAIN/PRESSED': pressed,
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing
    },
    'msgbox.footer': {
        'MAIN/DEFAULT': { ...row, flex_main_place: 3, flex_cross_place: 2, flex_track_place: 2, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] }
    },
    tabview: {
        'MAIN/DEFAULT': { ...background, ...column, width: '100%', height: '100%', pad_all: 0, pad_gap: 0 }
    },
    'tabview.tabBar': {
        'MAIN/DEFAULT': { ...white, ...row, width: '100%', height: 65 },
        'MAIN/FOCUS_KEY': innerFocusRing
    },
    'tabview.content': {
        'MAIN/DEFAULT': { ...row, width: '100%', flex_grow: 1 }
    },
    'tabview.tab': {
        'MAIN/DEFAULT': { width: '100%', height: '100%', rotary_sensitivity: 8192, pad_all: [13, 16, 20], pad_gap: [13, 16, 20] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    'tabview.tabButton': {
        'MAIN/DEFAULT': { width: '100%', height: '100%', flex_grow: 1 },
        'MAIN/CHECKED': { ...primaryTint, pad_top: 4, border_width: 4, border_color: 'primary', border_side: 1 },
        'MAIN/PRESSED': pressed,
        'MAIN/FOCUS_KEY': innerFocusRing,
        'MAIN/EDITED': editedRing
    },
    win: {
        'MAIN/DEFAULT': { ...column, border_post: 1, clip_corner: 1 }
    },
    'win.title': {
        'MAIN/DEFAULT': { flex_grow: 1 }
    },
    'win.button': {
        'MAIN/DEFAULT': { ...button, ...primary, ...lightShadow, width: 40, height: '100%' },
        'MAIN/CHECKED': secondary,
        'MAIN/PRESSED': { ...pressed, ...grown },
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing
    },
    'win.header': {
        'MAIN/DEFAULT': { ...grey, ...row, ...centeredInRow, width: '100%', height: 65, pad_all: [2, 5, 7], pad_gap: [2, 5, 7] }
    },
    'win.content': {
        'MAIN/DEFAULT': { ...background, width: '100%', flex_grow: 1, pad_all: [13, 16, 20], pad_gap: [13, 16, 20] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    arc: {
        'MAIN/DEFAULT': { arc_width: 12, arc_color: 'grey', arc_rounded: 1 },
        'INDICATOR/DEFAULT': { arc_color: 'primary', arc_width: 12, arc_rounded: 1 },
        'KNOB/DEFAULT': { bg_opa: 255, bg_color: 'primary', radius: CIRCLE, pad_all: 5 }
    },
    bar: {
        'MAIN/DEFAULT': { ...primaryTint, radius: CIRCLE },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'INDICATOR/DEFAULT': { ...primary, radius: CIRCLE }
    },
    calendar: {
        'MAIN/DEFAULT': { ...card, ...column, pad_all: 0, pad_gap: 0 }
    },
    'calendar.days': {
        'MAIN/DEFAULT': { width: '100%', text_align: 2, flex_grow: 1, pad_all: [8, 10, 11], pad_gap: [4, 5, 5] },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'ITEMS/DEFAULT': { border_width: 1, border_color: 'grey', bg_opa: 51, bg_color: 'card' },
        'ITEMS/PRESSED': pressed,
        'ITEMS/DISABLED': disabled,
        'ITEMS/FOCUS_KEY': focusRing,
        'ITEMS/EDITED': editedRing
    },
    'calendar.headerArrow': {
        'MAIN/DEFAULT': { ...row, flex_main_place: 0, flex_cross_place: 2, flex_track_place: 0, pad_top: [8, 10, 11], pad_bottom: [2, 5, 7], pad_left: [8, 10, 11], pad_right: [8, 10, 11], pad_gap: [8, 10, 11] }
    },
    'calendar.headerArrow.button': {
        'MAIN/DEFAULT': { ...button, ...primary, ...lightShadow, width: [33, 28, 25], height: '100%' },
        'MAIN/CHECKED': secondary,
        'MAIN/PRESSED': { ...pressed, ...grown },
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing
    },
    'calendar.headerArrow.label': {
        'MAIN/DEFAULT': { text_align: 2, flex_grow: 1 }
    },
    'calendar.headerDropdown': {
        'MAIN/DEFAULT': { ...row, pad_top: [8, 10, 11], pad_bottom: [2, 5, 7], pad_left: [8, 10, 11], pad_right: [8, 10, 11], pad_gap: [8, 10, 11] }
    },
    'calendar.headerDropdown.dropdown': {
        'MAIN/DEFAULT': { ...card, flex_grow: 1, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] },
        'MAIN/PRESSED': pressed,
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing
    },
    chart: {
        'MAIN/DEFAULT': { ...white, pad_column: 8, border_post: 0, line_color: 'grey', pad_row: [8, 10, 11], border_width: 2, border_color: 'grey', line_width: 1, radius: [7, 7, 10], pad_all: [8, 10, 11] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 },
        'INDICATOR/DEFAULT': { width: 7, height: 7, bg_opa: 255, bg_color: 'primary', radius: CIRCLE },
        'ITEMS/DEFAULT': { width: 7, height: 7, pad_column: 2, line_width: 2, radius: 2 },
        'CURSOR/DEFAULT': { width: 7, height: 7, pad_column: 2, line_width: 2, radius: 2 }
    },
    checkbox: {
        'MAIN/DEFAULT': { pad_gap: 8 },
        'MAIN/FOCUS_KEY': focusRing,
        'INDICATOR/DEFAULT': { border_width: 2, border_color: 'primary', bg_opa: 255, bg_color: 'card', text_font: 'font', text_color: 0xffffff, radius: [3, 3, 5], pad_all: 2 },
        'INDICATOR/CHECKED': { ...primary, bg_image_src: 'ok' },
        'INDICATOR/PRESSED': { ...pressed, ...grown },
        'INDICATOR/DISABLED': disabled
    },
    dropdown: {
        'MAIN/DEFAULT': { ...card, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] },
        'MAIN/PRESSED': pressed,
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing
    },
    'dropdown.list': {
        'MAIN/DEFAULT': { ...card, max_height: 260, text_line_space: 16, pad_all: [13, 16, 20], pad_gap: [8, 10, 11] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 },
        'SELECTED/DEFAULT': white,
        'SELECTED/CHECKED': primary,
        'SELECTED/PRESSED': pressed
    },
    keyboard: {
        'MAIN/DEFAULT': { ...background, align: 5, base_dir: 0, pad_all: [2, 5, 11], pad_gap: [2, 5, 11] },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'ITEMS/DEFAULT': { ...white, inLight: { shadow_opa: 127, shadow_color: 0x9e9e9e, shadow_offset_y: 2 }, shadow_width: 0, radius: [3, 7, 10], pad_top: [8, 10, 11], pad_bottom: [8, 10, 11], pad_left: [13, 16, 20], pad_right: [13, 16, 20], pad_gap: 4 },
        'ITEMS/CHECKED': grey,
        'ITEMS/PRESSED': pressed,
        'ITEMS/DISABLED': disabled,
        'ITEMS/FOCUS_KEY': primaryTint,
        'ITEMS/EDITED': secondaryTint
    },
    led: {
        'MAIN/DEFAULT': { bg_grad_color: 0x9e9e9e, bg_opa: 255, bg_color: 0xffffff, shadow_width: 12, shadow_color: 0xffffff, shadow_spread: 4, radius: CIRCLE }
    },
    line: {
        'MAIN/DEFAULT': { line_width: 1, line_color: 'text' }
    },
    list: {
        'MAIN/DEFAULT': { ...card, ...column, pad_top: 0, pad_bottom: 0, pad_left: [13, 16, 20], pad_right: [13, 16, 20], clip_corner: 1, pad_gap: 0 },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    'list.text': {
        'MAIN/DEFAULT': { ...grey, transform_width: [13, 16, 20] }
    },
    'list.button': {
        'MAIN/DEFAULT': { ...white, ...row, pad_column: [8, 10, 11], border_width: 1, border_color: 'grey', border_side: 1, pad_all: [8, 10, 11] },
        'MAIN/PRESSED': { ...pressed, transform_width: [13, 16, 20] },
        'MAIN/FOCUS_KEY': { ...primary, transform_width: [13, 16, 20] }
    },
    menu: {
        'MAIN/DEFAULT': { ...white, ...row, border_side: 0, radius: 0, clip_corner: 1, border_width: 2, border_color: 'grey', border_post: 1, line_width: 1, line_color: 0x9e9e9e, pad_all: 0, pad_gap: 0 }
    },
    'menu.page': {
        'MAIN/DEFAULT': { ...column, ...centeredInRow, flex_grow: 1, pad_left: 0, pad_right: 0, pad_gap: 0 },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    'menu.container': {
        'MAIN/DEFAULT': { ...row, ...centeredInRow, border_width: 1, border_color: 'text', border_opa: 25, border_side: 0, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] },
        'MAIN/CHECKED': primaryTint,
        'MAIN/PRESSED': { bg_opa: 51, bg_color: 0x9e9e9e },
        'MAIN/CHECKED|PRESSED': primaryTint,
        'MAIN/FOCUS_KEY': primary
    },
    'menu.section': {
        'MAIN/DEFAULT': { ...white, ...column, radius: [7, 7, 10], clip_corner: 1 }
    },
    'menu.separator': {
        'MAIN/DEFAULT': { pad_top: [2, 5, 7], pad_bottom: [2, 5, 7], bg_opa: 0 }
    },
    'menu.mainHeader': {
        'MAIN/DEFAULT': { ...row, ...centeredInRow, width: '100%', height: 'content', pad_top: [2, 5, 7], pad_bottom: [2, 5, 7], pad_left: [8, 10, 11], pad_right: [8, 10, 11], pad_gap: [8, 10, 11] }
    },
    'menu.headerBackButton': {
        'MAIN/DEFAULT': { ...row, inLight: { shadow_width: 2, shadow_color: 0x9e9e9e, shadow_offset_y: 2 }, bg_opa: 0, shadow_opa: 0, text_color: 'text', bg_color: 'primary', radius: [7, 10, 13], pad_all: [2, 5, 7], pad_gap: 4 },
        'MAIN/CHECKED': secondary,
        'MAIN/PRESSED': { ...pressed, ...grown, bg_opa: 51, bg_color: 0x9e9e9e },
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing
    },
    roller: {
        'MAIN/DEFAULT': { ...card, text_align: 2, text_line_space: 16, anim_duration: 200, pad_all: [13, 16, 20], pad_gap: [8, 10, 11] },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'SELECTED/DEFAULT': primary
    },
    slider: {
        'MAIN/DEFAULT': { ...primaryTint, radius: CIRCLE },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'INDICATOR/DEFAULT': { ...primary, radius: CIRCLE },
        'KNOB/DEFAULT': { bg_opa: 255, bg_color: 'primary', radius: CIRCLE, pad_all: 5 },
        'KNOB/PRESSED': grown
    },
    spinbox: {
        'MAIN/DEFAULT': { ...card, height: 'content', pad_all: [8, 10, 11], pad_gap: [8, 10, 11] },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'CURSOR/DEFAULT': primary
    },
    switch: {
        'MAIN/DEFAULT': { ...grey, anim_duration: 120, radius: CIRCLE },
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing,
        'INDICATOR/DEFAULT': { radius: CIRCLE },
        'INDICATOR/CHECKED': primary,
        'KNOB/DEFAULT': { bg_color: 0xffffff, bg_opa: 255, text_color: 'text', radius: CIRCLE, pad_all: -3 }
    },
    table: {
        'MAIN/DEFAULT': { ...white, radius: 0, border_width: 2, border_color: 'grey', border_post: 1, line_width: 1, line_color: 0x9e9e9e, pad_all: 0, pad_gap: 0 },
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 },
        'ITEMS/DEFAULT': { ...white, border_width: 1, border_color: 'grey', border_side: 3, pad_all: [13, 16, 20], pad_gap: [13, 16, 20] },
        'ITEMS/PRESSED': pressed,
        'ITEMS/FOCUS_KEY': primary,
        'ITEMS/EDITED': secondary
    },
    textarea: {
        'MAIN/DEFAULT': { ...card, pad_all: [8, 10, 11], pad_gap: [8, 10, 11] },
        'MAIN/DISABLED': disabled,
        'MAIN/FOCUS_KEY': focusRing,
        'MAIN/EDITED': editedRing,
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 },
        'CURSOR/FOCUSED': { pad_left: -1, border_width: 2, border_color: 'text', border_side: 4, anim_duration: 400 },
        'TEXTAREA_PLACEHOLDER/DEFAULT': { text_color: 'placeholder' }
    },
    tileview: {
        'MAIN/DEFAULT': { ...background, width: '100%', height: '100%', pad_gap: [8, 10, 11] },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    },
    'tileview.tile': {
        'MAIN/DEFAULT': { width: '100%', height: '100%', x: '0%', y: '0%' },
        'SCROLLBAR/DEFAULT': scrollbar,
        'SCROLLBAR/SCROLLED': { bg_opa: 255 }
    }
};

/** What earlier versions do differently from the next one. */
export const themeChanges: ThemeVersionChanges = {
    '8.4.0': {
        meter: {
            'MAIN/DEFAULT': { ...white, radius: CIRCLE, border_color: 'grey', border_width: 2, border_post: 1, line_width: 1, line_color: 0x9e9e9e, pad_all: [13, 16, 20], pad_gap: [8, 10, 11] },
            'INDICATOR/DEFAULT': { width: 12, height: 12, radius: CIRCLE, bg_color: 'text', bg_opa: 255 }
        },
        msgbox: {
            'MAIN/DEFAULT': { ...card, layout: 1, flex_flow: 4, max_width: '100%', pad_all: [13, 16, 20], pad_gap: [8, 10, 11] }
        },
        'msgbox.closeButton': {
            'MAIN/DEFAULT': { ...button, ...primary, ...lightShadow, width: 24, height: 24 },
            'MAIN/CHECKED': secondary,
            'MAIN/PRESSED': { ...pressed, ...grown },
            'MAIN/DISABLED': disabled,
            'MAIN/FOCUS_KEY': focusRing
        },
        'msgbox.content': {
            'MAIN/DEFAULT': undefined,
            'SCROLLBAR/DEFAULT': undefined,
            'SCROLLBAR/SCROLLED': undefined
        },
        'msgbox.buttons': {
            'MAIN/DEFAULT': { width: 86, max_width: '100%', height: 29, pad_all: 3, pad_gap: 8 },
            'ITEMS/DEFAULT': { ...button, ...grey, ...lightShadow },
            'ITEMS/CHECKED': primary,
            'ITEMS/PRESSED': pressed,
            'ITEMS/DISABLED': disabled,
            'ITEMS/FOCUS_KEY': primaryTint,
            'ITEMS/EDITED': secondaryTint
        },
        'tabview.tabBar': {
            'MAIN/DEFAULT': { ...white, width: '100%', height: 32 },
            'ITEMS/CHECKED': { ...primaryTint, border_color: 'primary', border_width: 4, border_side: 1 },
            'ITEMS/PRESSED': pressed,
            'ITEMS/FOCUS_KEY': innerFocusRing,
            'ITEMS/EDITED': editedRing
        },
        'win.header': {
            'MAIN/DEFAULT': { ...grey, ...row, ...centeredInRow, width: '100%', height: 50, pad_all: [2, 5, 7], pad_gap: [2, 5, 7] }
        },
        colorwheel: {
            'MAIN/DEFAULT': { arc_width: 8, pad_all: [13, 16, 20], pad_gap: [13, 16, 20] },
            'KNOB/DEFAULT': { ...white, pad_all: [13, 16, 20], pad_gap: [13, 16, 20] }
        },
        calendar: {
            'MAIN/DEFAULT': { ...card, ...column, pad_all: 0, pad_gap: 0 }
        },
        'calendar.headerDropdown.dropdown': {
            'MAIN/DISABLED': undefined
        },
        chart: {
            'TICKS/DEFAULT': { line_width: 1, line_color: 'text', text_color: 0x9e9e9e, pad_all: 2 }
        },
        checkbox: {
            'INDICATOR/DEFAULT': { radius: [3, 3, 5], bg_color: 'card', bg_opa: 255, border_color: 'primary', border_width: 2, pad_all: 2 }
        },
        dropdown: {
            'MAIN/DISABLED': undefined
        },
        'list.text': {
            'MAIN/DEFAULT': { ...grey, width: '100%', transform_width: [13, 16, 20] }
        },
        'list.button': {
            'MAIN/DEFAULT': { ...white, ...row, width: '100%', height: 'content', pad_column: [8, 10, 11], border_color: 'grey', border_width: 1, border_side: 1, pad_all: [8, 10, 11] }
        },
        'tileview.tile': {
            'MAIN/DEFAULT': { width: '100%', height: '100%' }
        }
    },
    '9.2.2': {
        switch: {
            'INDICATOR/DISABLED': disabled,
            'KNOB/DISABLED': disabled
        }
    },
    '9.3.0': {
        calendar: {
            'MAIN/DEFAULT': { ...card, ...column, text_align: 2, pad_all: 0, pad_gap: 0 }
        },
        'calendar.days': {
            'MAIN/DEFAULT': { width: '100%', flex_grow: 1, pad_all: [8, 10, 11], pad_gap: [4, 5, 5] }
        }
    },
    '9.4.0': {
        'msgbox.header': {
            'MAIN/DEFAULT': { ...grey, ...row, ...centeredInRow, width: '100%', height: 43, pad_all: [2, 5, 7], pad_gap: [2, 5, 7] }
        },
        'msgbox.content': {
            'MAIN/DEFAULT': { ...column, flex_grow: 0, pad_all: [2, 5, 7], pad_gap: [2, 5, 7] }
        },
        'msgbox.footer': {
            'MAIN/DEFAULT': { ...row, flex_main_place: 3, flex_cross_place: 2, flex_track_place: 2, pad_all: [2, 5, 7], pad_gap: [2, 5, 7] }
        },
        'dropdown.list': {
            'MAIN/DEFAULT': { ...card, max_height: 260, text_line_space: 16, clip_corner: 1, pad_all: [13, 16, 20], pad_gap: [8, 10, 11] }
        }
    }
};
