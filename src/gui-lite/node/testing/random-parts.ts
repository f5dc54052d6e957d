/** Random expressions and flows, the same ones for the same seed. */
export class RandomParts {
    /**
     * The seed is the whole state, and each draw replaces it. One draw more, or in another order,
     * changes all that is made after it.
     */
    constructor(private seed: number) {}

    /**
     * A whole number from 0 to limit - 1. Seed 1 becomes 1015568748, about 0.236 of 2 ** 32, so a
     * limit of 10 gives 2.
     */
    private below(limit: number): number {
        this.seed = (Math.imul(this.seed, 1664525) + 1013904223) >>> 0;
        return Math.floor((this.seed / 2 ** 32) * limit);
    }

    /**
     * A value listed twice comes twice as often. The list must not be empty.
     */
    private pick<T>(...values: readonly T[]): T {
        return values[this.below(values.length)]!;
    }

    /** Of the variables n, m, f, d, s, u, on and mode. */
    makeExpression(kind = this.pick<'number' | 'text' | 'boolean'>('number', 'text', 'boolean', 'text'), depth = 1 + this.below(4)): string {
        // These have to be functions: called right here, they would go deeper without end, since
        // the depth is checked only below. Each level passes one less, so every branch ends in a
        // plain value.
        const [number, text, boolean] = (['number', 'text', 'boolean'] as const).map(part => () => this.makeExpression(part, depth - 1)) as [() => string, () => string, () => string];
        const any = () => this.pick(number, text, boolean)();
        if (kind === 'number') {
            if (depth <= 0) return this.pick('n', 'm', 'f', 'd', '3', '7', '0', '2.5', '1.0', '1000', 'Mode.Fast', 'mode', '-5', '0.1');
            // The operators in the last choice get only whole numbers, since C has "%" and "&" for
            // no others. The right side may be 0, and both sides of the comparison have to agree
            // on that too.
            return this.pick(
                () => `(${number()} ${this.pick('+', '-', '*')} ${number()})`,
                () => `-${number()}`,
                () => `(${boolean()} ? ${number()} : ${number()})`,
                () => `(${this.pick('n', 'm', '7', 'mode')} ${this.pick('%', '&', '|', '^', '/')} ${this.pick('n', 'm', '3', '0')})`
            )();
        }
        if (kind === 'text') {
            // Among the texts are an empty one and one with a percent sign and a letter that takes
            // two bytes in UTF-8.
            if (depth <= 0) return this.pick('s', 'u', '"x"', '"%d é"', '""', '"12"');
            const format = `%${this.pick('', '5', '-6', '.2', '+')}${this.pick('d', 'f', 'g', 'x', 's', 'e')}`;
            return this.pick(
                () => `(${text()} + ${any()})`,
                () => `(${any()} + ${text()})`,
                () => `(${boolean()} ? ${text()} : ${any()})`,
                () => `String.format("${format}|", ${number()})`,
                () => `String.format("%s %8s", ${any()}, ${text()})`
            )();
        }
        if (depth <= 0) return this.pick('on', 'true', 'false');
        return this.pick(
            () => `(${number()} ${this.pick('<', '>', '<=', '>=', '==', '!=')} ${number()})`,
            () => `(${text()} ${this.pick('<', '>', '==', '!=')} ${text()})`,
            () => `!${this.pick(number, boolean)()}`,
            () => `(${any()} ${this.pick('&&', '||')} ${any()})`
        )();
    }

    /** A page with a program that nobody would write, of the variables n and x. It may be one that the device can't run. */
    makeFlow(name: string) {
        // Between 3 and 10 components, c0 to c9.
        const ids = Array.from({ length: 3 + this.below(8) }, (_, index) => `c${index}`);
        const actions: Record<string, { type: string }> = { start: { type: 'Start' } };
        for (const id of ids) actions[id] = this.makeComponent(`${name} ${id}`);
        // The names have to fit those that makeComponent gives its tests. An empty one stands for
        // the output written without a dot, which is all that types outside this table have.
        const outputs: Record<string, string[]> = { IsTrue: ['True', 'False', ''], Loop: ['', 'done'], Switch: ['a', 'b', ''] };
        // A set, as the same line can be drawn twice; even Start, with its two draws, may end up
        // with one line.
        const lines = new Set<string>();
        for (const [id, { type }] of Object.entries(actions))
            for (const output of outputs[type] ?? [''])
                for (let count = type === 'Start' ? 2 : this.below(3); count > 0; count--) {
                    const target = this.pick(...ids);
                    // Only a Loop has named inputs, so a line reads "c2.True -> c4.next" or just
                    // "c2.True -> c3". Targets are free, so circles are common.
                    const input = actions[target]!.type === 'Loop' ? this.pick('.start', '.next', '.next') : '';
                    lines.add(`${id}${output && `.${output}`} -> ${target}${input}`);
                }
        // Only x comes with the page; n has to be among the variables of the project.
        return { name, actions, lines: [...lines], localVariables: [{ name: 'x', type: 'integer', defaultValue: '0' }] };
    }

    private makeComponent(label: string) {
        const variable = this.pick('n', 'x');
        const tests = [{ condition: 'n % 3 == 0', outputName: 'a' }, { condition: 'x % 2 == 1', outputName: 'b' }];
        const log = { type: 'Log', value: `"${label} " + n + " " + x` };
        // All choices are built before one is picked, so each component takes six draws, whatever
        // it becomes. Log is two of the nine, which gives the comparison lines to work with.
        return this.pick(
            log,
            log,
            { type: 'SetVariable', entries: [{ variable, value: `${variable} + ${1 + this.below(3)}` }] },
            { type: 'IsTrue', value: this.pick('n % 2 == 0', 'x > 3', 'n < 20') },
            { type: 'Loop', version: 1, variable, from: this.pick('1', 'n % 3'), to: '3', step: '1' },
            { type: 'Delay', milliseconds: this.pick('10', '40', 'x + 5') },
            { type: 'Delay', milliseconds: '20' },
            { type: 'Switch', tests },
            { type: 'SetColorTheme', theme: '"default"' }
        );
    }
}
