import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import { isValueTypeOf, TOO_LARGE } from '../../../flow/common/types/value-checks.ts';
import { translateType } from '../../../flow/common/types/types-of-imports.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { UserProperty } from '../../../pages/common/flows/user-property.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Assets } from './asset-collector.ts';

/** The variables of a build: the numbers of the global ones, and what each starts with. */
export class Variables {
    private readonly indexes = new Map<object, number>();
    private indexed = 0;
    private readonly values = new Map<object, { value: unknown }>();

    constructor(private readonly assets: Assets) {}

    getIndex(variable: object): number {
        const { globalVariables } = this.assets.lists;
        // Things that are referred to later join the list.
        for (let index = this.indexed; index < globalVariables.length; index++)
            if (!this.indexes.has(globalVariables[index]!)) this.indexes.set(globalVariables[index]!, index);
        this.indexed = globalVariables.length;
        return this.indexes.get(variable) ?? this.getMasterIndex(variable as Variable);
    }

    /** Those of the master project, which have ids, follow those of the image. */
    private getMasterIndex(variable: Variable): number {
        const { lists, references } = this.assets;
        return variable.id && references.isOfMaster(variable) ? lists.globalVariables.length + variable.id - 1 : -1;
    }

    /** As the project that is built names it. */
    getType(variable: Variable | UserProperty): string {
        return translateType(variable.type, getProject(variable), this.assets.project);
    }

    /** Evaluated once for the whole build. A mistake is reported, and nothing takes its place. */
    getDefaultValue(variable: Variable | UserProperty): unknown {
        const { values } = this.assets.typesStore;
        if (variable instanceof UserProperty) return values.getDefaultValue(this.getType(variable));
        let known = this.values.get(variable);
        if (!known) {
            try {
                if (!variable.type) throw new Error('Variable type not set');
                if (!this.assets.typesStore.getType(this.getType(variable))) throw new Error(`There is no type "${variable.type}"`);
                const { value, valueType } = evalConstantExpression(getProject(variable), variable.defaultValue);
                const problem = isValueTypeOf(getProject(variable), value, valueType, variable.type);
                if (problem?.startsWith(TOO_LARGE)) throw new Error(`Default value: ${problem}`);
                known = { value: values.convert(value, this.getType(variable)) };
            } catch (error) {
                this.assets.reportError(variable, (error as Error).message);
                known = { value: null };
            }
            this.values.set(variable, known);
        }
        return known.value;
    }
}
