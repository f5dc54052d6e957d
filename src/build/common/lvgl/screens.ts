/*
 * Writes the C header and source of the screens around page code that was made earlier.
 * buildScreensDecl gives the types and functions that other code may name; buildScreensDef gives
 * the definitions and hands the whole text to addRequirements, which searches it for what it
 * needs. Both take function heads from one helper and number the screens by their order in
 * screensOf, so enum, declarations and dispatch agree. Flows, themes, groups, lifetime and state
 * each add text only where the build has them.
 */
import { groupBy } from '../../../base/common/group-by.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { declareVariable } from '../code/code-text.ts';
import { getParameters } from './build-page.ts';
import { defineWatch, watchObjects } from './deleted-objects.ts';
import { defineFonts, hasLoadedFonts } from './fonts.ts';
import { getGroups } from './groups.ts';
import { HELPERS } from './helper-functions.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { addRequirements } from './requirements.ts';
import { getMembers, getInnerStates, hasState, orderByState } from './page-state.ts';
import { toConstants } from './unique-names.ts';

export const screensOf = ({ pages }: LVGLBuild) => pages.filter(({ isUsedAsUserWidget }) => !isUsedAsUserWidget);

interface NamedColors {
    themes: readonly { name: string; objID: string }[];
    colors: readonly { name: string; objID: string }[];
}
const colorsOf = ({ project }: LVGLBuild): NamedColors => project.projectWithThemes as unknown as NamedColors;
/**
 * Goes by the colour updates recorded so far, not by the project's themes, so these must be
 * complete before the header or the source is built.
 */
export const hasThemes = ({ colorUpdates }: LVGLBuild): boolean => colorUpdates.length > 0;
export const hasLifetime = ({ project }: LVGLBuild): boolean => project.settings.build.screensLifetimeSupport;

const head = (build: LVGLBuild, page: Page, verb: 'create' | 'delete' | 'tick'): string =>
    `void ${build.names.getPageFunction(verb, page)}(${getParameters(build, page, verb === 'create')})`;

/** The screens' header: what other code can name. */
export function buildScreensDecl(build: LVGLBuild): string {
    const { names } = build;
    const screens = screensOf(build);
    const members = names.getMembers(build.table);
    return build.capture(() => {
        build.line();
        build.line('// Screens');
        build.line();
        build.block('enum ScreensEnum {', () => {
            build.line('_SCREEN_ID_FIRST = 1,');
            // Ids start at 1, so 0 names no screen. Three screens get 1, 2 and 3, and
            // _SCREEN_ID_LAST is 3; without screens it is 0.
            for (const [index, screen] of screens.entries()) build.line(`SCREEN_ID_${names.getPageName(screen).toUpperCase()} = ${index + 1},`);
            build.line(`_SCREEN_ID_LAST = ${screens.length}`);
        }, '};');
        build.line();
        build.block('typedef struct _objects_t {', () => {
            for (const member of members.length > 0 ? members : ['_none']) build.line(`lv_obj_t *${member};`);
        }, '} objects_t;');
        build.line();
        build.line('extern objects_t objects;');
        // Inner pages come first here: C must have seen the whole struct of a user widget before
        // the struct around it can hold it as a member.
        const withState = orderByState(build);
        for (const page of withState) {
            build.line();
            build.block('typedef struct {', () => {
                for (const { type, name } of getMembers(build, page)) build.line(`${declareVariable(type, name)};`);
            }, `} ${names.getStateType(page)};`);
        }
        if (withState.length > 0) build.line();
        // A user widget gets no variable of its own, because its state is a member of the page
        // around it.
        for (const page of withState) if (!page.isUsedAsUserWidget) build.line(`extern ${names.getStateType(page)} ${names.getStateVariable(page)};`);
        for (const page of build.pages) {
            build.line();
            build.line(`${head(build, page, 'create')};`);
            if (hasLifetime(build) && !page.isUsedAsUserWidget) build.line(`${head(build, page, 'delete')};`);
            build.line(`${head(build, page, 'tick')};`);
        }
        build.line();
        if (hasLifetime(build)) for (const verb of ['create', 'delete']) build.line(`void ${verb}_screen_by_id(enum ScreensEnum screenId);`);
        build.line('void tick_screen_by_id(enum ScreensEnum screenId);');
        build.line('void tick_screen(int screen_index);');
        build.line();
        build.line('void create_screens(void);');
        declareGroups(build);
        declareThemes(build);
        if (build.animations.size > 0) {
            build.line();
            for (const text of ['//', '// Helper functions', '//']) build.line(text);
            build.line();
            for (const { name } of build.animations.values()) build.line(`lv_anim_t *${name}(void);`);
        }
    });
}

function declareGroups(build: LVGLBuild): void {
    const groups = getGroups(build);
    if (groups.length === 0) return;
    build.line();
    build.line('// Groups');
    build.line();
    build.block('typedef struct _groups_t {', () => groups.forEach(({ name }) => build.line(`lv_group_t *${build.names.getGroup(name)};`)), '} groups_t;');
    build.line();
    build.line('extern groups_t groups;');
    build.line();
    build.line('void ui_create_groups(void);');
}

function declareThemes(build: LVGLBuild): void {
    if (!hasThemes(build)) return;
    const { themes, colors } = colorsOf(build);
    build.line();
    build.line('// Color themes');
    build.line();
    build.block('enum Themes {', () => toConstants('THEME_ID_', themes).forEach(constant => build.line(`${constant},`)), '};');
    build.block('enum Colors {', () => toConstants('COLOR_ID_', colors).forEach(constant => build.line(`${constant},`)), '};');
    build.line('void change_color_theme(uint32_t themeIndex);');
    build.line(`extern uint32_t theme_colors[${themes.length}][${colors.length}];`);
    if (!build.hasFlowSupport) build.line('extern uint32_t active_theme_index;');
}

/** The screens' source. */
export function buildScreensDef(build: LVGLBuild, wanted: ReadonlySet<string>): string {
    const { names } = build;
    const hasFonts = wanted.has('LVGL_FONTS_DECL');
    const screens = screensOf(build);
    const text = build.capture(() => {
        build.line('objects_t objects;');
        for (const screen of screens) if (hasState(build, screen)) build.line(`${names.getStateType(screen)} ${names.getStateVariable(screen)};`);
        build.line('lv_obj_t *tick_value_change_obj;');
        build.line();
        if (hasFonts) defineFonts(build);
        defineThemes(build);
        defineGroups(build);
        for (const animation of build.animations.values()) defineAnimation(build, animation);
        // Helpers stand ahead of the pages, since C needs a function declared before its first
        // call. They keep the order of HELPERS, whatever order they were asked for in.
        for (const [name, text] of Object.entries(HELPERS)) if (build.helpers.has(name)) build.text(text);
        defineWatch(build);
        for (const page of build.pages) definePage(build, page);
        for (const verb of hasLifetime(build) ? (['create', 'delete', 'tick'] as const) : (['tick'] as const)) defineDispatch(build, screens, verb);
        // Screens count from 0 here and from 1 in the enum: tick_screen(0) ticks the screen with
        // id 1.
        build.block('void tick_screen(int screen_index) {', () => build.line('tick_screen_by_id((enum ScreensEnum)(screen_index + 1));'));
        build.line();
        build.block('void create_screens(void) {', () => {
            // LVGL applies the theme to an object as it is created, so the dark theme must be set
            // before the first screen is made. Fonts and groups also come first, as the screens'
            // code may use them.
            if (build.project.settings.general.darkTheme) setDarkTheme(build);
            if (hasFonts && hasLoadedFonts(build)) build.line('load_fonts();');
            if (getGroups(build).length > 0) build.line('ui_create_groups();');
            // Without flows nobody makes the first one when it is shown.
            const isNeeded = (screen: Page) => !hasLifetime(build) || screen.createAtStart || (!build.hasFlowSupport && screen === screens[0]);
            // Without lifetime support every screen is made here. With it, those marked
            // createAtStart are, and the first one too if there are no flows; the rest are left
            // for a later call.
            for (const screen of screens.filter(isNeeded)) build.line(`${names.getPageFunction('create', screen)}();`);
        });
        if (hasThemes(build)) defineThemeChange(build, screens);
    });
    return addRequirements(build, text);
}

/** As the editor shows the screens. A program that wants another theme sets it later. */
function setDarkTheme(build: LVGLBuild): void {
    const prefix = build.code.isV9 ? 'lv_display' : 'lv_disp';
    const colors = ['BLUE', 'RED'].map(name => `lv_palette_main(LV_PALETTE_${name})`).join(', ');
    build.line(`${prefix}_t *display = ${prefix}_get_default();`);
    build.line(`${prefix}_set_theme(display, lv_theme_default_init(display, ${colors}, true, LV_FONT_DEFAULT));`);
}

function definePage(build: LVGLBuild, page: Page): void {
    const { names } = build;
    const { events, create, tick } = build.pageCodes.get(page)!;
    const isScreen = !page.isUsedAsUserWidget;
    const isDeletable = isScreen && hasLifetime(build);
    const begin = (verb: 'create' | 'tick') => {
        // A tick can come before the screen is made or after it is deleted. The pointer is zero
        // then, and the function returns before it touches the flow state or any object.
        if (isDeletable && verb === 'tick') build.line(`if (!${getObject(build, page)}) return;`);
        if (isScreen && build.hasFlowSupport) build.line(`void *flowState = getFlowState(0, ${build.assets.getFlowIndex(page)});`);
        // A screen makes flowState and state as local variables, while a user widget must get them
        // as parameters of the same names. The casts to void stop warnings where the page's code
        // uses neither.
        if (isScreen && hasState(build, page)) build.line(`${names.getStateType(page)} *state = &${names.getStateVariable(page)};`);
        if (build.hasFlowSupport) build.line('(void)flowState;');
        if (hasState(build, page)) build.line('(void)state;');
    };
    const define = (verb: 'create' | 'tick', text: string) => {
        build.block(`${head(build, page, verb)} {`, () => {
            begin(verb);
            // An empty user widget, or one whose objects nobody asks for.
            if (!isScreen) for (const parameter of verb === 'create' ? ['parent_obj', 'startWidgetIndex'] : ['startWidgetIndex']) if (!text.includes(parameter)) build.line(`(void)${parameter};`);
            build.text(text);
            if (isScreen && verb === 'create') watchObjects(build, page);
        });
        build.line();
    };
    // The unload function is static and no header declares it, so it has to stand above any events
    // or create code that names it.
    if (isDeletable) defineDeletion(build, page);
    build.text(events);
    define('create', create);
    define('tick', tick);
}

/**
 * The first index that the table gives for a screen is taken as the screen's own object, so each
 * screen needs at least one.
 */
const getObject = (build: LVGLBuild, screen: Page): string => `objects.${build.names.getMembers(build.table)[build.table.getIndexesOf(screen)[0]!]}`;

/** The objects go a little later: it may be one of them that asks for it. Until then the screen can be made again. */
function defineDeletion(build: LVGLBuild, page: Page): void {
    const screen = getObject(build, page);
    build.block(`${head(build, page, 'delete')} {`, () => {
        build.line(`if (!${screen}) return;`);
        build.line(`lv_obj_${build.code.isV9 ? 'delete' : 'del'}_async(${screen});`);
        // Tick, delete and create_screen_by_id all test this pointer, so it is cleared at once and
        // not when LVGL carries out the deletion.
        build.line(`${screen} = 0;`);
        if (build.hasFlowSupport) build.line(`deletePageFlowState(${build.assets.getFlowIndex(page)});`);
    });
    build.line();
    if (!page.deleteOnScreenUnload) return;
    build.block(`static void ${build.names.getPageFunction('unload', page)}(lv_event_t *e) {`, () => {
        build.line('(void)e;');
        build.line(`${build.names.getPageFunction('delete', page)}();`);
    });
    build.line();
}

function defineDispatch(build: LVGLBuild, screens: readonly Page[], verb: 'create' | 'delete' | 'tick'): void {
    build.block(`void ${verb}_screen_by_id(enum ScreensEnum screenId) {`, () => {
        for (const [index, screen] of screens.entries()) {
            // Making a screen that is still there would overwrite its pointers and leave the old
            // objects behind. Delete needs no test here, because the page's own function has one.
            // The second screen's line begins with if (screenId == 2 && !objects.
            const isMissing = verb === 'create' ? ` && !${getObject(build, screen)}` : '';
            build.line(`if (screenId == ${index + 1}${isMissing}) ${build.names.getPageFunction(verb, screen)}();`);
        }
        if (screens.length === 0) build.line('(void)screenId;');
    });
    build.line();
}

function defineGroups(build: LVGLBuild): void {
    const groups = getGroups(build);
    if (groups.length === 0) return;
    build.line('groups_t groups;');
    build.line();
    build.block('void ui_create_groups(void) {', () => {
        // Globals start at zero in C, so the first call creates each group. A later call keeps the
        // groups that exist, with the objects in them.
        for (const group of groups.map(({ name }) => `groups.${build.names.getGroup(name)}`)) build.line(`if (!${group}) ${group} = lv_group_create();`);
    });
    build.line();
}

function defineAnimation(build: LVGLBuild, { name, settings }: { name: string; settings: [name: string, value: number][] }): void {
    build.block(`lv_anim_t *${name}(void) {`, () => {
        // All callers share this one struct. It is filled on the first call, and a change made
        // through the returned pointer is still there for the next caller.
        build.line('static lv_anim_t anim;');
        build.line('static bool is_initialized = false;');
        build.block('if (!is_initialized) {', () => {
            build.line('lv_anim_init(&anim);');
            for (const [setting, value] of settings) build.line(`lv_anim_set_${setting}(&anim, ${value});`);
            build.line('is_initialized = true;');
        });
        build.line('return &anim;');
    });
    build.line();
}

function defineThemes(build: LVGLBuild): void {
    if (!hasThemes(build)) return;
    const { project } = build;
    const { themes, colors } = colorsOf(build);
    build.block(`uint32_t theme_colors[${themes.length}][${colors.length}] = {`, () => {
        // Turns #ff8000 into 0xff8000, which C reads as a number. Themes are rows and colours are
        // columns, in the same order as in the enums of the header.
        for (const theme of themes) build.line(`{ ${colors.map(color => project.projectWithThemes.getThemeColor(theme.objID, color.objID).replace('#', '0x')).join(', ')} },`);
    }, '};');
    if (!build.hasFlowSupport) build.line('uint32_t active_theme_index = 0;');
    build.line();
}

/** Sets every colour again that comes from the theme: on each screen, and in each user widget that stands there. */
function defineThemeChange(build: LVGLBuild, screens: readonly Page[]): void {
    const { names } = build;
    const members = names.getMembers(build.table);
    build.line();
    build.block('void change_color_theme(uint32_t theme_index) {', () => {
        // Stored before any colour is written, so that code below that reads active_theme_index
        // gets the new theme.
        if (!build.hasFlowSupport) build.line('active_theme_index = theme_index;');
        else build.line('(void)theme_index;');
        for (const screen of screens) if (isColored(build, screen)) recolor(build, screen, undefined);
        // Updates that belong to no page are written once, outside the screens' blocks, so they
        // can't use startWidgetIndex or state.
        for (const { page, write } of build.colorUpdates) if (!page) write();
        // Relies on the table naming the screens' objects first, in the order of screensOf.
        // Screens that don't exist at the moment are skipped.
        for (const [index] of screens.entries()) build.line(`if (objects.${members[index]}) lv_obj_invalidate(objects.${members[index]});`);
    });
}

const innerPages = (build: LVGLBuild, page: Page) => build.table.getUserWidgets(page);

/**
 * Looks through nested user widgets to any depth, so one without themed colours of its own still
 * counts if another inside it has some.
 */
const isColored = (build: LVGLBuild, page: Page): boolean =>
    build.colorUpdates.some(update => update.page === page) || innerPages(build, page).some(({ page: inner }) => isColored(build, inner));

/** The index where the objects of a user widget begin is that of all around it, and of its own. */
function recolor(build: LVGLBuild, page: Page, around: { start: number; state: string | undefined } | undefined): void {
    const { names } = build;
    // The braces give each level its own startWidgetIndex and state, which hide those around it
    // and don't clash with those of a sibling.
    build.block('{', () => {
        if (around) {
            build.line(`int startWidgetIndex = ${around.start};`);
            build.line('(void)startWidgetIndex;');
        }
        if (hasState(build, page)) {
            // For a screen this is its global variable, for a user widget the path to its place
            // inside that variable.
            build.line(`${names.getStateType(page)} *state = &${around?.state ?? names.getStateVariable(page)};`);
            build.line('(void)state;');
        }
        // Grouped so that one check of a widget covers all its colours. An update that has a page
        // must therefore have a widget too.
        const updates = groupBy(build.colorUpdates.filter(update => update.page === page), update => update.widget!);
        for (const [widget, ofWidget] of updates) build.ifThere(widget, () => ofWidget.forEach(update => update.write()));
        const states = getInnerStates(build, page);
        for (const { widget, page: inner, index } of innerPages(build, page)) {
            if (!isColored(build, inner)) continue;
            // A user widget that keeps nothing isn't in this list, so it gets no path; hasState is
            // false for it as well, so none is asked for. Otherwise the path grows by one name for
            // each level, as in main_state.panel.button.
            const own = states.find(each => each.widget === widget);
            const outer = around?.state ?? names.getStateVariable(page);
            // The start is a finished total, worked out while building: a user widget at index 4
            // of a screen starts at 0 + 4 + 1 = 5, and one at index 2 inside it starts at 5 + 2 +
            // 1 = 8.
            recolor(build, inner, { start: (around?.start ?? 0) + index + 1, state: own && `${outer}.${own.name}` });
        }
    });
}
