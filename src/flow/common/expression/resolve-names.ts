import { parseScpi, SCPI_PART_EXPR, SCPI_PART_QUERY_WITH_ASSIGNMENT } from '../../../base/common/scpi-parser.ts';
import type { ResolvedName } from '../../../project/common/expression-services.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { IMPORT_AS_PREFIX } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { nameOf } from '../../../project/common/search/reference-search.ts';
import { getEnumFromType, getStructureFromType } from '../types/project-value-types.ts';
import { chainOf, childrenOf, type ExpressionNode, type IdentifierType, isOperation, type Literal, type TextResource, visitExpressionNodes } from './expression-node.ts';
import { expressionParser } from './expression-parser.ts';
import type { ExpressionScope } from './expression-scope.ts';
import { getExpressionScope } from './object-scope.ts';
import { getProjectScope } from './project-scope.ts';
import { templateLiteralToExpressions } from './template-literal.ts';
import { declareFields, findValueTypeInExpressionNode, SYSTEM_VARIABLE_TYPES } from './value-type-pass.ts';

/** A name with what colouring and hints need beside the object. */
export interface NameInText extends ResolvedName {
    /** Absent for the names of functions and types. */
    identifierType?: IdentifierType;
    valueType?: string;
}

/** Every name in the text of a property, in its order, and what it stands for there. Renaming, references and colouring ask this and nothing else. */
export function resolveNames(owner: QelObject, propertyInfo: PropertyInfo, text: string): NameInText[] {
    const project = getProject(owner);
    if (propertyInfo.isValueType) return resolveTypeNames(project, text, 0);
    if (propertyInfo.givesVariables) return resolveKeys(owner, text);
    const kind = getFlowPropertyKind(owner, propertyInfo);
    if (!kind) return [];
    const scope = getExpressionScope(owner);
    const names = findExpressions(kind, text).flatMap(({ start, end, isTarget }) => {
        const root = parseQuietly(text.slice(start, end));
        if (!root) return [];
        typeTolerantly(scope, root, isTarget);
        const type = propertyInfo.declaredType ? propertyInfo.declaredType(owner) : propertyInfo.expressionType;
        if (type) declareFields(scope, type, root);
        return [...visitExpressionNodes(root)].flatMap(node => namesOf(project, node, start)).concat(resolveGivenNames(project, propertyInfo, root, start));
    });
    // SCPI text gives the target of an answer behind the question.
    return names.sort((a, b) => a.start - b.start);
}

interface ExpressionRange {
    start: number;
    end: number;
    isTarget: boolean;
}

/** Where in a text the expressions stand. */
export function findExpressions(kind: PropertyInfo['flowProperty'], text: string): ExpressionRange[] {
    if (kind === 'template-literal')
        return templateLiteralToExpressions(text).map(({ start, end }) => ({ start: start + 1, end: end - 1, isTarget: false }));
    if (kind === 'scpi-template-literal') return findScpiExpressions(text);
    return [{ start: 0, end: text.length, isTarget: kind === 'assignable' }];
}

function findScpiExpressions(text: string): ExpressionRange[] {
    let parts: ReturnType<typeof parseScpi>;
    try {
        parts = parseScpi(text);
    } catch {
        return [];
    }
    return parts.flatMap(({ tag, value = '', token }) => {
        const isTarget = tag === SCPI_PART_QUERY_WITH_ASSIGNMENT;
        if (!isTarget && tag !== SCPI_PART_EXPR) return [];
        if (value.startsWith('{')) return [{ start: token.offset + 1, end: token.offset + value.length - 1, isTarget }];
        return [{ start: token.offset - value.length, end: token.offset, isTarget }];
    });
}

function parseQuietly(text: string): ExpressionNode | undefined {
    try {
        return expressionParser.parse(text);
    } catch {
        return undefined;
    }
}

/** Types what can be typed: a mistake in one place must not hide the names in others. */
function typeTolerantly(scope: ExpressionScope, node: ExpressionNode, assignable: boolean): void {
    try {
        findValueTypeInExpressionNode(scope, node, assignable);
    } catch {
        for (const part of partsWithNames(node)) typeTolerantly(scope, part, assignable);
    }
}

/** The parts of a node that are expressions of their own: no fields, keys or functions. */
function partsWithNames(node: ExpressionNode): ExpressionNode[] {
    if (node.type === 'CallExpression') return node.arguments;
    if (node.type === 'MemberExpression' && !node.computed) return [node.object];
    if (node.type === 'ObjectExpression') return node.properties.map(({ value }) => value);
    if (isOperation(node)) return [chainOf(node)[0]!.left, ...chainOf(node).map(({ right }) => right)];
    return childrenOf(node);
}

function namesOf(project: Project, node: ExpressionNode, offset: number): NameInText[] {
    const { start, end } = node.location;
    if (node.type === 'Identifier') {
        const object = node.declaration instanceof QelObject ? node.declaration : undefined;
        const { identifierType, valueType } = node;
        return [{ start: start.offset + offset, end: end.offset + offset, object, identifierType, valueType }];
    }
    const textResource = findTextResource(node);
    if (textResource) return nameInText(getProjectScope(project).findTextResource(String(textResource.value)), textResource, offset);
    const typeName = node.type === 'CallExpression' ? findTypeName(node.callee, node.arguments[0]) : undefined;
    if (!typeName) return [];
    const type = String(typeName.value);
    const textStart = typeName.location.start.offset + offset + 1;
    // `Flow.makeValue("Point", …)` may leave out what kind of type it names.
    if (type.includes(':')) return resolveTypeNames(project, type, textStart);
    return resolveTypeNames(project, `struct:${type}`, textStart - 'struct:'.length);
}

/** What names a text that is translated: `T"Title"`, `Flow.translate("Title")`. */
function findTextResource(node: ExpressionNode): TextResource | Literal | undefined {
    if (node.type === 'TextResource') return node;
    if (node.type !== 'CallExpression' || nameOfFunction(node.callee) !== 'translate') return undefined;
    const [first] = node.arguments;
    return first?.type === 'Literal' ? first : undefined;
}

/** The object that a text in quotes names. Nothing where the name is written with escapes. */
function nameInText(object: unknown, { value, location }: TextResource | Literal, offset: number): NameInText[] {
    const end = location.end.offset - 1;
    const start = end - String(value).length;
    return object instanceof QelObject && location.source.slice(start, end) === value ? [{ start: start + offset, end: end + offset, object }] : [];
}

/** What the texts name that the expression of such a property gives. */
function resolveGivenNames(project: Project, { givesNameIn }: PropertyInfo, root: ExpressionNode, offset: number): NameInText[] {
    const objects = (givesNameIn ? getProperty(project, givesNameIn) : undefined) as QelObject[] | undefined;
    return objects ? givenTexts(root).flatMap(text => nameInText(objects.find(object => nameOf(object) === text.value), text, offset)) : [];
}

/** Both texts of `isDark ? "Dark" : "Light"`, but none that is only compared. */
function givenTexts(node: ExpressionNode): Literal[] {
    if (node.type === 'ConditionalExpression') return [node.consequent, node.alternate].flatMap(givenTexts);
    return node.type === 'Literal' ? [node] : [];
}

const nameOfFunction = (callee: ExpressionNode): string => (callee.type === 'MemberExpression' && callee.property.type === 'Identifier' ? callee.property.name : '');

/** The text by which `Flow.makeValue` and `Flow.makeArrayValue` name a type, unless it is written with escapes. */
function findTypeName(callee: ExpressionNode, first: ExpressionNode | undefined): Literal | undefined {
    if (!/^make(Array)?Value$/.test(nameOfFunction(callee)) || first?.type !== 'Literal' || typeof first.value !== 'string') return undefined;
    return first.location.end.offset - first.location.start.offset === first.value.length + 2 ? first : undefined;
}

/** The variables to which a record such as `{"speed": 42, "lib.mode": 1}` gives values. The number of an element is none. */
function resolveKeys(owner: QelObject, text: string): NameInText[] {
    const root = parseQuietly(text);
    const { project, localVariables } = getExpressionScope(owner);
    const { imports } = getProject(owner).settings.general;
    return (root?.type === 'ObjectExpression' ? root.properties : []).flatMap(({ key }): NameInText[] => {
        if (key.type !== 'Identifier' || SYSTEM_VARIABLE_TYPES.has(key.name)) return [];
        const object = localVariables.find(key.name) ?? project.findGlobalVariable(key.name);
        const end = key.location.end.offset - (text[key.location.start.offset] === '"' ? 1 : 0);
        const start = end - key.name.length;
        const own = key.name.lastIndexOf(IMPORT_AS_PREFIX) + 1;
        const directive = own ? imports.find(({ importAs }) => importAs && key.name.startsWith(importAs + IMPORT_AS_PREFIX)) : undefined;
        return [
            ...(directive ? [{ start, end: start + directive.importAs!.length, object: directive }] : []),
            { start: start + own, end, object: object instanceof QelObject ? object : undefined }
        ];
    });
}

/** The structure or enumeration that a type such as "array:struct:Point" names. */
function resolveTypeNames(project: Project, type: string, offset: number): ResolvedName[] {
    const [, beforeName, kind, name] = /^(\s*(?:array:)*(struct|enum):)(.*\S)\s*$/.exec(type) ?? [];
    if (!name) return [];
    const found = kind === 'enum' ? getEnumFromType(project, `enum:${name}`) : getStructureFromType(project, `struct:${name}`);
    const start = offset + beforeName!.length;
    return found instanceof QelObject ? [{ start, end: start + name.length, object: found }] : [];
}
