/*
 * Writes the C table that tells the flow engine what a project has, along with the arrays and
 * functions that the table points to. findNeeds first goes through the LVGL actions in the flows
 * to learn what is looked up by name at run time. buildFlowProjectDef then writes the helpers into
 * a captured text, collects the members of the table on the way and writes the table last. Without
 * flow support both exported functions return an empty text.
 */
import { LVGLActionComponent } from '../../../lvgl-widgets/common/actions/lvgl-action-component.ts';
import { getLvglIdentifiers } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import { escapeCString } from '../../../lvgl-widgets/common/properties/c-strings.ts';
import { isExpression } from '../../../lvgl-widgets/common/properties/lvgl-expression-property.ts';
import { BUILT_IN_FONTS, lvglPropertiesMap, text_font_property_info } from '../../../lvgl-widgets/common/styles/catalog.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getGroups } from './groups.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { getBitmaps, getFonts } from './resources.ts';
import { addRequirements } from './requirements.ts';
import { hasLifetime, hasThemes, screensOf } from './screens.ts';

/*
 * The flow engine of a device knows the code of a project by one table, which says what there is: projects differ in that.
 */

/** What flows find by names while they run. */
type Named = 'screen' | 'object' | 'group' | 'style' | 'image' | 'font';

/**
 * Filled by findNeeds and addStyleNeeds. A kind that isn't noted here gets neither a list of names
 * nor a finder in C.
 */
interface Needs {
    names: Set<Named>;
    /** Texts in which the names of LVGL's own fonts may stand. */
    fontTexts: string[];
    /**
     * One action of this kind in any flow is enough to set it.
     */
    turnsImages: boolean;
}

/** What is chosen in the editor has numbers; images and fonts, and whatever an expression chooses, have names. */
function findNeeds(build: LVGLBuild): Needs {
    const { assets } = build;
    const needs: Needs = { names: new Set(), fontTexts: [], turnsImages: false };
    // The list of flows can have empty places, which contribute no components.
    const components = assets.lists.flows.flatMap(flow => (flow ? assets.getFlowNumbers(flow).components : []));
    for (const { component } of components) {
        if (!(component instanceof LVGLActionComponent)) continue;
        for (const action of component.actions) {
            if (action.definition?.turnsImages) needs.turnsImages = true;
            for (const { name, type } of action.definition?.properties ?? []) {
                // A screen picked in the editor adds nothing to the names; one that an expression
                // yields adds 'screen', and screen_names is written later.
                const isComputed = isExpression(action, name);
                if (type === 'image') {
                    needs.names.add('image');
                    // Counts it among the images that are shown, on which settings of LVGL depend.
                    if (!isComputed) build.getImageAccessor(action, String((action as unknown as Record<string, unknown>)[name]));
                } else if (type.startsWith('widget') && isComputed) needs.names.add('object');
                else if ((type === 'screen' || type === 'group' || type === 'style') && isComputed) needs.names.add(type);
                else if (type === 'style-value') addStyleNeeds(needs, action as unknown as Record<string, unknown>, isExpression(action, 'property'), name);
            }
        }
    }
    return needs;
}

/**
 * What a style value is depends on the property beside it. If the property is itself an
 * expression, the value could be an image or a font, so both kinds are added.
 */
function addStyleNeeds({ names, fontTexts }: Needs, action: Record<string, unknown>, isAnyProperty: boolean, valueName: string): void {
    const info = lvglPropertiesMap.get(String(action.property));
    if (isAnyProperty || info?.type === PropertyType.ObjectReference) names.add('image');
    // Past this line the value is a font or might be one, so its text is kept to be searched for
    // built-in fonts.
    if (!isAnyProperty && info !== text_font_property_info) return;
    names.add('font');
    fontTexts.push(String(action[valueName] ?? ''));
}

/**
 * C accepts an extern object of a struct that isn't defined yet, so this declaration doesn't
 * depend on the engine's header.
 */
export function buildFlowProjectDecl(build: LVGLBuild): string {
    if (!build.hasFlowSupport) return '';
    return '// What the flow engine needs to know of the project: qel_flow_init takes it\nextern const struct qel_flow_project flow_project;\n';
}

/** The table has what the templates name, so it stands behind that in the same file. */
export function buildFlowProjectDef(build: LVGLBuild, wanted: ReadonlySet<string>): string {
    if (!build.hasFlowSupport) return '';
    const { assets, project, table } = build;
    const screens = screensOf(build);
    const groups = getGroups(build);
    const { styles } = getLvglIdentifiers(project);
    const needs = findNeeds(build);
    const nativeVariables = assets.lists.nativeGlobalVariables;
    // Pairs of a member and the C expression for it, written out unquoted at the end. The cast of
    // `objects` lets the engine go through a struct of pointers as if it were an array.
    const members: [name: string, value: string | number][] = [
        ['assets', 'assets'],
        ['assets_size', 'sizeof(assets)'],
        ['objects', '(lv_obj_t **)&objects'],
        ['object_count', table.screens.identifiers.length]
    ];
    // Captured rather than written at once, because addRequirements works on the finished text.
    // Whatever a member refers to is written before the table, since C wants names declared before
    // their use.
    const text = build.capture(() => {
        const defineNames = (kind: Named, list: readonly string[]) => {
            // An empty list is skipped too, as an array without elements isn't valid in standard C
            // before C23.
            if (!needs.names.has(kind) || list.length === 0) return;
            build.block(`static const char *const ${kind}_names[] = {`, () => list.forEach(name => build.line(`${escapeCString(name)},`)), '};');
            build.line();
            members.push([`${kind}_names`, `${kind}_names`]);
        };
        // The position is the screen and the value its flow: two screens with flows 0 and 3 give {
        // 0, 3 }.
        if (screens.length > 0) {
            build.line(`static const uint16_t screen_flows[] = { ${screens.map(screen => assets.getFlowIndex(screen)).join(', ')} };`);
            build.line();
            members.push(['screen_count', screens.length], ['screen_flows', 'screen_flows']);
        }
        // The function takes positions from 0 while the enum begins at 1, so position 0 becomes
        // create_screen_by_id(1).
        if (hasLifetime(build)) {
            build.block('static void create_screen(int screen) {', () => build.line('create_screen_by_id((enum ScreensEnum)(screen + 1));'));
            build.line();
            members.push(['create_screen', 'create_screen']);
        }
        if (groups.length > 0) members.push(['groups', '(lv_group_t **)&groups'], ['group_count', groups.length]);
        // `actions` is defined by another template. Without that template among the wanted ones,
        // the table would name something that doesn't exist; the conditions below guard against
        // the same.
        if (wanted.has('LVGL_ACTIONS_ARRAY_DEF') && assets.deviceActions.length > 0) members.push(['actions', 'actions'], ['action_count', assets.deviceActions.length]);
        // The count is one more than the number of variables: 3 variables give 4, and none still
        // gives 1.
        if (wanted.has('LVGL_NATIVE_VARS_TABLE_DEF')) members.push(['native_vars', 'native_vars'], ['native_var_count', nativeVariables.length + 1]);
        if (wanted.has('LVGL_STYLES_DEF') && styles.length > 0) {
            // Prototypes suffice here, as the table only takes the addresses of these functions.
            for (const name of ['add_style', 'remove_style']) {
                build.line(`void ${name}(lv_obj_t *obj, int32_t styleIndex);`);
                members.push([name, name]);
            }
            build.line();
            members.push(['style_count', styles.length]);
        }
        if (hasThemes(build)) members.push(['change_color_theme', 'change_color_theme']);
        if (needs.names.has('image') && wanted.has('LVGL_IMAGES_DECL') && getBitmaps(assets.lists.projects).length > 0) {
            defineFinder(build, 'find_image', 'const void *', getBitmaps(assets.lists.projects).length, 'images', 'img_dsc');
            members.push(['find_image', 'find_image']);
        }
        // Naming a font of LVGL makes the program link it, so only those whose names occur in the
        // collected texts are taken.
        const builtIn = BUILT_IN_FONTS.filter(name => needs.fontTexts.some(text => text.includes(name)));
        const fontCount = getFonts(assets.lists.projects).length;
        if (needs.names.has('font') && wanted.has('LVGL_FONTS_DECL') && builtIn.length + fontCount > 0) {
            defineFinder(build, 'find_font', 'const lv_font_t *', fontCount, 'fonts', 'font_ptr', () => {
                for (const name of builtIn) build.line(`if (strcmp(name, ${escapeCString(name)}) == 0) return &lv_font_${name.toLowerCase()};`);
            });
            members.push(['find_font', 'find_font']);
        }
        // A name's place in its list is the number of what it names. The screens must therefore
        // keep the order that screen_flows has.
        defineNames('screen', screens.map(({ name }) => name));
        defineNames('object', table.screens.identifiers);
        defineNames('group', groups.map(({ name }) => name));
        defineNames('style', styles.map(({ name }) => name));
        // Members that were not collected are missing from the initializer, and C sets them to 0.
        build.block('const qel_flow_project_t flow_project = {', () => members.forEach(([name, value]) => build.line(`.${name} = ${value},`)), '};');
    });
    return addRequirements(build, text, needs.turnsImages);
}

/**
 * Writes a C function that searches a table by name and returns 0 for an unknown one. findMore
 * adds lines behind the loop, so an entry of the project wins over a built-in font with the same
 * name.
 */
function defineFinder(build: LVGLBuild, name: string, type: string, count: number, list: string, member: string, findMore = () => {}): void {
    build.block(`static ${type}${name}(const char *name) {`, () => {
        // A project without fonts of its own has a count of 0; find_font then consists of the
        // comparisons with built-in fonts alone.
        if (count > 0)
            build.block(`for (int i = 0; i < ${count}; i++) {`, () => build.line(`if (strcmp(${list}[i].name, name) == 0) return ${list}[i].${member};`));
        findMore();
        build.line('return 0;');
    });
    build.line();
}
