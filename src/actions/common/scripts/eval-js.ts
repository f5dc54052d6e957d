/*
 * Runs JavaScript that a flow contains, with the values of flow expressions put in. The
 * expressions in braces are replaced by names, and the resulting text is both what the build
 * writes and the key under which the loaded script is kept. Preparation must load the scripts
 * before execution looks them up. Execution then evaluates the expressions, passes them under the
 * same names and sends out the result.
 */
import { templateLiteralToExpressions } from '../../../flow/common/expression/template-literal.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeTemplateLiteralProperty } from '../../../pages/common/components/expression-properties.ts';
import { registerExecution, registerPreparation } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { pageAccess } from '../outside/page-access.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { toFunctionBody } from './completion-value.ts';

type Values = Record<string, unknown>;
/**
 * A loaded function body. It reads its expressions as values._val0, values._val1 and so on.
 */
export type Script = (values: Values) => unknown;

const RESULT = { name: 'result', type: 'any' };

/** Runs a text in JavaScript, with expressions of the flow in braces. */
export class EvalJSExprActionComponent extends StepActionComponent {
    /**
     * Only declared, so that the class creates no field that would overwrite a value set by the
     * base class.
     */
    declare expression: string;

    /** The text with a name in place of each expression, and the expressions, each once. */
    get expanded(): { text: string; expressions: string[] } {
        const { expression = '' } = this;
        const expressions: string[] = [];
        let text = '';
        let position = 0;
        // The places include their braces, hence the cut by one at both ends. '{a} + {b} * {a}'
        // becomes 'values._val0 + values._val1 * values._val0' with the expressions a and b.
        for (const { start, end } of templateLiteralToExpressions(expression)) {
            const part = expression.slice(start + 1, end - 1).trim();
            if (!expressions.includes(part)) expressions.push(part);
            text += `${expression.slice(position, start)}values._val${expressions.indexOf(part)}`;
            position = end;
        }
        return { text: text + expression.slice(position), expressions };
    }

    override getBody(): string {
        return this.expression;
    }

    /**
     * The order of the expressions is the numbering of the names in the text, so both must come
     * from the same expansion. Execution reads the text first and the list after it.
     */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { text, expressions } = this.expanded;
        writer.writeObjectOffset(() => writer.writeString(text));
        writer.writeArray(expressions, expression => assets.writeExpression(writer, this, expression));
    }

    static override classInfo: ClassInfo<EvalJSExprActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        properties: [{ ...makeTemplateLiteralProperty({ name: 'expression', propertyGridGroup: 'specific' }), type: PropertyType.JavaScript }],
        defaultValue: { customOutputs: [RESULT] as never },
        needsCustomOutput: true,
        label: () => 'Eval JS',
        icon: 'material:javascript',
        componentPaletteGroupName: 'Dashboard Specific',
        componentPaletteLabel: 'Eval JS',
        componentHeaderColor: '#A6BBCF',
        // A component stored without outputs gets the result output, which execution needs. It is
        // a copy, so that components don't share one object.
        beforeLoadHook: (_component, json) => {
            if (!json.customOutputs?.length) json.customOutputs = [{ ...RESULT }];
        }
    });
}
registerClass('EvalJSExprActionComponent', EvalJSExprActionComponent);

/** By their texts. One that can't be read throws when its turn comes, and leaves the others alone. */
const scripts = new Map<string, Script>();

registerPreparation(EvalJSExprActionComponent, async components => {
    // Each text is loaded once, however many components have it, and not again if it is already in
    // the map.
    const texts = new Set(components.map(({ expanded }) => expanded.text).filter(text => !scripts.has(text)));
    await Promise.all(
        [...texts].map(async text => {
            // Being async, this also turns an error thrown by toFunctionBody into a rejection,
            // which the catch below can take.
            const load = async () => pageAccess().loadScript(toFunctionBody(text));
            // The error is kept as a script that throws it, so Promise.all doesn't fail and only
            // the component that runs this text is affected.
            const script = await load().catch((error: Error) => () => {
                throw error;
            });
            scripts.set(text, script);
        })
    );
});

registerExecution(EvalJSExprActionComponent, context => {
    // Components that differ only in their expressions share a script: '{a} + 1' and '{b} + 1' are
    // both 'values._val0 + 1'.
    const script = scripts.get(context.getStringParam(0));
    if (!script) throw new Error('The script was not loaded');
    // Evaluated anew at each execution; the index gives the same names as in expanded.
    const values = Object.fromEntries(context.getExpressionListParam(4).map((value, index) => [`_val${index}`, value]));
    let result: unknown;
    try {
        result = script(values);
    } catch (error) {
        // The flow hears what is wrong, and the console also where.
        console.error('Error in EvalJSExprActionComponent_execute', error);
        throw error;
    }
    context.propagateValue('result', result);
    context.propagateValueThroughSeqout();
});
