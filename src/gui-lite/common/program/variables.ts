import type { ExpressionScope } from '../../../flow/common/expression/expression-scope.ts';
import { getExpressionScope } from '../../../flow/common/expression/object-scope.ts';
import type { ProjectVariables } from '../../../flow/common/variables/project-variables.ts';
import { Variable } from '../../../flow/common/variables/variable.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { UserProperty } from '../../../pages/common/flows/user-property.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { Code, LiteType, LiteVariable } from '../values/code.ts';
import { compileExpression } from '../values/compile-expression.ts';
import type { Problems } from './problems.ts';

const KNOWN_TYPE = /^(integer|boolean|float|double|string|enum:.+)$/;

/** The longest text that an expression makes, with the 0 at its end. */
const LONGEST_TEXT = 128;

/** The room that a text takes: that of its variable, or enough for any. */
export const sizeOfText = (size: number): number => size || LONGEST_TEXT;

/** The variables of a project, and the expressions that name them. */
export class Variables {
    readonly global: readonly LiteVariable[];
    private readonly known = new Map<object, LiteVariable | undefined>();

    constructor(
        readonly project: Project,
        private readonly problems: Problems
    ) {
        const { globalVariables } = project.variables as ProjectVariables;
        this.global = this.make(globalVariables, ({ native }) => (native ? 'native' : 'global'));
    }

    /** In the order in which they are declared. */
    ofFlow(flow: Flow): { parameters: readonly LiteVariable[]; locals: readonly LiteVariable[] } {
        return {
            parameters: this.make(flow.userProperties, () => 'parameter', flow),
            locals: this.make(flow.localVariables, () => 'flow', flow)
        };
    }

    private make<T extends Variable | UserProperty>(objects: readonly T[], placeOf: (object: T) => LiteVariable['place'], flow?: Flow): LiteVariable[] {
        return objects.flatMap(object => {
            if (!this.known.has(object)) this.known.set(object, this.makeOne(object, placeOf(object), flow));
            return this.known.get(object) ?? [];
        });
    }

    private makeOne(object: Variable | UserProperty, place: LiteVariable['place'], flow: Flow | undefined): LiteVariable | undefined {
        const { name, type } = object;
        if (!KNOWN_TYPE.test(type ?? '')) return void this.problems.report(object, `Unsupported variable type: ${type}`);
        const isOwnText = type === 'string' && (place === 'global' || place === 'flow');
        const size = isOwnText ? Number((object as Variable).size) : 0;
        if (isOwnText && !(Number.isInteger(size) && size > 0)) return void this.problems.report(object, 'String length must be an integer greater than zero');
        return { object, name, type: type as LiteType, place, flow, size };
    }

    /** The code of an expression in a property of the object; nothing, and a message, where there is none. */
    compile(owner: QelObject, text: string | undefined, at: QelObject = owner, propertyName?: string): Code | undefined {
        return this.problems.at(at, propertyName, () => this.compileOrThrow(getExpressionScope(owner), text));
    }

    /** The variable that an expression names as the place for a value. */
    findTarget(owner: QelObject, text: string | undefined, at: QelObject = owner, propertyName?: string): LiteVariable | undefined {
        return this.problems.at(at, propertyName, () => {
            const code = this.compileOrThrow(getExpressionScope(owner), text);
            if (code.kind !== 'variable') throw new Error(`"${text}" is no variable`);
            const { variable } = code;
            if (variable.place === 'parameter' && variable.type === 'string') throw new Error(`The text "${variable.name}" belongs to the caller, so it can't be changed`);
            return variable;
        });
    }

    compileOrThrow(scope: ExpressionScope, text: string | undefined): Code {
        return compileExpression(scope, declaration => this.known.get(declaration), text ?? '');
    }

    /** What the variable has at first; nothing when the project doesn't say. */
    compileDefault({ object }: LiteVariable): Code | undefined {
        const text = object instanceof Variable ? object.defaultValue : undefined;
        const isSet = text !== undefined && text !== null && String(text).trim() !== '';
        return isSet ? this.problems.at(object, 'defaultValue', () => this.compileOrThrow(getExpressionScope(this.project), String(text))) : undefined;
    }
}
