import { C99_KEYWORDS, C_LIBRARY, isNumberMacro } from '../../../base/common/c-names.ts';
import { getName, NamingConvention } from '../../../build/common/code/code-text.ts';
import { takeFree } from '../../../build/common/code/identifiers.ts';
import type { Enum } from '../../../flow/common/variables/enum.ts';
import type { ProjectVariables } from '../../../flow/common/variables/project-variables.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { NO_FONT } from '../program/fonts.ts';
import { TRANSPARENT } from '../program/colors.ts';
import type { Program } from '../program/program.ts';
import type { LiteVariable } from '../values/code.ts';

/** What headers replace wherever it stands, also in structures, counts as well. */
const KEYWORDS = new Set([...C99_KEYWORDS, 'NULL', 'EOF', 'errno', 'stderr', 'stdin', 'stdout']);

/** What the generated code uses of the C library, and its own parts that are in every program. */
const USED = (
    'int8_t int16_t int32_t int64_t uint8_t uint16_t uint32_t uint64_t size_t va_list FILE strcmp strncmp strncpy String_format String_vformat System_getTick ' +
    'ui_init ui_tick on_start selected_page fonts styles global_vars global_vars_t delay_t get_str_prop get_bool_prop get_int_prop'
).split(' ');

/** How the generated code calls what the user has given no name, or one that needs none in C. */
function* eachMadeName(program: Program): Generator<string> {
    const { colors, themes, fonts, styles } = new Names(program);
    yield* [...colors, ...themes, ...fonts, ...styles];
    for (const font of fonts) for (const part of ['', '_pixels', '_glyphs', '_groups']) yield font.toLowerCase() + part;
    for (const { name } of program.properties.list) yield name;
    for (const { name } of [...program.delays, ...program.watches]) yield* [name, `${name}_tick`];
    for (const { name } of [...program.routines, ...program.loops]) yield name;
}

export const namesOfEnums = ({ project }: Pick<Program, 'project'>): readonly Enum[] => (project.variables as ProjectVariables).enums;

/**
 * Reports what C can't take as a name. Pages, actions and variables are called in the program as in the project, so that the code around finds them.
 */
export function checkNames(program: Program): void {
    const { problems, pages, actions, variables } = program;
    const taken = new Set([...USED, ...eachMadeName(program)]);
    const check = (object: QelObject, name: string, names?: Set<string>, made = name) => {
        const isTaken = names && (names.has(made) || /^qelgui_/i.test(made) || (names === taken && C_LIBRARY.has(made)));
        if (!/^[A-Za-z_]\w*$/.test(name)) problems.report(object, `"${name}" can't be a name in C: it takes letters, digits and "_"`);
        else if (KEYWORDS.has(made) || isNumberMacro(made)) problems.report(object, `"${name}" can't be a name in C, where it has a meaning of its own`);
        else if (isTaken) problems.report(object, `"${name}" can't be used: something else in the program has the name "${made}"`);
        names?.add(made);
    };
    for (const owner of namesOfEnums(program)) {
        check(owner, owner.name, taken);
        for (const member of owner.members) check(member, member.name, taken, `${owner.name}_${member.name}`);
    }
    for (const { action, name } of actions) check(action, name, taken);
    for (const { page } of pages)
        for (const made of [`show_page_${page.name}`, ...['page', 'widgets', 'page_local_vars', 'page_on_event'].map(part => `${page.name}_${part}`)]) check(page, page.name, taken, made);
    const fields = new Set<string>();
    for (const { object, name, place } of variables)
        if (place !== 'native') check(object, name, fields);
        else for (const part of ['get', 'set']) check(object, name, taken, `${part}_${name}`);
    for (const { locals } of pages) for (const { object, name } of locals) check(object, name);
    // Here they stand alone, and would hide what has the same name. Functions that nothing calls may be hidden.
    for (const { parameters, locals } of actions) {
        const names = new Set(taken);
        for (const { object, name } of [...parameters, ...locals]) check(object, name, names);
    }
}

const upper = (prefix: string, name: string) => getName(prefix, name, NamingConvention.UnderscoreUpperCase);
const lower = (name: string) => getName('', name, NamingConvention.UnderscoreLowerCase);

/** How the program calls what has no part in the code around: names that C can't take become similar ones. */
export class Names {
    readonly colors: readonly string[];
    readonly themes: readonly string[];
    readonly fonts: readonly string[];
    readonly styles: readonly string[];
    /** The variable that holds the name of a theme, beside those of each action. */
    readonly theme: string;
    /** The structures that hold the variables of actions beyond a call. */
    readonly kept = new Map<Flow, string>();
    private readonly copying = new Set<Flow>();

    constructor({ looks, actions }: Program) {
        const taken = new Set<string>();
        let ownColors = 0;
        this.colors = looks.colors.list.map(({ text, isThemed }) => takeFree(taken, isThemed ? upper('COLOR_', text) : `_COLOR_NON_THEME_${++ownColors}`));
        this.themes = looks.colors.themes.map(({ name }) => takeFree(taken, `${lower(name).replace(/^(?=\d|$)/, '_')}_colors`));
        this.fonts = looks.fonts.map(({ font }) => takeFree(taken, upper('FONT_', font.name)));
        let ownStyles = 0;
        this.styles = looks.styles.map(({ style }) => takeFree(taken, style.name ? upper('STYLE_', style.name) : `_STYLE_${++ownStyles}`));
        this.theme = takeFree(new Set(actions.flatMap(({ parameters, locals }) => [...parameters, ...locals]).map(({ name }) => name)), 'theme');
        for (const { action, name, keepsVariables, copiesTexts } of actions) {
            if (keepsVariables) this.kept.set(action, `${name}_vars`);
            if (copiesTexts) this.copying.add(action);
        }
    }

    getColor(number: number): string {
        return number === TRANSPARENT ? 'QELGUI_TRANSPARENT' : this.colors[number]!;
    }

    getFont(number: number): string {
        return number === NO_FONT ? 'QELGUI_NO_FONT' : this.fonts[number]!;
    }

    /** Whether the action uses a copy of a text that it is given. */
    isCopied({ place, type, flow }: LiteVariable): boolean {
        return place === 'parameter' && type === 'string' && this.copying.has(flow!);
    }

    readonly getVariable = (variable: LiteVariable): string => {
        const { place, name, flow } = variable;
        if (place === 'native') return `get_${name}()`;
        if (place === 'global') return `global_vars.${name}`;
        const kept = this.kept.get(flow!);
        if (kept) return `${kept}.${name}`;
        if (this.isCopied(variable)) return `${name}_text`;
        return flow instanceof Page ? `${flow.name}_page_local_vars.${name}` : name;
    };
}
