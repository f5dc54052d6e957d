import { observable, type ObservableMap, runInAction } from 'mobx';
import { QelObject } from '../../project/common/model/qel-object.ts';
import { getProject } from '../../project/common/project/project-helpers.ts';
import type { Project } from '../../project/common/project/project.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { evalConstantExpression, type Expression } from './expression/expression.ts';
import { getProjectScope } from './expression/project-scope.ts';
import { SYSTEM_VARIABLE_TYPES } from './expression/value-type-pass.ts';
import { getEnumMemberNames } from './types/project-value-types.ts';
import { isArrayType, isEnumType, isStructType } from './types/value-type-names.ts';

/** A variable, or a record that stands for one. */
export interface ContextVariable {
    name: string;
    fullName: string;
    type: string;
    defaultValue?: unknown;
    defaultValueList?: string;
}

type Overrides = Record<string, unknown>;

const isMissing = (value: unknown): value is null | undefined => value === undefined || value === null;

/**
 * The values of variables as widgets, expressions and interpreted flows see them. Contexts form a chain: the root holds the global
 * variables, each child the local variables of a flow or values that take precedence. Reading walks outwards; writing goes to the
 * context that owns the variable.
 */
export class DataContext {
    readonly runtimeValues: ObservableMap<string, unknown> = observable.map(undefined, { deep: false });
    readonly localVariables?: ReadonlyMap<string, ContextVariable>;
    /** Values stand in for some variables, as a page wants while it is edited. */
    readonly hasOverrides: boolean;

    constructor(
        readonly project: Project,
        readonly parentDataContext?: DataContext,
        readonly defaultValueOverrides?: Overrides,
        localVariables?: ReadonlyMap<string, ContextVariable>
    ) {
        this.localVariables = localVariables;
        this.hasOverrides = parentDataContext?.hasOverrides || Object.keys(defaultValueOverrides ?? {}).some(name => !SYSTEM_VARIABLE_TYPES.has(name));
        if (!parentDataContext) this.initGlobalVariables();
        if (localVariables) this.initLocalVariables(localVariables);
    }

    createWithDefaultValueOverrides(overrides: Overrides): DataContext {
        return new DataContext(this.project, this, overrides);
    }

    /** Of several variables of one name the last counts. */
    createWithLocalVariables(variables: readonly ContextVariable[]): DataContext {
        return new DataContext(this.project, this, undefined, new Map(variables.map(variable => [variable.fullName, variable])));
    }

    /** Forgets every value; global variables start again with their default values. */
    clear(): void {
        runInAction(() => {
            this.runtimeValues.clear();
            if (!this.parentDataContext) this.initGlobalVariables();
        });
    }

    get(name: string): any {
        if (SYSTEM_VARIABLE_TYPES.has(name)) return this.getDefaultValue(name);
        const variable = name ? this.findVariable(name) : undefined;
        if (!variable) return undefined;
        const { hasValue, value } = this.getRuntimeValue(variable);
        if (hasValue) return value;
        return readDefaultText(this.projectOf(variable), variable, this.getDefaultValue(name) ?? variable.defaultValue);
    }

    has(name: string): boolean {
        return SYSTEM_VARIABLE_TYPES.has(name) ? this.get(name) !== undefined : this.findVariable(name) !== undefined;
    }

    set(name: string, value: unknown): void {
        runInAction(() => this.setRuntimeValue(name, value));
    }

    setRuntimeValue(name: string, value: unknown): void {
        const { parentDataContext: parent, localVariables, runtimeValues } = this;
        if (parent && !localVariables?.has(name)) return parent.setRuntimeValue(name, value);
        if (!parent && !this.findVariable(name)) throw new Error(`variable "${name}" not found`);
        runtimeValues.set(name, value);
    }

    /** @contract */
    getBool(name: string): boolean {
        const value = this.get(name);
        return Number.isInteger(value) ? value !== 0 : value === true;
    }

    getEnumValue(name: string): number {
        const value = this.get(name);
        if (typeof value === 'boolean') return value ? 1 : 0;
        if (Number.isInteger(value)) return value;
        const variable = this.findVariable(name);
        if (typeof value !== 'string' || !variable || !isEnumType(variable.type)) return 0;
        const position = getEnumMemberNames(this.projectOf(variable), variable.type).indexOf(value);
        if (position < 0) console.error('Invalid enum value', name, value);
        return Math.max(position, 0);
    }

    getValueList(name: string): unknown[] {
        const variable = this.findVariable(name);
        if (!variable) return [];
        try {
            return JSON.parse(variable.defaultValueList ?? '');
        } catch {
            console.error('Invalid value list', name);
            return [];
        }
    }

    findVariable(name: string): ContextVariable | undefined {
        const local = this.localVariables?.get(name);
        if (local) return local;
        if (this.parentDataContext) return this.parentDataContext.findVariable(name);
        return getProjectScope(this.project).findGlobalVariable(name) as ContextVariable | undefined;
    }

    getRuntimeValue(variable: ContextVariable | undefined): { hasValue: boolean; value?: unknown } {
        if (!variable) return { hasValue: false };
        const { fullName } = variable;
        const override = this.ownOverride(fullName);
        if (!isMissing(override)) return { hasValue: true, value: override };
        const value = this.runtimeValues.get(fullName);
        if (value !== undefined || this.runtimeValues.has(fullName)) return { hasValue: true, value };
        return this.parentDataContext?.getRuntimeValue(variable) ?? { hasValue: false };
    }

    isOverridden(name: string): boolean {
        return this.hasOverrides && !SYSTEM_VARIABLE_TYPES.has(name) && !isMissing(this.getDefaultValue(name));
    }

    /** The value that takes precedence under a name, from the innermost context that has one. */
    getDefaultValue(name: string): unknown {
        return this.ownOverride(name) ?? this.parentDataContext?.getDefaultValue(name);
    }

    /** @contract */
    findVariableDefaultValue(name: string): unknown {
        return this.getDefaultValue(name);
    }

    /** The values that can be written as JSON, for the record of a run. */
    get debugInfo(): { runtimeValues: Record<string, unknown> } {
        const values: [string, unknown][] = [];
        for (const [name, value] of this.runtimeValues) {
            try {
                const text = JSON.stringify(value);
                if (text !== undefined) values.push([name, JSON.parse(text)]);
            } catch {
                // A connection, for example, belongs to the run alone.
            }
        }
        return { runtimeValues: Object.fromEntries(values) };
    }

    set debugInfo({ runtimeValues }: { runtimeValues: Record<string, unknown> }) {
        const restore = ([name, value]: [string, unknown]) => {
            const variable = this.findVariable(name);
            return [name, variable ? getProjectScope(this.projectOf(variable)).restoreValue(value, variable.type) : value] as const;
        };
        runInAction(() => this.runtimeValues.merge(Object.entries(runtimeValues).map(restore)));
    }

    private ownOverride(name: string): unknown {
        const overrides = this.defaultValueOverrides;
        return overrides && Object.hasOwn(overrides, name) ? overrides[name] : undefined;
    }

    private get isRunning(): boolean {
        return getProjectStore(this.project).runtime !== undefined;
    }

    private initGlobalVariables(): void {
        if (!this.project.variables) return;
        for (const variable of this.project.allGlobalVariables)
            this.runtimeValues.set(variable.fullName, this.evalGlobalDefault(variable));
    }

    /** A running project must not start with wrong values; the editor shows what it can. */
    private evalGlobalDefault(variable: ContextVariable): unknown {
        const { defaultValue } = variable;
        const project = this.projectOf(variable);
        try {
            return evalDefaultValue(project, variable);
        } catch (error) {
            if (this.isRunning) throw error;
            if (project.projectTypeTraits.hasFlowSupport) return null;
            return findAssetByName(project, String(defaultValue)) ?? defaultValue;
        }
    }

    private initLocalVariables(variables: ReadonlyMap<string, ContextVariable>): void {
        for (const [fullName, variable] of variables)
            // What it is in a running flow is told by whoever runs that.
            this.runtimeValues.set(fullName, this.isRunning ? undefined : this.evalLocalDefault(variable));
    }

    private evalLocalDefault(variable: ContextVariable): unknown {
        try {
            return evalDefaultValue(this.projectOf(variable), variable);
        } catch {
            return undefined;
        }
    }

    /** A variable of an imported project speaks of what that project holds. */
    private projectOf(variable: ContextVariable): Project {
        return variable instanceof QelObject ? getProject(variable) : this.project;
    }
}

/** As in a built project: a date that is written as a text is a date, and fields that are left out have the values of their types. */
function evalDefaultValue(project: Project, { defaultValue, type }: ContextVariable): unknown {
    const { value } = evalConstantExpression(project, defaultValue as Expression);
    const isTyped = project.projectTypeTraits.hasFlowSupport || isStructType(type) || isArrayType(type);
    return isTyped ? getProjectScope(project).convertValue(value, type) : value;
}

function findAssetByName(project: Project, name: string): unknown {
    for (const [key, assets] of project._assets.maps.name.allAssets) if (key.endsWith(`/${name}`)) return assets[0];
    return undefined;
}

const FLAG_TEXTS = new Map([
    ['1', true],
    ['true', true],
    ['0', false],
    ['false', false]
]);

/** Default values of projects without flows are plain texts; the variable's type says how to read them. */
function readDefaultText(project: Project, variable: ContextVariable, value: unknown): unknown {
    if (isMissing(value)) return undefined;
    const { type } = variable;
    const complain = (kind: string) => console.error(`Invalid ${kind} default value`, variable.name, value);
    if (type === 'integer') {
        const number = parseInt(String(value), 10);
        if (Number.isNaN(number)) complain('integer');
        return number;
    }
    if (type === 'float') {
        const number = parseFloat(String(value));
        if (Number.isNaN(number)) complain('float');
        return Number.isNaN(number) ? value : number;
    }
    if (type === 'boolean') return FLAG_TEXTS.get(String(value).trim().toLowerCase());
    if (type === 'array') return readList(value, () => complain('array'));
    if (isEnumType(type) && !getEnumMemberNames(project, type).includes(String(value))) complain('enum');
    return value;
}

function readList(value: unknown, complain: () => void): unknown {
    if (typeof value !== 'string') return value;
    try {
        return JSON.parse(value);
    } catch {
        complain();
        return [];
    }
}
