import { type Evaluate, makeEvaluator } from './evaluator.ts';
import { type ExpressionNode, forgetDeclarations } from './expression-node.ts';
import { expressionParser } from './expression-parser.ts';
import type { ExpressionScope } from './expression-scope.ts';
import { findValueTypeInExpressionNode } from './value-type-pass.ts';

/** A text that was parsed, ready to be evaluated again and again at every place that holds it. */
class PreparedExpression {
    private readonly checkedFor = new WeakSet<object>();

    constructor(
        private readonly root: ExpressionNode,
        readonly evaluate: Evaluate
    ) {}

    /** The value type at a place. Texts outlive the projects that hold them, and must not keep what their names mean there. */
    findValueType(scope: ExpressionScope): string {
        try {
            return findValueTypeInExpressionNode(scope, this.root);
        } finally {
            forgetDeclarations(this.root);
        }
    }

    /** Views evaluate at every drawing: where the types were right they are not found again. The background check reports what changes. */
    checkTypesOnce(owner: object, scope: ExpressionScope): void {
        if (this.checkedFor.has(owner)) return;
        this.findValueType(scope);
        this.checkedFor.add(owner);
    }
}

/** Texts that were not used while this many others came are forgotten. */
const MAX_TEXTS = 5000;

/** A text is worth keeping when it comes a second time; of its first time only the text is noted, with null. */
type Memory = Map<string, PreparedExpression | null>;
let recent: Memory = new Map();
let older: Memory = new Map();

/** Parses the text, or finds what was made of it before. Throws an `ExpressionSyntaxError`; nothing is kept then. */
export function prepareExpression(text: string): PreparedExpression {
    let known = recent.get(text);
    if (known) return known;
    if (known === undefined) known = older.get(text);
    const prepared = known ?? parse(text);
    if (recent.size >= MAX_TEXTS) {
        older = recent;
        recent = new Map();
    }
    recent.set(text, known === undefined ? null : prepared);
    return prepared;
}

function parse(text: string): PreparedExpression {
    const root = expressionParser.parse(text);
    return new PreparedExpression(root, makeEvaluator(root));
}
