/*
 * Translates the steps of flows into C statements and writes the functions around them: shared
 * routines, loops and delays. `write` is the centre: it puts routines with a single use in place,
 * then hands each step to `writeStep`, and branches and loops come back to it for their own steps.
 * Expressions and assignments go through `variables`. Nothing here blocks: a wait starts a timer,
 * and its following steps run from a tick function.
 */
import type { Build } from '../../../build/common/code/code-text.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Program } from '../program/program.ts';
import type { Counter, Step, Steps } from '../program/steps.ts';
import type { Names } from './names.ts';
import { printOperand, printText } from './print-code.ts';
import { VariablePrinter } from './print-variables.ts';

/** What runs only here stands here. */
function withOwnRoutines(steps: Steps): Step[] {
    // Goes on inside the routine, so a chain of routines with one use each becomes one flat list.
    // The condition has to fit the `uses > 1` in `writeRoutines` and `writePrototypes`: a routine
    // that was neither put in place nor written would be called without existing.
    return steps.flatMap(step => (step.kind === 'run' && step.routine.uses === 1 ? withOwnRoutines(step.routine.steps) : step));
}

/**
 * Looks at the outermost block alone. A theme set in a branch, a loop or a called routine declares
 * its variable inside other braces and can't clash with one here.
 */
export const setsTheme = (steps: Steps): boolean => withOwnRoutines(steps).some(({ kind }) => kind === 'set-theme');

/** Writes the steps of flows as statements. */
export class StepPrinter {
    /**
     * Open to the other printers, which write structures, copies and expressions with the same
     * names and defaults.
     */
    readonly variables: VariablePrinter;

    constructor(
        private readonly program: Program,
        private readonly names: Names
    ) {
        this.variables = new VariablePrinter(program.defaults, names);
    }

    /** `hasTheme`: the block has something of that kind already. */
    write(build: Build, steps: Steps, hasTheme = false): void {
        for (const step of withOwnRoutines(steps)) {
            // Each declares a variable: the second one needs a block of its own.
            const needsBlock = step.kind === 'set-theme' && hasTheme;
            // Set after `needsBlock` is worked out, so that the first theme step stands without
            // braces and the second is the first to get them.
            hasTheme ||= step.kind === 'set-theme';
            if (needsBlock) build.blockStart('{');
            this.writeStep(build, step);
            if (needsBlock) build.blockEnd('}');
        }
    }

    private writeStep(build: Build, step: Step): void {
        const { variables } = this;
        switch (step.kind) {
            case 'component':
                return writeComment(build, step.component);
            case 'set':
                return variables.writeAssignment(build, step.variable, step.value);
            case 'if':
                return this.writeBranches(build, step);
            case 'for':
                build.blockStart(`for (${this.printCounter(step.counter)}) {`);
                // The body is a new C block, so `hasTheme` starts again at false.
                this.write(build, step.steps);
                return build.blockEnd('}');
            case 'run':
                // Just routines that have a function arrive here; those with one use have been
                // replaced by their steps.
                return build.line(`${step.routine.name}();`);
            case 'continue':
                // Not the `continue` of C: it calls the function of the loop again. If that is
                // still running further up, the call merely notes that another round is due.
                return build.line(`${step.loop.name}();`);
            case 'wait':
                build.line(`${step.delay.name}.ticking = true;`);
                // Returns at once; the tick function of the delay runs the steps that follow. A
                // wait that is reached again while ticking moves the time. The duration is printed
                // as an operand because it is added: a conditional expression without parentheses
                // would take the sum as its test.
                return build.line(`${step.delay.name}.tick_time = System_getTick() + ${printOperand(step.milliseconds, this.names.getVariable)};`);
            case 'log':
                return build.line(`QELGUI_LOG(QELGUI_LOG_INFO, ${variables.printCode(step.text)});`);
            case 'call':
                build.line(`// Call action ${step.action.name}`);
                // `printCode` is an arrow function in a field, so it keeps its `this` when passed
                // to `map`.
                return build.line(`${step.action.name}(${step.values.map(variables.printCode).join(', ')});`);
            case 'show-page':
                // Changes just the pointer. `ui_tick` calls the page through it after delays and
                // watches have run.
                return build.line(`selected_page = ${step.page.name}_page;`);
            case 'set-theme':
                // The name is printed here already, so `writeTheme` receives C code and not the
                // bare name.
                return this.writeTheme(build, variables.printCode(step.name));
        }
    }

    private writeBranches(build: Build, { cases, otherwise }: Step & { kind: 'if' }): void {
        for (const [position, { condition, steps }] of cases.entries()) {
            if (position > 0) build.unindent();
            build.blockStart(`${position > 0 ? '} else ' : ''}if (${this.variables.printCode(condition)}) {`);
            // An empty case can't be dropped: its condition still keeps the later cases and
            // `otherwise` from running.
            if (steps.length > 0) this.write(build, steps);
            else build.line('// pass');
        }
        if (otherwise.length > 0) {
            build.unindent();
            build.blockStart('} else {');
            this.write(build, otherwise);
        }
        build.blockEnd('}');
    }

    private printCounter({ variable, from, condition, step, next }: Counter): string {
        const print = this.variables.printCode;
        // A native variable can be changed just through its `set_` function, so `++` and `+=` are
        // no use and the whole next value is passed. For others, a count from 0 to below 5 becomes
        // `n = 0; n < 5; n++`.
        if (variable.place === 'native') return `set_${variable.name}(${print(from)}); ${print(condition)}; set_${variable.name}(${print(next)})`;
        const name = this.names.getVariable(variable);
        return `${name} = ${print(from)}; ${print(condition)}; ${name}${this.printStep(step)}`;
    }

    private printStep(step: Counter['step']): string {
        if (typeof step !== 'number') return ` += ${this.variables.printCode(step)}`;
        // The sign moves into the operator: 1 gives `++`, -1 gives `--`, and -3 gives ` -= 3`.
        const [sign, size] = step > 0 ? ['+', step] : ['-', -step];
        return size === 1 ? sign + sign : ` ${sign}= ${size}`;
    }

    private writeTheme(build: Build, name: string): void {
        // Kept in a variable so that the expression is evaluated once, not again for each theme it
        // is compared with.
        build.line(`const char *${this.names.theme} = ${name};`);
        // The themes form one `else if` chain, which needs at least one of them. A name that fits
        // none leaves the colours as they are, though the refresh still follows.
        for (const [position, theme] of this.program.looks.colors.themes.entries()) {
            if (position > 0) build.unindent();
            build.blockStart(`${position > 0 ? '} else ' : ''}if (strcmp(${this.names.theme}, ${printText(theme.name)}) == 0) {`);
            writeSetColors(build, this.names.themes[position]!);
        }
        build.blockEnd('}');
        build.line('qelgui_refresh(&qelgui_ctx);');
    }

    /** What belongs to no other function. */
    writeRoutines(build: Build): void {
        const { loops } = this.program;
        const routines = this.program.routines.filter(({ uses }) => uses > 1);
        if (routines.length + loops.length === 0) return;
        for (const { name, steps } of routines) {
            build.blockStart(`static void ${name}(void) {`);
            this.write(build, steps);
            build.blockEnd('}');
            build.line('');
        }
        for (const { name, counter, steps, done } of loops) {
            build.line('// Runs one round, and all others that the flow comes back for at once. Delays bring it back later.');
            build.blockStart(`static void ${name}(void) {`);
            // Both flags are static because a nested call has to reach those of the call that is
            // running. Suppose the steps of round one come back here: the inner call sets
            // `goes_on`, sees `is_running` and returns, and the `while` of the outer call begins
            // round two. Loops thus don't pile up calls on the stack.
            for (const line of ['static bool is_running;', 'static bool goes_on;', 'goes_on = true;', 'if (is_running) return;', 'is_running = true;']) build.line(line);
            build.blockStart(`while (goes_on && (${this.variables.printCode(counter.condition)})) {`);
            // Cleared before the steps, which have to ask for the next round themselves. If they
            // end in a wait instead, it stays false, the `while` ends, and the delay calls the
            // function later.
            build.line('goes_on = false;');
            this.write(build, steps);
            build.blockEnd('}');
            // Has to come before the `done` steps: as long as it is true, a call that starts the
            // loop anew would return without running a round.
            build.line('is_running = false;');
            if (done.length > 0) {
                // Still true here means that the condition ended the loop. False means that the
                // last round didn't come back yet, so the loop isn't finished and `done` has to
                // wait.
                build.blockStart('if (goes_on) {');
                this.write(build, done);
                build.blockEnd('}');
            }
            build.blockEnd('}');
            build.line('');
        }
    }

    /** The functions that others call before they are written. */
    writePrototypes(build: Build): void {
        // The same selection as in `writeRoutines`, so that each prototype gets its body.
        const names = [...this.program.routines.filter(({ uses }) => uses > 1), ...this.program.loops].map(({ name }) => name);
        for (const name of names) build.line(`static void ${name}(void);`);
        if (names.length > 0) build.line('');
    }

    writeDelays(build: Build): void {
        const { delays } = this.program;
        if (delays.length === 0) return;
        build.line('// Delays');
        build.blockStart('typedef struct delay_t {');
        build.line('bool ticking;');
        build.line('uint32_t tick_time;');
        build.blockEnd('} delay_t;');
        build.line('');
        // All variables come before the first tick function, since the steps of one delay can
        // start another that is written further down.
        for (const { name } of delays) build.line(`static delay_t ${name};`);
        build.line('');
        for (const { name, steps } of delays) {
            build.blockStart(`static void ${name}_tick(void) {`);
            // The difference is read as a signed number, so it survives the overflow of the tick
            // counter. With a `tick_time` of 5 and a tick of 0xfffffff0 it is 21, and the delay
            // goes on waiting; at tick 6 it is -1 and the steps run. This holds for delays below
            // 2^31 ticks.
            build.blockStart(`if (${name}.ticking && ((int32_t)(${name}.tick_time - System_getTick()) < 0)) {`);
            // Cleared before the steps, as these may start the same delay again. Clearing it
            // afterwards would cancel that new wait.
            build.line(`${name}.ticking = false;`);
            this.write(build, steps);
            build.blockEnd('}');
            build.blockEnd('}');
            build.line('');
        }
    }
}

/**
 * `table` has to be the name of an array that is visible at this point; for a pointer, `sizeof`
 * wouldn't give the number of colours.
 */
export function writeSetColors(build: Build, table: string): void {
    build.line(`qelgui_set_colors(&qelgui_ctx, ${table}, sizeof(${table}) / sizeof(${table}[0]));`);
}

function writeComment(build: Build, { description }: Component & { description?: string }): void {
    // Each line becomes a comment of its own, as a line break would end a `//` comment and leave
    // the rest as code. An empty or missing description writes nothing.
    for (const line of description?.trim() ? description.trim().split(/\r?\n/) : []) build.line(toComment(line));
}

/** One that ends with a backslash would go on in the next line. */
export const toComment = (line: string): string => `// ${line.replace(/(\\|\?\?\/)+\s*$/, '')}`.trimEnd();
