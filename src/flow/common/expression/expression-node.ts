/** Where a node stands: character offsets into the text that was parsed, `end` exclusive. */
export interface SourceLocation {
    source: string;
    start: { offset: number };
    end: { offset: number };
}

/** What a name in an expression stands for. */
export type IdentifierType =
    | 'input'
    | 'output'
    | 'local-variable'
    | 'global-variable'
    | 'enum'
    | 'enum-member'
    | 'imported-project'
    | 'builtin-constant-namespace'
    | 'builtin-constant-member'
    | 'member'
    | 'unknown';

interface NodeBase {
    location: SourceLocation;
    /** Written by the type pass. */
    valueType?: string;
}

export interface Literal extends NodeBase {
    type: 'Literal';
    value: number | string | boolean | null;
}

export interface TextResource extends NodeBase {
    type: 'TextResource';
    /** The ID of the text resource. */
    value: string;
}

export interface JSONLiteral extends NodeBase {
    type: 'JSONLiteral';
    /** One JSON document, as it was written. */
    value: string;
}

export interface Identifier extends NodeBase {
    type: 'Identifier';
    name: string;
    /** Written by the type pass. */
    identifierType?: IdentifierType;
    /** The object that declares what the name stands for; written by the type pass. */
    declaration?: object;
}

export interface BinaryExpression extends NodeBase {
    type: 'BinaryExpression';
    operator: string;
    left: ExpressionNode;
    right: ExpressionNode;
}

export interface LogicalExpression extends NodeBase {
    type: 'LogicalExpression';
    operator: string;
    left: ExpressionNode;
    right: ExpressionNode;
}

export interface UnaryExpression extends NodeBase {
    type: 'UnaryExpression';
    operator: string;
    argument: ExpressionNode;
}

export interface ConditionalExpression extends NodeBase {
    type: 'ConditionalExpression';
    test: ExpressionNode;
    consequent: ExpressionNode;
    alternate: ExpressionNode;
}

export interface CallExpression extends NodeBase {
    type: 'CallExpression';
    callee: ExpressionNode;
    arguments: ExpressionNode[];
}

export interface MemberExpression extends NodeBase {
    type: 'MemberExpression';
    object: ExpressionNode;
    property: ExpressionNode;
    /** True for `object[property]`, false for `object.property`. */
    computed: boolean;
}

export interface ArrayExpression extends NodeBase {
    type: 'ArrayExpression';
    elements: ExpressionNode[];
}

export interface ObjectExpression extends NodeBase {
    type: 'ObjectExpression';
    properties: { key: ExpressionNode; value: ExpressionNode }[];
}

export type ExpressionNode =
    | Literal
    | TextResource
    | JSONLiteral
    | Identifier
    | BinaryExpression
    | LogicalExpression
    | UnaryExpression
    | ConditionalExpression
    | CallExpression
    | MemberExpression
    | ArrayExpression
    | ObjectExpression;

export type Operation = BinaryExpression | LogicalExpression;

/**
 * The operations on the left side of a node, the innermost first: of a + b + c, a + b and the node itself. A text may join thousands
 * of parts, so whoever walks a tree takes a chain in a loop.
 */
export function chainOf(node: Operation): Operation[] {
    const chain = [node];
    for (let { left } = node; isOperation(left); { left } = left) chain.push(left);
    return chain.reverse();
}

export function isOperation(node: ExpressionNode): node is Operation {
    return node.type === 'BinaryExpression' || node.type === 'LogicalExpression';
}

/** Every node of a tree: the node itself, then its children. */
export function* visitExpressionNodes(root: ExpressionNode): Generator<ExpressionNode> {
    const waiting = [root];
    for (let node = waiting.pop(); node; node = waiting.pop()) {
        yield node;
        waiting.push(...childrenOf(node).reverse());
    }
}

/** In the order in which they are written. */
export function childrenOf(node: ExpressionNode): ExpressionNode[] {
    switch (node.type) {
        case 'BinaryExpression':
        case 'LogicalExpression':
            return [node.left, node.right];
        case 'UnaryExpression':
            return [node.argument];
        case 'ConditionalExpression':
            return [node.test, node.consequent, node.alternate];
        case 'CallExpression':
            return [node.callee, ...node.arguments];
        case 'MemberExpression':
            return [node.object, node.property];
        case 'ArrayExpression':
            return [...node.elements];
        case 'ObjectExpression':
            return node.properties.flatMap(({ key, value }) => [key, value]);
        default:
            return [];
    }
}

/** Takes the objects that the type pass has found out of the tree. */
export function forgetDeclarations(root: ExpressionNode): void {
    let node = root;
    for (; isOperation(node); node = node.left) forgetDeclarations(node.right);
    if (node.type === 'Identifier') node.declaration = undefined;
    else for (const child of childrenOf(node)) forgetDeclarations(child);
}
