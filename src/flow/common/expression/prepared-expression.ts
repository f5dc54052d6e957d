import { type Evaluate, makeEvaluator } from './evaluator.ts';
import type { ExpressionNode } from './expression-node.ts';
import { expressionParser } from './expression-parser.ts';

/** A text that was parsed, ready to be evaluated again and again at every place that holds it. */
export interface PreparedExpression {
    readonly root: ExpressionNode;
    readonly evaluate: Evaluate;
    /** The components and projects for which the type pass has found no fault. */
    readonly checkedOwners: WeakSet<object>;
}

/** Texts that were not used while this many others came are forgotten. */
const MAX_TEXTS = 10_000;

let recent = new Map<string, PreparedExpression>();
let older = new Map<string, PreparedExpression>();

/** Parses the text, or finds what was made of it before. Throws an `ExpressionSyntaxError`; nothing is kept then. */
export function prepareExpression(text: string): PreparedExpression {
    const known = recent.get(text);
    if (known) return known;
    const prepared = older.get(text) ?? parse(text);
    if (recent.size >= MAX_TEXTS) {
        older = recent;
        recent = new Map();
    }
    recent.set(text, prepared);
    return prepared;
}

function parse(text: string): PreparedExpression {
    const root = expressionParser.parse(text);
    return { root, evaluate: makeEvaluator(root), checkedOwners: new WeakSet() };
}
