/*
 * Hands out the C identifiers and file names for pages, callbacks, images, styles, actions,
 * variables and groups, with a pool for each kind that keeps its names distinct. The code writer
 * and the file maker each build an instance of their own, so both must arrive at the same image
 * names for one project. The constructor therefore claims names in a fixed order before anyone
 * asks. Fonts have no pool, and the members of the object table are named once per table.
 */
import { getLvglIdentifiers, toIdentifier } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import type { ObjectTable } from '../../../lvgl-widgets/common/names/object-table.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { getFontVarName } from '../../../project/common/project/asset-names.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { collectProjects } from '../assets/asset-lists.ts';
import { avoidMeaning, takeFree, toGroupMember } from '../code/identifiers.ts';
import { getName, NamingConvention } from '../code/code-text.ts';
import { getBitmaps } from './resources.ts';
import { UniqueNames } from './unique-names.ts';

const lower = (prefix: string, name: Parameters<typeof getName>[1]) => getName(prefix, name, NamingConvention.UnderscoreLowerCase);

/** A name of the user's, as a variable of C. */
export function toVariableName(name: string): string {
    const identifier = toIdentifier(name);
    // An identifier that comes out as "2nd" becomes "_2nd", since C allows no digit at the start;
    // an empty one becomes "_".
    return /^[a-z_]/i.test(identifier) ? avoidMeaning(identifier) : `_${identifier}`;
}

/** The names in the C code of LVGL screens. */
export class LvglNames {
    // "tick_screen_by_id" and the like are there for all pages.
    private readonly pages = new UniqueNames<Page>(['by_id']);
    private readonly callbacks = new UniqueNames<LVGLWidget | string>();
    private readonly bitmaps = new UniqueNames<Bitmap>();
    private readonly styles = new UniqueNames<LVGLStyle>();
    private readonly actions = new UniqueNames<Action>();
    private readonly variables = new UniqueNames<Variable>();
    private readonly groups = new UniqueNames<string>();
    private members: { table: ObjectTable; names: string[] } | undefined;

    /** Names go to those who come first, so all have theirs from the beginning. */
    constructor(project: Project) {
        // The pools and the arrow functions below are fields, set before this body runs, so they
        // can be used here.
        const projects = collectProjects(project);
        for (const page of getLvglIdentifiers(project).pages) this.getPageName(page);
        for (const bitmap of getBitmaps(projects)) this.getBitmapName(bitmap);
        for (const { actions, variables } of projects) {
            for (const action of actions ?? []) this.getActionFunction(action);
            // Claims the name for the setter too, which looks up the same variable in the same
            // pool.
            for (const variable of variables?.globalVariables ?? []) this.getVariableGetter(variable);
        }
        for (const { name } of project.lvglGroups?.groups ?? []) this.getGroup(name);
    }

    getPageName(page: Page): string {
        return this.pages.get(page, toIdentifier(page.name));
    }

    /** The function that does something with a page. "unload" is called by LVGL when the screen of the page goes. */
    getPageFunction(verb: 'create' | 'delete' | 'tick' | 'unload', page: Page): string {
        return `${verb}_${page.isUsedAsUserWidget ? 'user_widget' : 'screen'}_${this.getPageName(page)}`;
    }

    getStateType = (page: Page): string => `${this.getStateVariable(page)}_t`;
    /**
     * Here the page's name leads the identifier with no prefix before it, so it needs the check of
     * its first character.
     */
    getStateVariable = (page: Page): string => toVariableName(`${this.getPageName(page)}_state`);

    /** The function that hears all events of the widget, or with a number one that hears one of them. */
    getEventCallback(widget: LVGLWidget, page: Page, number?: number): string {
        // The widget itself is the key for the function that hears all events, and text such as
        // "abc 0" for one that hears a single event. Zero is a valid number, hence the comparison
        // with undefined. The number is the count of callbacks so far on the page, which starts
        // again in each pass, so the same order of calls leads to the same names.
        const key = number === undefined ? widget : `${widget.objID} ${number}`;
        return this.callbacks.get(key, `event_handler_cb_${this.getPageName(page)}_${lower('', widget.identifier || widget.type.replace(/^LVGL|Widget$/g, ''))}`);
    }

    /** The members of the table of objects, in the order of their numbers. */
    getMembers(table: ObjectTable): readonly string[] {
        // Compared by identity: the build replaces its table after the first pass, and the names
        // must then be made anew.
        if (this.members?.table !== table) {
            const taken = new Set<string>();
            // Callers index this list with numbers from the table, so the order must stay and no
            // entry may be dropped. Different names can become equal as C variables, which the set
            // of taken names sorts out.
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
    /**
     * Two fonts can get the same name here; makeLvglFiles notices that and keeps the first.
     */
    getFontVariable = (font: Font): string => getFontVarName(font.name);

    /** With the names under which the project imports them. */
    getActionFunction = (action: Action): string => `action_${this.actions.get(action, lower('', action))}`;
    getVariableGetter = (variable: Variable): string => `get_var_${this.variables.get(variable, lower('', variable))}`;
    getVariableSetter = (variable: Variable): string => `set_var_${this.variables.get(variable, lower('', variable))}`;
    getGroup = (name: string): string => this.groups.get(name, toGroupMember(name));

    /**
     * Styles are not claimed by the constructor, so between clashing names the order of the first
     * requests decides.
     */
    private getStyleName = (style: LVGLStyle): string => this.styles.get(style, toIdentifier(style.name));
    getAddStyle = (style: LVGLStyle): string => `add_style_${this.getStyleName(style)}`;
    getRemoveStyle = (style: LVGLStyle): string => `remove_style_${this.getStyleName(style)}`;
    /**
     * A state such as "CHECKED | PRESSED" ends as "CHECKED_PRESSED", each run of other characters
     * giving one underscore.
     */
    private ofStyle = (verb: string, style: LVGLStyle, part: string, state: string): string =>
        `${verb}_style_${this.getStyleName(style)}_${part}_${state.replace(/\W+/g, '_')}`;
    getInitStyle = (style: LVGLStyle, part: string, state: string): string => this.ofStyle('init', style, part, state);
    getGetStyle = (style: LVGLStyle, part: string, state: string): string => this.ofStyle('get', style, part, state);
}
