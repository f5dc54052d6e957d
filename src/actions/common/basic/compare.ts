/*
 * Defines a flow step that compares up to three operand expressions and leaves through one of two
 * branches. One table drives it: its keys are the operator choices in the property grid, and its
 * functions turn the operands into the single expression written at build time. The body text is
 * put together separately in getBody, so an operator's look and its built meaning are set in two
 * places.
 */
import { COMPONENT_TYPE_COMPARE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { branchOutputs } from '../branch-outputs.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

/**
 * Maps an operator to the expression text built for it. The keys are also the stored property
 * values, so renaming one would leave saved components without a match.
 */
const EXPRESSIONS: Record<string, (a: string, b: string, c: string) => string> = {
    '=': (a, b) => `${a} == ${b}`,
    '<': (a, b) => `${a} < ${b}`,
    '>': (a, b) => `${a} > ${b}`,
    '<=': (a, b) => `${a} <= ${b}`,
    '>=': (a, b) => `${a} >= ${b}`,
    '<>': (a, b) => `${a} != ${b}`,
    NOT: a => `!${a}`,
    AND: (a, b) => `${a} && ${b}`,
    OR: (a, b) => `${a} || ${b}`,
    // For x and y this gives ((x) && !(y)) || (!(x) && (y)), so the text of each operand occurs
    // twice.
    XOR: (a, b) => `(${a} && !${b}) || (!${a} && ${b})`,
    // Both bounds are inclusive: with B 1 and C 5, an A of 1 or 5 is still between them.
    BETWEEN: (a, b, c) => `(${a} >= ${b}) && (${a} <= ${c})`
};

/** Compares values and goes on through "True" or "False". */
export class CompareActionComponent extends ActionComponent {
    declare A: string;
    declare B: string;
    declare C: string;
    declare operator: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [...branchOutputs('True', 'False'), ...super.getOutputs()];
    }

    override getBody(): string {
        const { operator } = this;
        // An operand that is just the name of a custom input shows as its letter A, B or C. Other
        // text shows as typed, and an unset operand as nothing.
        const [a, b, c] = (['A', 'B', 'C'] as const).map(name => (this.customInputs.some(input => input.name === this[name]) ? name : (this[name] ?? '')));
        if (operator === 'NOT') return ` NOT ${a}`;
        return operator === 'BETWEEN' ? `${b}  <= ${a}  <= ${c}` : `${a} ${operator} ${b}`;
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { A = '', B = '', C = '', operator } = this;
        // The parentheses keep an operand's own operators from binding to those of the template: A
        // "x && y" with NOT becomes !(x && y), where !x && y would negate x alone.
        assets.writeExpression(writer, this, EXPRESSIONS[operator]!(`(${A})`, `(${B})`, `(${C})`));
    }

    static override classInfo: ClassInfo<CompareActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:compare_arrows',
        flowComponentId: COMPONENT_TYPE_COMPARE_ACTION,
        properties: [
            makeExpressionProperty({ name: 'A', propertyGridGroup: 'specific' }, 'any'),
            makeExpressionProperty({ name: 'B', propertyGridGroup: 'specific', disabled: ({ operator }) => operator === 'NOT' }, 'any'),
            makeExpressionProperty({ name: 'C', propertyGridGroup: 'specific', disabled: ({ operator }) => operator !== 'BETWEEN' }, 'any'),
            {
                name: 'operator',
                type: PropertyType.Enum,
                enumItems: Object.keys(EXPRESSIONS).map(id => ({ id, label: id })),
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            }
        ],
        defaultValue: { operator: '=' },
        componentHeaderColor: '#AAAA66',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('CompareActionComponent', CompareActionComponent);
