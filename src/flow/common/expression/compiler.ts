import { builtInFunctions, operationIndexes } from './built-in-functions.ts';
import { ExpressionError } from './expression-error.ts';
import { type CallExpression, chainOf, type ExpressionNode, type Identifier, type Literal, type MemberExpression } from './expression-node.ts';
import type { ExpressionScope, TypedName } from './expression-scope.ts';
import { ARRAY_CONSTRUCTOR, RECORD_CONSTRUCTOR, SYSTEM_CONSTANT, TYPED_PLACE } from './functions/flow-functions.ts';
import {
    type ExpressionAssets,
    findTargetTypeIndex,
    makeArrayElementInstruction,
    makeOperationInstruction,
    makePushConstantInstruction,
    makePushGlobalVariableInstruction,
    makePushInputInstruction,
    makePushLocalVariableInstruction,
    makePushOutputInstruction
} from './instructions.ts';
import { CONDITIONAL_OPERATOR, findBinaryOperator, unaryOperators } from './operators.ts';
import { failAt, findFunction, FLOW_ITERATOR_INDEX_VARIABLE, FLOW_ITERATOR_INDEXES_VARIABLE, namesType } from './value-type-pass.ts';

/** A whole number that the engine's integers can hold; the two outermost count as too great. */
export function fitsInteger(value: number): boolean {
    // NaN, the infinities and fractions fail the first test. 2147483646 passes, 2147483647 does
    // not.
    return Number.isInteger(value) && value > -2147483648 && value < 2147483647;
}

/** Four bytes would change most fractions, so they are stored in eight. */
function typeOfConstant({ value, valueType }: Literal): string {
    // An 'integer' literal 5 keeps its type, but 3000000000 becomes 'double' although the tree
    // calls it an integer. Values that are not numbers keep the type from the tree.
    return typeof value === 'number' && !(valueType === 'integer' && fitsInteger(value)) ? 'double' : valueType!;
}

/** Whether the value is read from a place that holds only what suits its declared type. */
function isTypedPlace(node: ExpressionNode): boolean {
    // A member is judged by the name at its root, so `a.b.c` depends on a alone. A root that is no
    // name, such as the result of a call, does not count as typed.
    if (node.type === 'Identifier') return !(node.declaration as TypedName | undefined)?.assignable;
    return node.type === 'MemberExpression' && isTypedPlace(node.object);
}

/** Turns a typed tree into the words that compute it, without those that end the list. */
export function buildExpressionNode(assets: ExpressionAssets, scope: ExpressionScope, root: ExpressionNode): number[] {
    const compiler = new NodeCompiler(assets, scope);
    compiler.add(root);
    return compiler.words;
}

/** The same for a place to assign to. */
export function buildTargetNode(assets: ExpressionAssets, scope: ExpressionScope, root: ExpressionNode): number[] {
    const compiler = new NodeCompiler(assets, scope);
    // The root's own type is the measure that addTarget compares each branch with.
    compiler.addTarget(root, root.valueType!);
    return compiler.words;
}

/**
 * Each node leaves one value on the stack once its words have run, and operations count on that.
 * The list is never emptied, so an instance serves one tree.
 */
class NodeCompiler {
    readonly words: number[] = [];

    constructor(
        private readonly assets: ExpressionAssets,
        private readonly scope: ExpressionScope
    ) {}

    /** The branches of a conditional may name places of other types than the whole, which has that of the first. */
    addTarget(node: ExpressionNode, valueType: string): void {
        if (node.type === 'ConditionalExpression') {
            // The test is a value to compute and not a place, hence add instead of addTarget.
            this.add(node.test);
            this.addTarget(node.consequent, valueType);
            this.addTarget(node.alternate, valueType);
            return this.addOperation(CONDITIONAL_OPERATOR);
        }
        this.add(node);
        if (node.valueType === valueType) return;
        // In `c ? x : y` with x an integer and y a double, the whole is an integer. So x stands
        // alone, while y is followed by the index of its own type and the operation that attaches
        // it.
        this.addConstant(findTargetTypeIndex(this.assets, this.scope.project.toMainType(node.valueType!)), 'integer');
        this.addOperation(TYPED_PLACE);
    }

    add(node: ExpressionNode): void {
        switch (node.type) {
            case 'Literal':
                return this.addConstant(node.value, typeOfConstant(node));
            case 'TextResource':
                return this.addTextResource(node.value);
            case 'JSONLiteral':
                return this.addConstant(this.assets.getJSONDocumentId(node.value), 'json');
            case 'Identifier':
                return this.addName(node);
            case 'BinaryExpression':
            case 'LogicalExpression': {
                // The chain is handled in a loop, without recursion down its left side: `a - b -
                // c` gives a, b, subtract, c, subtract. Logical operators take the same path, so
                // both of their sides are computed.
                const chain = chainOf(node);
                this.add(chain[0]!.left);
                for (const { operator, right } of chain) {
                    this.add(right);
                    this.addOperation(findBinaryOperator(operator)!.name);
                }
                return;
            }
            case 'UnaryExpression':
                this.add(node.argument);
                return this.addOperation(unaryOperators[node.operator]!.name);
            case 'ConditionalExpression':
                this.add(node.test);
                this.add(node.consequent);
                this.add(node.alternate);
                // No word jumps, so the test and both branches are on the stack before this
                // operation picks one.
                return this.addOperation(CONDITIONAL_OPERATOR);
            case 'CallExpression':
                return this.addCall(findFunction(this.scope, node).name, node);
            case 'MemberExpression':
                return this.addMember(node);
            case 'ArrayExpression':
                for (const element of node.elements) this.add(element);
                return this.addOperation(ARRAY_CONSTRUCTOR, node.elements.length);
            case 'ObjectExpression':
                for (const { key, value } of node.properties) {
                    this.addConstant((key as Identifier).name, 'string');
                    this.add(value);
                }
                // Every property leaves two values, its key and then its value, so {a: 1, b: 2}
                // counts as 4.
                return this.addOperation(RECORD_CONSTRUCTOR, node.properties.length * 2);
        }
    }

    private addConstant(value: unknown, valueType: string): void {
        this.words.push(makePushConstantInstruction(this.assets, value, valueType));
    }

    /** Functions that take a varying number of arguments find the count on top of them. */
    private addOperation(name: string, argumentCount = 0): void {
        // A name without an entry among the functions, such as an operator, counts as fixed and
        // gets no count. With a varying arity, three arguments are followed by the constant 3 and
        // then the operation. The count has to stay directly before the operation, because
        // findExpressionDepth reads it from there.
        if (typeof (builtInFunctions[name]?.arity ?? 0) !== 'number') this.addConstant(argumentCount, 'integer');
        this.assets.onOperationUsed?.(name);
        this.words.push(makeOperationInstruction(operationIndexes[name]!));
    }

    private addCall(name: string, node: CallExpression): void {
        const [first] = node.arguments;
        // A literal ID is resolved to its index now, so an unknown one fails the build. An ID that
        // is computed goes through the ordinary path below.
        if (name === 'Flow.translate' && first?.type === 'Literal') return this.addTextResource(String(first.value));
        if (name === 'Flow.getThemeColor') this.addColorIndex(first!);
        else {
            // The constant takes the place of the first argument, which slice(1) then leaves out,
            // so the argument count passed below still holds.
            const typeName = namesType(name, first) && this.findMainTypeName(node.valueType!);
            if (typeName) this.addConstant(typeName, 'string');
            for (const argument of typeName ? node.arguments.slice(1) : node.arguments) this.add(argument);
        }
        this.addOperation(name, node.arguments.length);
    }

    /** A type that is named by a text is looked up while the flow runs, among those of all projects. Nothing where the text is right. */
    private findMainTypeName(valueType: string): string | undefined {
        const type = this.scope.project.toMainType(valueType);
        return type === valueType ? undefined : type;
    }

    private addTextResource(id: string): void {
        const index = this.assets.getTextResourceIndex(id);
        // Index 0 is a valid text; only a negative index means that the ID is unknown.
        if (index < 0) throw new ExpressionError(`text resource ID '${id}' not found`);
        this.addConstant(index, 'integer');
        this.addOperation('Flow.translate');
    }

    /** Colours are counted as the project lists them; the image may have them in another order. */
    private addColorIndex(node: ExpressionNode): void {
        const { colorIndexes } = this.assets;
        // Without a mapping the project's index is used as it is. With [2, 0, 1], the words build
        // that array and take the element at the project's index, so colour 0 becomes 2.
        if (!colorIndexes) return this.add(node);
        for (const index of colorIndexes) this.addConstant(index, 'integer');
        this.addOperation(ARRAY_CONSTRUCTOR, colorIndexes.length);
        this.add(node);
        this.words.push(makeArrayElementInstruction());
    }

    private addName(node: Identifier): void {
        const { assets, scope, words } = this;
        switch (node.identifierType) {
            case 'input':
                words.push(makePushInputInstruction(assets.getComponentInputIndex(scope.component!, node.name)));
                return;
            case 'output':
                words.push(makePushOutputInstruction(assets.getComponentOutputIndex(scope.component!, node.name)));
                return;
            case 'local-variable':
                words.push(makePushLocalVariableInstruction(scope.localVariables.numberOf(node.name)!));
                return;
            case 'global-variable':
                words.push(makePushGlobalVariableInstruction(assets.getGlobalVariableIndex(node.declaration!)));
                return;
        }
        // These names come after the switch, so a variable or input that was resolved under the
        // same name takes precedence. They have no storage of their own and become operations
        // without arguments.
        if (node.name === FLOW_ITERATOR_INDEX_VARIABLE) return this.addOperation('Flow.index');
        if (node.name === FLOW_ITERATOR_INDEXES_VARIABLE) return this.addOperation('Flow.indexes');
        failAt(node, `identifier '${node.name}' is neither input or local or global variable`);
    }

    private addMember(node: MemberExpression): void {
        const { object, property, computed } = node;
        if (property.type === 'Identifier') {
            // An enum member is reduced to its number, and no words are made for the enum itself.
            if (property.identifierType === 'enum-member')
                return this.addConstant((property.declaration as { value: number }).value, 'integer');
            if (property.identifierType === 'builtin-constant-member') {
                const name = `${(object as Identifier).name}.${property.name}`;
                const { value, valueType, isOfHost } = this.scope.project.constants[name]!;
                // A constant such as Math.PI is stored as its value. One of the host, such as
                // System.Platform, is stored as its name and looked up when the expression runs.
                if (!isOfHost) return this.addConstant(value, valueType);
                this.addConstant(name, 'string');
                return this.addOperation(SYSTEM_CONSTANT);
            }
            // The project in front is no value that could be pushed, so the property alone names
            // the variable.
            if (object.valueType === 'importedProject') return this.addName(property);
        }
        this.add(object);
        // The key goes on top of its container: `a.b[0]` gives a, the key of b, element, 0,
        // element.
        if (computed) this.add(property);
        else this.addFieldName(object, (property as Identifier).name);
        this.words.push(makeArrayElementInstruction());
    }

    private addFieldName(object: ExpressionNode, name: string): void {
        // With the declared fields x and y, `p.y` is stored as the position 1, which ties the
        // words to the order of the fields. Where the container is not typed, or lacks the field,
        // the name is stored as text and has to be found at run time.
        const fields = isTypedPlace(object) ? this.scope.project.findFields(object.valueType!) : undefined;
        if (fields?.has(name)) this.addConstant([...fields.keys()].indexOf(name), 'integer');
        else this.addConstant(name, 'string');
    }
}
