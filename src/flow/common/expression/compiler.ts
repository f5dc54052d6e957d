import { builtInFunctions, operationIndexes } from './built-in-functions.ts';
import type { CallExpression, ExpressionNode, Identifier, MemberExpression } from './expression-node.ts';
import type { ExpressionScope } from './expression-scope.ts';
import { ARRAY_CONSTRUCTOR, RECORD_CONSTRUCTOR } from './functions/flow-functions.ts';
import {
    type ExpressionAssets,
    makeArrayElementInstruction,
    makeOperationInstruction,
    makePushConstantInstruction,
    makePushGlobalVariableInstruction,
    makePushInputInstruction,
    makePushLocalVariableInstruction,
    makePushOutputInstruction
} from './instructions.ts';
import { CONDITIONAL_OPERATOR, findBinaryOperator, unaryOperators } from './operators.ts';
import { failAt, findFunction, FLOW_ITERATOR_INDEX_VARIABLE, FLOW_ITERATOR_INDEXES_VARIABLE } from './value-type-pass.ts';

/** A whole number that the engine's integers can hold; the two outermost count as too great. */
export function fitsInteger(value: number): boolean {
    return Number.isInteger(value) && value > -2147483648 && value < 2147483647;
}

/** Turns a typed tree into the words that compute it, without those that end the list. */
export function buildExpressionNode(assets: ExpressionAssets, scope: ExpressionScope, root: ExpressionNode): number[] {
    return new NodeCompiler(assets, scope).compile(root);
}

class NodeCompiler {
    private readonly words: number[] = [];

    constructor(
        private readonly assets: ExpressionAssets,
        private readonly scope: ExpressionScope
    ) {}

    compile(root: ExpressionNode): number[] {
        this.add(root);
        return this.words;
    }

    private add(node: ExpressionNode): void {
        switch (node.type) {
            case 'Literal': {
                const isTooGreat = node.valueType === 'integer' && !fitsInteger(node.value as number);
                return this.addConstant(node.value, isTooGreat ? 'double' : node.valueType!);
            }
            case 'TextResource':
                this.addConstant(node.value, 'string');
                return this.addOperation('Flow.translate');
            case 'JSONLiteral':
                return this.addConstant(this.assets.registerJSONValue(JSON.parse(node.value)), 'json');
            case 'Identifier':
                return this.addName(node);
            case 'BinaryExpression':
            case 'LogicalExpression':
                this.add(node.left);
                this.add(node.right);
                return this.addOperation(findBinaryOperator(node.operator)!.name);
            case 'UnaryExpression':
                this.add(node.argument);
                return this.addOperation(unaryOperators[node.operator]!.name);
            case 'ConditionalExpression':
                this.add(node.test);
                this.add(node.consequent);
                this.add(node.alternate);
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
                return this.addOperation(RECORD_CONSTRUCTOR, node.properties.length * 2);
        }
    }

    private addConstant(value: unknown, valueType: string): void {
        this.words.push(makePushConstantInstruction(this.assets, value, valueType));
    }

    /** Functions that take a varying number of arguments find the count on top of them. */
    private addOperation(name: string, argumentCount = 0): void {
        if (typeof (builtInFunctions[name]?.arity ?? 0) !== 'number') this.addConstant(argumentCount, 'integer');
        this.words.push(makeOperationInstruction(operationIndexes[name]!));
    }

    private addCall(name: string, node: CallExpression): void {
        for (const argument of node.arguments) this.add(argument);
        this.addOperation(name, node.arguments.length);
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
                words.push(makePushLocalVariableInstruction(scope.localVariables.findIndex(({ name }) => name === node.name)));
                return;
            case 'global-variable':
                words.push(makePushGlobalVariableInstruction(assets.getGlobalVariableIndex(node.declaration!)));
                return;
        }
        if (node.name === FLOW_ITERATOR_INDEX_VARIABLE) return this.addOperation('Flow.index');
        if (node.name === FLOW_ITERATOR_INDEXES_VARIABLE) return this.addOperation('Flow.indexes');
        failAt(node, `identifier '${node.name}' is neither input or local or global variable`);
    }

    private addMember(node: MemberExpression): void {
        const { object, property, computed } = node;
        if (property.type === 'Identifier') {
            if (property.identifierType === 'enum-member')
                return this.addConstant((property.declaration as { value: number }).value, 'integer');
            if (property.identifierType === 'builtin-constant-member') {
                const { value, valueType } = this.scope.project.constants[`${(object as Identifier).name}.${property.name}`]!;
                return this.addConstant(value, valueType);
            }
            if (object.valueType === 'importedProject') return this.addName(property);
        }
        this.add(object);
        if (computed) this.add(property);
        else this.addConstant((property as Identifier).name, 'string');
        this.words.push(makeArrayElementInstruction());
    }
}
