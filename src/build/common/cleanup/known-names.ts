import { evaluateCondition, UNKNOWN } from './preprocessor-expression.ts';

/** True, false, or nothing: what can't be decided here is left to the compiler. */
export type Decision = boolean | undefined;

/** Character constants hold no names. */
const NAMES = /'(?:\\.|[^'\\])+'|\bdefined\s*\(\s*(\w+)\s*\)|\bdefined\s+(\w+)|\b[A-Za-z_]\w*/g;

const COMPARED_UNKNOWN = /[<>=!]\s*\0|\0\s*[<>=!]/;

/** What a build knows of the names in the conditions of C sources. */
export class KnownNames {
    private readonly values: ReadonlyMap<string, string>;
    private readonly undefinedNames: ReadonlySet<string>;

    /** Defines are "NAME", which means 1, or "NAME=VALUE". */
    constructor(defines: readonly string[], undefines: readonly string[]) {
        this.values = new Map(
            defines.map(define => {
                const [, name = define, value = '1'] = /^(.*?)=(.*)$/s.exec(define) ?? [];
                return [name, value];
            })
        );
        this.undefinedNames = new Set(undefines);
    }

    isDefined(name: string): Decision {
        if (this.values.has(name)) return true;
        return this.undefinedNames.has(name) ? false : undefined;
    }

    decide(condition: string): Decision {
        const text = condition.trim().replace(NAMES, (name, ...groups: string[]) => {
            const tested = groups[0] ?? groups[1];
            if (tested !== undefined) return this.replaceName(tested, '1');
            const isConstant = name.startsWith("'") || name === 'true' || name === 'false';
            return isConstant ? name : this.replaceName(name, this.values.get(name)!);
        });
        return COMPARED_UNKNOWN.test(text) ? undefined : evaluateCondition(text);
    }

    private replaceName(name: string, value: string): string {
        const isDefined = this.isDefined(name);
        return isDefined === undefined ? UNKNOWN : isDefined ? value : '0';
    }
}
