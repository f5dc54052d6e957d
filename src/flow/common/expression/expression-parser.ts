/*
 * Parses by recursive descent: parseExpression handles conditions, parseBinary operators by
 * precedence, parseUnary signs, parseMember what follows a value, and parsePrimary the values
 * themselves. They share one scanner that stands on the current token; a method begins on its own
 * first token and leaves the scanner on the one after its last. Depth is limited twice, by
 * `nesting` on the way down, which protects the parser's own stack, and by `height` on the way up,
 * which protects those who walk the tree later.
 */
import type { ExpressionNode, Identifier, MemberExpression, ObjectExpression, SourceLocation } from './expression-node.ts';
import { ExpressionScanner } from './expression-scanner.ts';
import { describePlace } from './expression-error.ts';

/** Deeper trees are refused, so that no text can exhaust the stack of whoever walks the tree. */
const MAX_DEPTH = 500;

/**
 * The value of "null" is null, so a lookup must be compared with undefined to see whether the word
 * is one of these.
 */
const WORD_VALUES = new Map<unknown, boolean | null>([
    ['true', true],
    ['false', false],
    ['null', null]
]);

/** The parser of the expression language. Every call gives a tree of its own, which the caller may annotate. */
export const expressionParser = {
    /** The root of the text's tree. Throws an `ExpressionSyntaxError` when the text is no expression. */
    parse(text: string): ExpressionNode {
        return new Parser(text).parseAll();
    }
};

/**
 * Serves one text: the scanner and both counters are never reset, and after an error the parser is
 * of no further use.
 */
class Parser {
    private readonly scanner: ExpressionScanner;
    /** Height of the node that was parsed last. */
    private height = 0;
    /**
     * Calls of parseExpression and parseUnary that are still open. It is checked before going
     * deeper, because a height is known only once a node is complete.
     */
    private nesting = 0;

    constructor(private readonly source: string) {
        this.scanner = new ExpressionScanner(source);
    }

    parseAll(): ExpressionNode {
        const root = this.parseExpression();
        // What is left over means that two values stand side by side, as in "a b", where the error
        // points at b.
        if (this.scanner.kind !== 'end') this.failExpecting('an operator');
        return root;
    }

    private parseExpression(): ExpressionNode {
        if (++this.nesting > MAX_DEPTH) this.failTooDeep();
        const { start } = this.scanner;
        // Precedence starts at 1, as 0 marks signs that are no binary operators.
        const test = this.parseBinary(1);
        let node = test;
        if (this.accept('?')) {
            // Kept aside because parsing the two branches overwrites this.height.
            let height = this.height;
            const consequent = this.parseExpression();
            height = Math.max(height, this.height);
            this.expect(':', 'between the two values of the condition');
            // The last branch is a whole expression again, so a ? b : c ? d : e reads as a ? b :
            // (c ? d : e).
            const alternate = this.parseExpression();
            this.grow(height);
            node = { type: 'ConditionalExpression', test, consequent, alternate, location: this.locate(start) };
        }
        this.nesting--;
        return node;
    }

    /** Operators that bind at least as strongly as the given precedence, the left ones first. */
    private parseBinary(precedence: number): ExpressionNode {
        const { scanner } = this;
        const { start } = scanner;
        const first = this.parseUnary();
        let left = first;
        let { height } = this;
        for (;;) {
            const sign = scanner.punctuator;
            // A weaker operator is left for the caller, whose loop takes it up with this whole
            // result as its left side.
            if (!sign || sign.precedence < precedence || sign.precedence === 0) break;
            scanner.next();
            // One more than its own precedence, so that operators of equal strength group to the
            // left: a - b - c is (a - b) - c. In a + b * c - d the right side of + takes b * c,
            // stops at the minus and gives it back to this loop.
            const right = this.parseBinary(sign.precedence + 1);
            height = Math.max(height, this.height);
            left = { type: sign.nodeType, operator: sign.text, left, right, location: this.locate(start) };
        }
        // A chain such as a + b + c counts as one level, however long it is: nobody walks down its left side step by step.
        if (left !== first) this.grow(height);
        return left;
    }

    private parseUnary(): ExpressionNode {
        const { scanner } = this;
        const sign = scanner.punctuator?.text;
        if (sign !== '-' && sign !== '!' && sign !== '+' && sign !== '~') return this.parseMember();
        // Signs nest without passing through parseExpression, so a long row of them has to be
        // counted here.
        if (++this.nesting > MAX_DEPTH) this.failTooDeep();
        const { start } = scanner;
        scanner.next();
        // The argument takes in further signs and, through parseMember, everything attached to the
        // value: -a.b[1] negates the element, not a.
        const argument = this.parseUnary();
        this.grow(0);
        this.nesting--;
        return { type: 'UnaryExpression', operator: sign, argument, location: this.locate(start) };
    }

    /** A value with what follows it: `.name`, `[index]` and `(arguments)`. */
    private parseMember(): ExpressionNode {
        const { scanner } = this;
        const { start } = scanner;
        let node = this.parsePrimary();
        for (;;) {
            const sign = scanner.punctuator?.text;
            // The height of the object or callee so far, saved before an index or arguments
            // overwrite this.height.
            const { height } = this;
            if (sign === '.') {
                scanner.next();
                const property = this.parseName('a name after "."');
                node = this.makeMember(node, property, false, start);
            } else if (sign === '[') {
                const opening = scanner.start;
                scanner.next();
                const property = this.parseExpression();
                this.expect(']', 'to close', opening);
                node = this.makeMember(node, property, true, start);
            } else if (sign === '(') {
                const elements = this.parseList(')', () => this.parseExpression());
                node = { type: 'CallExpression', callee: node, arguments: elements, location: this.locate(start) };
            } else return node;
            // A chain of members grows with each step although it is read in a loop, since its
            // tree nests to the left: a is 1 high, a.b 2 and a.b.c 3. A call adds two, as
            // parseList has already counted one, so f(a) is 3.
            this.grow(height);
        }
    }

    private makeMember(object: ExpressionNode, property: ExpressionNode, computed: boolean, start: number): MemberExpression {
        return { type: 'MemberExpression', object, property, computed, location: this.locate(start) };
    }

    private parsePrimary(): ExpressionNode {
        const { scanner } = this;
        // Taken before scanner.next(), which replaces them with those of the following token.
        const { kind, start, value } = scanner;
        // A leaf is 1 high. Bracketed contents set their own height after this.
        this.height = 1;
        switch (kind) {
            case 'number':
            case 'string':
                scanner.next();
                return { type: 'Literal', value, location: this.locate(start) };
            case 'name': {
                const word = WORD_VALUES.get(value);
                if (word === undefined) return this.parseName();
                scanner.next();
                return { type: 'Literal', value: word, location: this.locate(start) };
            }
            case 'text-resource':
                scanner.next();
                return { type: 'TextResource', value: value as string, location: this.locate(start) };
            case 'json':
                scanner.next();
                return { type: 'JSONLiteral', value: value as string, location: this.locate(start) };
            default:
                return this.parseBracketed();
        }
    }

    private parseBracketed(): ExpressionNode {
        const { scanner } = this;
        const { start } = scanner;
        switch (scanner.punctuator?.text) {
            case '(': {
                scanner.next();
                const node = this.parseExpression();
                this.expect(')', 'to close', start);
                // Brackets leave no node and don't widen the location of what they hold; they have
                // done their work by restarting at the lowest precedence.
                return node;
            }
            case '[': {
                const elements = this.parseList(']', () => this.parseExpression());
                return { type: 'ArrayExpression', elements, location: this.locate(start) };
            }
            case '{': {
                const properties = this.parseList('}', () => this.parseField());
                return { type: 'ObjectExpression', properties, location: this.locate(start) };
            }
            default:
                return this.failExpecting('a value');
        }
    }

    private parseField(): ObjectExpression['properties'][number] {
        // With quotes or without: what was copied from JSON serves as it is.
        const key = this.parseName('a field name', ['name', 'string']);
        this.expect(':', `after the field name "${key.name}"`);
        return { key, value: this.parseExpression() };
    }

    /**
     * The words true, false and null aren't singled out here, so they may follow a point or name a
     * field. A quoted field name also becomes an Identifier, and later steps meet one kind of key.
     */
    private parseName(description = 'a name', kinds: readonly string[] = ['name']): Identifier {
        const { scanner } = this;
        if (!kinds.includes(scanner.kind)) this.failExpecting(description);
        const { start, value } = scanner;
        scanner.next();
        return { type: 'Identifier', name: value as string, location: this.locate(start) };
    }

    /** Parts between an opening and a closing bracket, separated by commas. */
    private parseList<T>(closing: string, parsePart: () => T): T[] {
        const { scanner } = this;
        const opening = scanner.start;
        const parts: T[] = [];
        // Starts from what stands before the bracket, which is the callee in a call and 1 in an
        // array or record.
        let height = this.height;
        scanner.next();
        // An empty list is fine, but a comma must be followed by another part: [1,] fails with a
        // value expected at the bracket.
        if (!this.accept(closing)) {
            do {
                parts.push(parsePart());
                height = Math.max(height, this.height);
            } while (this.accept(','));
            this.expect(closing, 'to close', opening);
        }
        // The last part need not be the highest, so the maximum is put back before one level is
        // added for the list.
        this.height = height;
        this.grow(0);
        return parts;
    }

    /**
     * Moves on only when the sign matches, so a refusal leaves the scanner where it was and
     * another sign can be tried.
     */
    private accept(sign: string): boolean {
        if (this.scanner.punctuator?.text !== sign) return false;
        this.scanner.next();
        return true;
    }

    /**
     * With `opening`, the offset of the partner bracket, the message also says where that one
     * stands: Expected ")" to close the "(" at column 1.
     */
    private expect(sign: string, why: string, opening?: number): void {
        if (this.accept(sign)) return;
        const partner = opening === undefined ? '' : ` the "${this.source[opening]}" at ${describePlace(this.source, opening)}`;
        this.failExpecting(`"${sign}" ${why}${partner}`);
    }

    private failExpecting(expected: string): never {
        const { scanner } = this;
        // A text is shown as the scanner gives it, without another pair of quotes around it.
        const found = scanner.kind === 'string' ? scanner.text : `"${scanner.text}"`;
        return scanner.fail(`Expected ${expected} but ${scanner.kind === 'end' ? 'the expression ends' : `found ${found}`}`);
    }

    private failTooDeep(): never {
        this.scanner.fail('The expression is nested too deeply');
    }

    /** Notes that the node being made stands above the last one and above one of the given height. */
    private grow(height: number): void {
        this.height = Math.max(this.height, height) + 1;
        if (this.height > MAX_DEPTH) this.failTooDeep();
    }

    /**
     * Must be called after the node's last token has been taken, since the end is that of the
     * token before the current one. This also keeps blanks behind the node out of its range.
     */
    private locate(start: number): SourceLocation {
        return { source: this.source, start: { offset: start }, end: { offset: this.scanner.previousEnd } };
    }
}
