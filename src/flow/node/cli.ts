/*
 * Provides the command that evaluates one expression and prints its value, its type and its
 * compiled words. It sets up a minimal dashboard project in a read-only store, as the expression
 * functions need a project to work in. The same text is then checked, evaluated and compiled, and
 * Constants gathers the constants that the compiled words refer to.
 */
import { inspect } from 'node:util';
import { initProjectEditor } from '../../project/common/project-editor.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import type { ProjectCommand } from '../../project/node/cli.ts';
import { describeInstructions } from '../common/expression/describe-instructions.ts';
import { buildExpression, checkExpression, evalConstantExpression } from '../common/expression/expression.ts';
import { provideHostSystem } from '../common/expression/host-system.ts';
import type { ExpressionAssets } from '../common/expression/instructions.ts';
import '../common/flow-part.ts';

export const flowCommands: ProjectCommand[] = [
    {
        name: 'eval',
        parameters: "'EXPRESSION'",
        description: 'Shows the value of an expression, its type and its compiled words',
        run: evaluate
    }
];

async function evaluate(text: string): Promise<number> {
    provideHostSystem({ platform: process.platform, architecture: process.arch });
    await initProjectEditor();
    const store = ProjectStore.create({ type: 'read-only' });
    const project = loadProject(store, { settings: { general: { projectType: 'dashboard' }, build: {} } });
    store.setProject(project, undefined);
    // No result is read here, so a bad expression ends the command only by an error thrown before
    // anything is printed.
    checkExpression(project, text);
    const { value, valueType } = evalConstantExpression(project, text);
    console.log(`value: ${inspect(value, { depth: null })}`);
    console.log(`type: ${valueType}`);
    const assets = new Constants();
    // This fills assets.constants, so it has to come before the words are described.
    const words = buildExpression(assets, undefined, project, text);
    console.log(['words:', ...describeInstructions(words, assets.constants)].join('\n  '));
    return 0;
}

/** Numbers constants as a build does. Nothing else can occur in an expression that stands alone. */
class Constants implements ExpressionAssets {
    /**
     * Undefined and null hold places 0 and 1, so the first new constant gets 2.
     */
    readonly constants = [
        { value: undefined as unknown, valueType: 'undefined' },
        { value: null, valueType: 'null' }
    ];
    private readonly documents: string[] = [];

    getConstantIndex(value: unknown, valueType: string): number {
        // Object.is finds NaN again and keeps 0 apart from -0. Equal values of different types get
        // places of their own.
        const index = this.constants.findIndex(constant => Object.is(constant.value, value) && constant.valueType === valueType);
        return index >= 0 ? index : this.constants.push({ value, valueType }) - 1;
    }

    getJSONDocumentId(text: string): number {
        // Numbers start at 1: an unknown text gives -1 + 1 = 0, and push then returns the new
        // length.
        return this.documents.indexOf(text) + 1 || this.documents.push(text);
    }

    readonly getTypeIndex = () => -1;
    readonly getComponentInputIndex = () => -1;
    readonly getComponentOutputIndex = () => -1;
    readonly getGlobalVariableIndex = () => -1;
    readonly getTextResourceIndex = () => -1;
}
