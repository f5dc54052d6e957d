/*
 * Gives tests of the expression language a scope, run-time values and build tables without opening
 * a project document. The same variable objects back `exampleProject` and `ExampleAssets`, so a
 * declaration that a lookup by name finds is the very object whose position the assets search for.
 * `exampleValues` holds what those names are worth at run time, and `exampleTypes` both converts
 * values for the project and numbers types for the assets.
 */
import { makeBuiltInConstants } from '../built-in-constants.ts';
import { type ExpressionScope, type NamedEnum, type NamedImport, NumberedNames, type ProjectScope, type TypedName } from '../expression-scope.ts';
import { TypesStore } from '../../types/types-store.ts';
import type { ExpressionAssets } from '../instructions.ts';

const byName = <T extends { name: string }>(entries: T[]) => new Map(entries.map(entry => [entry.name, entry]));
const typed = (names: Record<string, string>): TypedName[] => Object.entries(names).map(([name, type]) => ({ name, type }));

const point = byName(typed({ x: 'integer', y: 'integer', label: 'string' }));
const color: NamedEnum = { name: 'Color', membersMap: byName([{ name: 'Red', value: 0 }, { name: 'Green', value: 5 }]) };
const globals = byName(
    typed({
        speed: 'integer',
        level: 'double',
        title: 'string',
        isOn: 'boolean',
        color: 'enum:Color',
        values: 'array:integer',
        corner: 'struct:Point',
        corners: 'array:struct:Point',
        data: 'any',
        missing: 'string'
    })
);
/**
 * The type differs from the integer `speed` of the project itself, so a result shows which of the
 * two a name was resolved to.
 */
const library = byName(typed({ speed: 'double' }));

/** The types of the example by their numbers. */
export const exampleTypes = new TypesStore({
    structures: new Map([['Point', { name: 'Point', fields: [...point.values()] }]]),
    enums: new Map([['Color', 0]]),
    systemEnums: [],
    objectTypes: new Map()
});

/**
 * Names one variable and no further imports, while `unloaded` has no project at all: a lookup
 * through it has to cope with undefined.
 */
const lib: NamedImport = { declaration: { importAs: 'lib' }, project: { globalVariables: library, findImport: () => undefined } };
const unloaded: NamedImport = { declaration: { importAs: 'unloaded' } };

/** A project with a few variables of every kind, for tests of the language alone. */
export const exampleProject: ProjectScope = {
    traits: { isLVGL: false, isDashboard: true },
    constants: makeBuiltInConstants({ platform: 'linux', architecture: 'x64', projectFolder: '/p', projectFile: '/p/a.qel-project' }, { isLVGL: false }),
    findGlobalVariable: name => (name === 'lib.speed' ? library.get('speed') : globals.get(name)),
    findEnum: name => (name === 'Color' ? color : undefined),
    findImport: name => ({ lib, unloaded })[name],
    typeOf: ({ type }) => type,
    toMainType: type => type,
    findFields: type => (type === 'struct:Point' ? point : undefined),
    convertValue: (value, type) => exampleTypes.values.convert(value, type),
    hasTextResource: id => id === 'hello',
    translate: id => {
        if (id !== 'hello') throw new Error(`Text resource "${id}" not found`);
        return 'Zdravo';
    },
    // An index past the two colors gives 0.
    getThemeColor: index => [0xff0000, 0x00ff00][index] ?? 0
};

export const exampleScope: ExpressionScope = {
    project: exampleProject,
    component: {},
    inputs: typed({ '@seqin': 'any', voltage: 'double' }),
    outputs: typed({ result: 'integer' }),
    localVariables: new NumberedNames(typed({ width: 'integer', counter: 'integer' }))
};

/**
 * The values agree with the declarations: 5 is the value of `Color.Green`, and `$index` repeats
 * the first entry of `$indexes`.
 */
export const exampleValues: Record<string, unknown> = {
    speed: 7,
    level: 2.5,
    title: 'abc',
    isOn: true,
    color: 5,
    values: [10, 20, 30],
    corner: { x: 1, y: 2, label: 'a' },
    corners: [{ x: 3, y: 4, label: 'b' }],
    data: { list: [{ name: 'deep' }], empty: null },
    missing: undefined,
    'lib.speed': 0.5,
    width: 100,
    counter: 3,
    $index: 4,
    $indexes: [4, 1]
};

/** Numbers constants and types as a build does, and keeps what it numbered. */
export class ExampleAssets implements ExpressionAssets {
    /**
     * Indexes 0 and 1 are taken from the start, so the first constant that a test adds gets 2.
     */
    readonly constants: { value: unknown; valueType: string }[] = [
        { value: undefined, valueType: 'undefined' },
        { value: null, valueType: 'null' }
    ];
    readonly jsonValues: unknown[] = [];
    /**
     * The ten variables of the project take 0 to 9, and the one of the library follows as 10.
     */
    readonly globals = [...globals.values(), library.get('speed')!];

    /**
     * The type counts as well as the value: 1 as integer and 1 as double get two entries.
     * `Object.is` finds NaN again and keeps 0 and -0 apart.
     */
    getConstantIndex(value: unknown, valueType: string): number {
        const index = this.constants.findIndex(constant => Object.is(constant.value, value) && constant.valueType === valueType);
        return index >= 0 ? index : this.constants.push({ value, valueType }) - 1;
    }

    /**
     * Numbers start at 1, because `push` answers the new length: document 1 is `jsonValues[0]`.
     * Equal texts get separate numbers, and text that is no JSON throws.
     */
    getJSONDocumentId(text: string): number {
        return this.jsonValues.push(JSON.parse(text));
    }

    getTypeIndex(valueType: string): number {
        return exampleTypes.getValueTypeIndex(valueType) ?? -1;
    }

    getTextResourceIndex(id: string): number {
        return id === 'hello' ? 0 : -1;
    }

    getComponentInputIndex(_component: object, inputName: string): number {
        return exampleScope.inputs.findIndex(({ name }) => name === inputName);
    }

    getComponentOutputIndex(_component: object, outputName: string): number {
        return exampleScope.outputs.findIndex(({ name }) => name === outputName);
    }

    /**
     * Compares by identity, so a copy of a declaration gives -1.
     */
    getGlobalVariableIndex(variable: object): number {
        return this.globals.indexOf(variable as TypedName);
    }
}
