/*
 * Declares variables in C, gives them their first values and assigns new ones. C allows just
 * constants where a static variable begins, so defaults are handled in two stages: `printFirst`
 * writes a constant or a neutral placeholder, and `writeLater` assigns what has to be calculated.
 * Both ask `isConstant`, so that no default is lost between them. Texts are arrays that are filled
 * by copying, while native variables are set through functions.
 */
import type { Build } from '../../../build/common/code/code-text.ts';
import type { Program } from '../program/program.ts';
import type { LiteAction } from '../program/steps.ts';
import { sizeOfText } from '../program/variables.ts';
import type { Code, LiteType, LiteVariable } from '../values/code.ts';
import { cutText } from '../values/cut-text.ts';
import type { Names } from './names.ts';
import { printCode, printText } from './print-code.ts';

/**
 * The type of a text ends with its star, so callers add no blank after it. Enumerations lose their
 * prefix, "enum:Mode" becoming `Mode`, and types such as `float` pass unchanged.
 */
export const printType = (type: LiteType): string => (type === 'integer' ? 'int' : type === 'boolean' ? 'bool' : type === 'string' ? 'const char *' : type.replace(/^enum:/, ''));

/** "int count", "const char *title" */
const printParameter = ({ type, name }: LiteVariable): string => `${printType(type)}${type === 'string' ? '' : ' '}${name}`;

/** As a place for a value: a text is in it. */
export const printPlace = (type: LiteType, name: string, size: number): string => (type === 'string' ? `char ${name}[${size}]` : `${printType(type)} ${name}`);

const printDeclaration = (variable: LiteVariable): string => printPlace(variable.type, variable.name, sizeOfText(variable.size));

export function printParameters({ parameters }: LiteAction): string {
    // Without parameters it says `void`, because empty parentheses in a C prototype traditionally
    // leave the parameters open.
    return parameters.map(printParameter).join(', ') || 'void';
}

/** Whether C can begin a variable with it, before anything runs. */
function isConstant(code: Code, isText: boolean): boolean {
    if (isText) return code.kind === 'literal';
    if (code.kind === 'unary') return isConstant(code.operand, false);
    // Division and remainder are left out whatever their type, since for whole numbers they may be
    // printed as a function call, which can't stand in a static initializer. Thus `2 + 3` counts
    // as constant, but `6 / n` is assigned later.
    if (code.kind === 'binary') return !/[/%]/.test(code.operator) && isConstant(code.left, false) && isConstant(code.right, false);
    return code.kind === 'literal' || code.kind === 'member';
}

export class VariablePrinter {
    constructor(
        private readonly defaults: Program['defaults'],
        private readonly names: Names
    ) {}

    /**
     * An arrow function, so that others can take it out of the object and pass it on as a
     * callback.
     */
    readonly printCode = (code: Code): string => printCode(code, this.names.getVariable);

    /** A structure with the variables and what they begin with; "};" ends its type. */
    writeStructure(build: Build, head: string, name: string, variables: readonly LiteVariable[]): void {
        build.blockStart(`${head} {`);
        for (const variable of variables) build.line(`${printDeclaration(variable)};`);
        build.unindent();
        this.writeValues(build, `} ${name}`, variables);
    }

    writeValues(build: Build, head: string, variables: readonly LiteVariable[]): void {
        build.blockStart(`${head} = {`);
        for (const variable of variables) build.line(`.${variable.name} = ${this.printFirst(variable)},`);
        build.blockEnd('};');
    }

    /** The variables of an action, with their values. */
    writeLocals(build: Build, { parameters, locals }: LiteAction): void {
        // A text parameter is just a pointer to constant characters. Where `names` says so, the
        // action gets an array of its own for it, `title_text` for `title`, which it can change.
        const copied = parameters.filter(parameter => this.names.isCopied(parameter));
        for (const { name } of copied) build.line(`${printPlace('string', `${name}_text`, sizeOfText(0))};`);
        for (const variable of locals) build.line(`${printDeclaration(variable)} = ${this.printFirst(variable)};`);
        // The copies have to be filled before `writeLater`, because a calculated default may read
        // a parameter. All declarations stand above both.
        for (const { name } of copied) this.writeCopy(build, `${name}_text`, name, sizeOfText(0));
        this.writeLater(build, locals);
    }

    /** What has to be calculated before a variable can begin with it. */
    writeLater(build: Build, variables: readonly LiteVariable[]): void {
        // Runs in the order of the list, so a default can build on a variable before it, but not
        // on one after it. Constants are skipped, as the declaration holds them already.
        for (const variable of variables) {
            const value = this.defaults.get(variable);
            if (value && !isConstant(value, variable.type === 'string')) this.writeAssignment(build, variable, value);
        }
    }

    /**
     * Constants are assigned too, unlike in `writeLater`: a static structure still holds what the
     * last call left in it. Each variable needs a default here.
     */
    writeAll(build: Build, variables: readonly LiteVariable[]): void {
        for (const variable of variables) this.writeAssignment(build, variable, this.defaults.get(variable)!);
    }

    writeAssignment(build: Build, variable: LiteVariable, value: Code): void {
        const name = this.names.getVariable(variable);
        const text = this.printCode(value);
        // Three ways to assign: a function call for native variables, a copy for texts, because C
        // can't assign arrays, and `=` for the rest.
        if (variable.place === 'native') build.line(`set_${variable.name}(${text});`);
        else if (variable.type === 'string') this.writeCopy(build, name, text, sizeOfText(variable.size));
        else build.line(`${name} = ${text};`);
    }

    writeCopy(build: Build, name: string, text: string, size: number): void {
        // Onto itself a text can't be copied, and needn't.
        if (name === text) return;
        // `strncpy` writes no final 0 when the text fills the whole size, so the next line sets
        // it. With a size of 4, "abcd" becomes "abc".
        build.line(`strncpy(${name}, ${text}, ${size});`);
        build.line(`${name}[${size} - 1]  = 0;`);
    }

    private printFirst(variable: LiteVariable): string {
        const value = this.defaults.get(variable)!;
        const isText = variable.type === 'string';
        // A placeholder until `writeLater` runs; the variable has to hold something valid for its
        // type before that.
        if (!isConstant(value, isText)) return isText ? '""' : '0';
        // A text is shortened before it is printed, because `printText` turns one character into
        // several, such as `\n` or octal escapes, and a cut could split these. The size is the one
        // `writeAssignment` copies with.
        return isText ? printText(cutText(String((value as Code & { kind: 'literal' }).value), sizeOfText(variable.size))) : this.printCode(value);
    }
}
