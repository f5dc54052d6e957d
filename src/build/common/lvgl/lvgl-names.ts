import { toIdentifier } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import type { ObjectTable } from '../../../lvgl-widgets/common/names/object-table.ts';
import type { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Bitmap } from '../../../pages/common/bitmaps/bitmap.ts';
import type { Font } from '../../../pages/common/fonts/font.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { isKeyword } from '../code/identifiers.ts';
import { getName, NamingConvention } from '../code/code-text.ts';

const lower = (prefix: string, name: string) => getName(prefix, name, NamingConvention.UnderscoreLowerCase);

/** Gives each thing a name that no other one of its kind has. */
class UniqueNames<T extends object> {
    private readonly names = new Map<T, string>();
    private readonly taken = new Set<string>();

    constructor(reserved: readonly string[] = []) {
        for (const name of reserved) this.taken.add(name);
    }

    get(thing: T, wanted: string): string {
        let name = this.names.get(thing);
        if (name === undefined) this.names.set(thing, (name = takeFree(this.taken, wanted)));
        return name;
    }
}

function takeFree(taken: Set<string>, wanted: string): string {
    let name = wanted;
    for (let number = 2; taken.has(name); number++) name = `${wanted}_${number}`;
    taken.add(name);
    return name;
}

/** A name of the user's, as a variable of C. */
export function toVariableName(name: string): string {
    const identifier = toIdentifier(name);
    return isKeyword(identifier) || !/^[a-z_]/i.test(identifier) ? `_${identifier}` : identifier;
}

/** The names in the C code of LVGL screens. */
export class LvglNames {
    // "tick_screen_by_id" and the like are there for all pages.
    private readonly pages = new UniqueNames<Page>(['by_id']);
    private readonly callbacks = new UniqueNames<LVGLWidget>();
    private readonly bitmaps = new UniqueNames<Bitmap>();
    private readonly styles = new UniqueNames<LVGLStyle>();
    private members: { table: ObjectTable; names: string[] } | undefined;

    /** Names go to those who come first, so all have theirs from the beginning. */
    constructor(pages: readonly Page[], bitmaps: readonly Bitmap[]) {
        for (const page of pages) this.getPageName(page);
        for (const bitmap of bitmaps) this.getBitmapName(bitmap);
    }

    getPageName(page: Page): string {
        return this.pages.get(page, toIdentifier(page.name));
    }

    private ofPage(verb: string, page: Page): string {
        return `${verb}_${page.isUsedAsUserWidget ? 'user_widget' : 'screen'}_${this.getPageName(page)}`;
    }

    getCreateFunction = (page: Page): string => this.ofPage('create', page);
    getDeleteFunction = (page: Page): string => this.ofPage('delete', page);
    getTickFunction = (page: Page): string => this.ofPage('tick', page);
    getStateType = (page: Page): string => `${this.getPageName(page)}_state_t`;
    getStateVariable = (page: Page): string => `${this.getPageName(page)}_state`;

    getEventCallback(widget: LVGLWidget, page: Page): string {
        return this.callbacks.get(widget, `event_handler_cb_${this.getPageName(page)}_${lower('', widget.identifier || widget.type.replace(/^LVGL|Widget$/g, ''))}`);
    }

    /** The members of the table of objects, in the order of their numbers. */
    getMembers(table: ObjectTable): readonly string[] {
        if (this.members?.table !== table) {
            const taken = new Set<string>();
            const names = table.screens.identifiers.map(name => takeFree(taken, toVariableName(name)));
            this.members = { table, names };
        }
        return this.members.names;
    }

    private getBitmapName(bitmap: Bitmap): string {
        return this.bitmaps.get(bitmap, toIdentifier(bitmap.name));
    }

    getImageVariable = (bitmap: Bitmap): string => `img_${this.getBitmapName(bitmap)}`;
    getImageFile = (bitmap: Bitmap): string => `ui_image_${this.getBitmapName(bitmap)}`;
    getFontVariable = (font: Font): string => lower('ui_font_', font.name);

    getActionFunction = (name: string): string => lower('action_', name);
    getVariableGetter = (name: string): string => lower('get_var_', name);
    getVariableSetter = (name: string): string => lower('set_var_', name);

    private getStyleName = (style: LVGLStyle): string => this.styles.get(style, toIdentifier(style.name));
    getAddStyle = (style: LVGLStyle): string => `add_style_${this.getStyleName(style)}`;
    getRemoveStyle = (style: LVGLStyle): string => `remove_style_${this.getStyleName(style)}`;
    private ofStyle = (verb: string, style: LVGLStyle, part: string, state: string): string =>
        `${verb}_style_${this.getStyleName(style)}_${part}_${state.replace(/\W+/g, '_')}`;
    getInitStyle = (style: LVGLStyle, part: string, state: string): string => this.ofStyle('init', style, part, state);
    getGetStyle = (style: LVGLStyle, part: string, state: string): string => this.ofStyle('get', style, part, state);
}
