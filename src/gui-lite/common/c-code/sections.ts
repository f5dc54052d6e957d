/*
 * Puts together the C header and the C source of a program from what the other printers write.
 * `SectionPrinter` creates the names and printers once and shares them, so that a declaration and
 * its uses agree. The order of the sections in `buildDef` follows from C, where things must be
 * declared before they are used. In the running program, `ui_init` has to be called first: it
 * prepares the context, the variables and the first page. After that, each `ui_tick` handles
 * delays, watches, the pointer and the page.
 */
import { Build } from '../../../build/common/code/code-text.ts';
import type { Program } from '../program/program.ts';
import type { PropertyKind } from '../program/properties.ts';
import { sizeOfText } from '../program/variables.ts';
import { Names, namesOfEnums } from './names.ts';
import { writeLooks } from './print-looks.ts';
import { PagePrinter } from './print-pages.ts';
import { setsTheme, StepPrinter, writeSetColors } from './print-steps.ts';
import { printParameters, printPlace, printType } from './print-variables.ts';

/**
 * `name` is both the C function and the field of the context that points to it. `type` brings its
 * own blank or star, and `otherwise` is the answer for a number that is no property of this kind,
 * `_PROP_NONE` included.
 */
const ACCESSORS: readonly [kind: PropertyKind, type: string, name: string, otherwise: string][] = [
    ['string', 'const char *', 'get_str_prop', 'NULL'],
    ['boolean', 'bool ', 'get_bool_prop', 'false'],
    ['integer', 'int ', 'get_int_prop', '0']
];

/** Without blanks in empty lines. */
class CodeText extends Build {
    override line(text: string): void {
        if (text) super.line(text);
        else this.text('\n');
    }
}

/** Writes the code of a lite project. */
export class SectionPrinter {
    private readonly names: Names;
    private readonly steps: StepPrinter;
    private readonly pages: PagePrinter;

    constructor(private readonly program: Program) {
        // The order matters: both printers take the names, and the one for pages also takes the
        // one for steps.
        this.names = new Names(program);
        this.steps = new StepPrinter(program, this.names);
        this.pages = new PagePrinter(this.names, this.steps);
    }

    /** The header. */
    buildDecl(): string {
        const { program } = this;
        const build = new CodeText();
        const writeLines = (...lines: string[]) => lines.forEach(line => build.line(line));
        // The brace of `extern "C"` opened here is closed by the last lines of the header. All
        // declarations between them get C linkage, so that C++ code can call the functions.
        writeLines('#pragma once', '', '#include <inttypes.h>', '#include <stdbool.h>', '', '#include "qel-gui-lite.h"', '', '#ifdef __cplusplus', 'extern "C" {', '#endif', '');
        for (const { name, members } of namesOfEnums(program)) {
            build.blockStart('typedef enum {');
            // C knows no empty enumerations.
            if (members.length === 0) build.line(`${name}_NONE`);
            // A member with an automatic value is left to C, which counts on from the one before:
            // after `= 5` comes 6.
            for (const member of members) build.line(`${name}_${member.name}${member.automaticValue ? '' : ` = ${member.value}`},`);
            build.blockEnd(`} ${name};`);
            build.line('');
        }
        // Comes after the enumerations, since a variable, like a parameter of an action below, can
        // have one of them as its type.
        this.writeVariablesDecl(build);
        if (program.actions.length > 0) {
            build.line('// User actions');
            // Native actions are declared as well, although `writeActions` gives them no body: the
            // steps call them like the others.
            for (const action of program.actions) build.line(`void ${action.name}(${printParameters(action)});`);
            build.line('');
        }
        build.line('// Page show helpers');
        for (const { page } of program.pages) build.line(`void show_page_${page.name}(void);`);
        writeLines('', 'void ui_init(void);', 'void ui_tick(int mouse_x, int mouse_y, bool mouse_pressed);', '', '#ifdef __cplusplus', '}', '#endif');
        return build.result;
    }

    /**
     * The variables that are members of `global_vars`. Native ones aren't stored there and are
     * reached through functions.
     */
    private get ownVariables() {
        return this.program.variables.filter(({ place }) => place === 'global');
    }

    private writeVariablesDecl(build: Build): void {
        const { ownVariables } = this;
        if (ownVariables.length > 0) {
            build.blockStart('typedef struct {');
            for (const { type, name, size } of ownVariables) build.line(`${printPlace(type, name, size)};`);
            build.blockEnd('} global_vars_t;');
            for (const line of ['', 'extern global_vars_t global_vars;', '']) build.line(line);
        }
        for (const { type, name, place } of this.program.variables) {
            if (place !== 'native') continue;
            const [result, separator] = [printType(type), type === 'string' ? '' : ' '];
            // `buildDef` writes no body for this pair; the application has to supply both
            // functions. A text gives `const char *get_title(void);`, a whole number `int
            // get_count(void);`.
            build.line(`${result}${separator}get_${name}(void);`);
            build.line(`void set_${name}(${result}${separator}value);`);
            build.line('');
        }
    }

    /** The source. What it includes comes before it. */
    buildDef(): string {
        const { program, names, steps, pages, ownVariables } = this;
        const build = new CodeText();
        const writeLines = (...lines: string[]) => lines.forEach(line => build.line(line));
        writeLines('#include <stdio.h>', '#include <stdarg.h>', '#include <string.h>', '');
        // `selected_page` is static and therefore NULL until `ui_init` sets it. As `ui_tick` calls
        // through it without a check, `ui_init` has to run before.
        writeLines('static uint8_t qelgui_state_buffer[1024];', 'static qelgui_ctx_t qelgui_ctx;', 'static void (*selected_page)(qelgui_ctx_t *ctx);', '');
        if (ownVariables.length > 0) {
            steps.variables.writeValues(build, 'global_vars_t global_vars', ownVariables);
            build.line('');
        }
        // Has to precede the pages, whose widgets name the constants of the styles.
        writeLooks(build, program, names);
        build.line('// Widget properties enum');
        build.line('');
        build.blockStart('enum {');
        // `_PROP_NONE` comes first and so is 0, the value C gives to fields that are left out. A
        // widget without a certain property thus refers to none.
        for (const name of ['_PROP_NONE', ...program.properties.list.map(({ name }) => name)]) build.line(`${name},`);
        build.blockEnd('};');
        build.line('');
        for (const page of program.pages) pages.writeDeclaration(build, page);
        build.line('// Page show helpers');
        for (const { page } of program.pages) {
            build.blockStart(`void show_page_${page.name}(void) {`);
            // Shows nothing by itself; the page appears with the next `ui_tick` that calls through
            // the pointer.
            build.line(`selected_page = ${page.name}_page;`);
            build.blockEnd('}');
        }
        build.line('');
        // Delays, routines and loops can call each other in a circle, so no order of the bodies
        // would do without prototypes. The kept variables follow before the first body that may
        // read them.
        steps.writePrototypes(build);
        this.writeKeptVariables(build);
        steps.writeDelays(build);
        steps.writeRoutines(build);
        this.writeActions(build);
        this.writeWatches(build);
        for (const page of program.pages) pages.writeFunction(build, page);
        this.writeAccessors(build);
        this.writeStart(build);
        this.writeInit(build);
        this.writeTick(build);
        return build.result;
    }

    /** Delays and the like use them when the call has ended. */
    private writeKeptVariables(build: Build): void {
        for (const { action, keepsVariables, parameters, locals } of this.program.actions) {
            // An action has one static structure, not one for each call: a new call fills it
            // again. Other actions have ordinary local variables.
            if (!keepsVariables) continue;
            build.line(`// Variables of ${action.name}`);
            build.blockStart('static struct {');
            // A text parameter becomes an array here, not a pointer, because the text of the
            // caller may be gone when a delay reads it.
            for (const { type, name, size } of [...parameters, ...locals]) build.line(`${printPlace(type, name, sizeOfText(size))};`);
            build.blockEnd(`} ${this.names.kept.get(action)};`);
            build.line('');
        }
    }

    private writeActions(build: Build): void {
        // Native actions are left out, as their code isn't generated.
        const own = this.program.actions.filter(({ isNative }) => !isNative);
        if (own.length > 0) build.line('// User actions');
        const { names, steps } = this;
        for (const action of own) {
            build.line(`// Action ${action.name}`);
            build.blockStart(`void ${action.name}(${printParameters(action)}) {`);
            if (action.keepsVariables) {
                // Parameters are stored before the locals get their values, since a default may be
                // calculated from a parameter.
                for (const { type, name, size } of action.parameters) {
                    const place = `${names.kept.get(action.action)}.${name}`;
                    if (type === 'string') steps.variables.writeCopy(build, place, name, sizeOfText(size));
                    else build.line(`${place} = ${name};`);
                }
                // Sets all locals on each call, including constant ones, because the structure
                // still holds the values of the call before.
                steps.variables.writeAll(build, action.locals);
            } else steps.variables.writeLocals(build, action);
            // Taken after the declarations, so that a name which merely appears there doesn't
            // count as used by the steps.
            const start = build.result.length;
            steps.write(build, action.steps);
            // Compilers warn of what nobody uses.
            const used = build.result.slice(start);
            // Members of a kept structure cause no such warning, and a copied parameter is already
            // read by its copy. For the rest, whole words are searched: `counter` in the steps
            // doesn't count as a use of `count`.
            const variables = action.keepsVariables ? [] : [...action.parameters, ...action.locals].filter(variable => !names.isCopied(variable));
            for (const { name } of variables) if (!new RegExp(`\\b${name}\\b`).test(used)) build.line(`(void)${name};`);
            build.blockEnd('}');
            build.line('');
        }
    }

    private writeWatches(build: Build): void {
        const { watches } = this.program;
        if (watches.length > 0) for (const line of ['// Watches', '']) build.line(line);
        for (const { name, value, steps } of watches) {
            const isText = value.type === 'string';
            build.blockStart(`void ${name}_tick(void) {`);
            // Makes the steps run on the first tick, whatever the value is. With the values 3, 3
            // and 4 on three ticks, they run on the first and the third.
            build.line('static bool first_time = true;');
            // A text is kept as a copy. A pointer would still lead to the same array after its
            // content has changed, and the change would go unnoticed.
            build.line(`static ${printPlace(value.type, 'last_state', sizeOfText(0))};`);
            build.line(`${printType(value.type)}${isText ? '' : ' '}current_state = ${this.steps.variables.printCode(value)};`);
            // Compares just as many characters as the copy can hold. If the whole of a longer text
            // were compared, it would differ from its shortened copy on each tick and run the
            // steps every time.
            build.blockStart(`if (first_time || ${isText ? `strncmp(last_state, current_state, ${sizeOfText(0) - 1})` : 'last_state'} != ${isText ? 0 : 'current_state'}) {`);
            build.line('first_time = false;');
            if (isText) this.steps.variables.writeCopy(build, 'last_state', 'current_state', sizeOfText(0));
            else build.line('last_state = current_state;');
            // The new state is stored before the steps run. If they change the watched value
            // themselves, the next tick notices that as a new change.
            this.steps.write(build, steps);
            build.blockEnd('}');
            build.blockEnd('}');
            build.line('');
        }
    }

    private writeAccessors(build: Build): void {
        build.line('// Widget properties accessors');
        build.line('');
        for (const [kind, type, name, otherwise] of ACCESSORS) {
            const properties = this.program.properties.of(kind);
            // A kind without properties gets no function; `writeInit` makes the same test and puts
            // NULL into the context instead.
            if (properties.length === 0) continue;
            build.blockStart(`static ${type}${name}(uint16_t prop) {`);
            build.blockStart('switch (prop) {');
            // The expression is evaluated on each call, so a widget gets the current value and
            // nothing has to be updated when a variable changes.
            for (const property of properties) build.line(`case ${property.name}: return ${this.steps.variables.printCode(property.value)};`);
            build.line(`default: return ${otherwise};`);
            build.blockEnd('}');
            build.blockEnd('}');
            build.line('');
        }
    }

    private writeStart(build: Build): void {
        const { start } = this.program;
        if (start.length === 0) return;
        build.line('// Start flows');
        build.line('');
        build.blockStart('static void on_start(void) {');
        // All start flows share the body of one function. The flag tells later flows that the
        // variable for the theme is declared already, so that theirs goes into a block. It is
        // updated after writing, because it speaks of the flows before.
        let hasTheme = false;
        for (const { flow, steps } of start) {
            build.line(`// Page ${(flow as { name?: string }).name}`);
            this.steps.write(build, steps, hasTheme);
            hasTheme ||= setsTheme(steps);
        }
        build.blockEnd('}');
        build.line('');
    }

    private writeInit(build: Build): void {
        const { program, names, ownVariables } = this;
        build.blockStart('void ui_init(void) {');
        build.line('qelgui_set_state_buffer(&qelgui_ctx, qelgui_state_buffer, sizeof(qelgui_state_buffer));');
        build.line('');
        for (const [kind, , name] of ACCESSORS) build.line(`qelgui_ctx.${name} = ${program.properties.of(kind).length > 0 ? name : 'NULL'};`);
        for (const line of ['', 'qelgui_ctx.long_press_time = 400;', 'qelgui_ctx.long_press_repeat_time = 100;', '']) build.line(line);
        // The program begins with the first theme, so there has to be at least one.
        writeSetColors(build, names.themes[0]!);
        for (const table of ['fonts', 'styles']) build.line(`qelgui_set_${table}(&qelgui_ctx, ${table}, sizeof(${table}) / sizeof(${table}[0]));`);
        // Compilers warn of what nobody uses.
        const structures = program.pages.flatMap(({ page, locals }) => (locals.length > 0 ? `${page.name}_page_local_vars` : []));
        // Searches the whole source written so far. A table that is passed on is followed by a
        // comma and a structure that is read by a point, while their definitions go on with `[` or
        // a blank and don't count. The first theme is left out of the check, as it was used just
        // above.
        const isUsed = (name: string) => new RegExp(`\\b${name}[.,]`).test(build.result);
        for (const name of [...names.themes.slice(1), ...structures]) if (!isUsed(name)) build.line(`(void)${name};`);
        build.line('');
        // Global variables come before those of pages, so that the latter can be calculated from
        // them. Both are ready before `on_start` runs its flows.
        this.steps.variables.writeLater(build, [...ownVariables, ...program.pages.flatMap(({ locals }) => locals)]);
        // Set before `on_start`, so that a start flow can still choose another page. The program
        // needs at least one page.
        build.line(`selected_page = ${program.pages[0]!.page.name}_page;`);
        if (program.start.length > 0) for (const line of ['', 'on_start();']) build.line(line);
        build.blockEnd('}');
        build.line('');
    }

    private writeTick(build: Build): void {
        const { delays, watches } = this.program;
        build.blockStart('void ui_tick(int mouse_x, int mouse_y, bool mouse_pressed) {');
        // Delays run before watches, so what a delay changes is noticed in the same tick. Both run
        // before the page function, which therefore already works with the new values.
        for (const { name } of [...delays, ...watches]) build.line(`${name}_tick();`);
        if (delays.length + watches.length > 0) build.line('');
        build.line('qelgui_pointer_input(&qelgui_ctx, mouse_x, mouse_y, mouse_pressed);');
        build.line('selected_page(&qelgui_ctx);');
        build.blockEnd('}');
    }
}
