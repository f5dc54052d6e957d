import type { BuiltInConstant } from './built-in-constants.ts';

/** An input, output, user property, variable or structure field, as expressions see it. */
export interface TypedName {
    readonly name: string;
    /** A value type name. */
    readonly type: string;
    /** Of a user property that is another name for a place of the caller, which may hold a value of another type. */
    readonly assignable?: boolean;
}

export interface NamedEnum {
    readonly name: string;
    readonly membersMap: ReadonlyMap<string, { readonly name: string; readonly value: number }>;
}

/** A project under the name by which another one imports it. */
export interface NamedImport {
    /** The directive that imports it. */
    readonly declaration: object;
    /** Nothing while the project isn't loaded. */
    readonly project?: {
        /** Its global variables by their own names; nothing when it has no variables. */
        readonly globalVariables?: ReadonlyMap<string, TypedName>;
        findImport(name: string): NamedImport | undefined;
    };
}

/** What an expression can name anywhere in a project. */
export interface ProjectScope {
    readonly traits: { readonly isLVGL: boolean; readonly isDashboard: boolean };
    readonly constants: Readonly<Record<string, BuiltInConstant>>;
    /** By the name as the main project sees it, such as "speed" or "lib.speed". */
    findGlobalVariable(fullName: string): TypedName | undefined;
    findEnum(name: string): NamedEnum | undefined;
    findImport(name: string): NamedImport | undefined;
    /** The type of a variable or a field, by the name that this project has for it. Others that it uses may declare it. */
    typeOf(declared: TypedName): string;
    /** The same type as the main project names it, for which a build is made. */
    toMainType(valueType: string): string;
    /** The fields of a structure or object type; nothing for other types. */
    findFields(valueType: string): ReadonlyMap<string, TypedName> | undefined;
    /** The value as a place of the type holds it. Throws when it can't be of the type. */
    convertValue(value: unknown, valueType: string): unknown;
    hasTextResource(id: string): boolean;
    /** The text in the selected language. Throws when it is missing. */
    translate(textResourceId: string): string;
    getThemeColor(colorIndex: number): number;
}

/** What an expression can name at one place: in a property of a component, or of the project itself. */
export interface ExpressionScope {
    readonly project: ProjectScope;
    /** Whose inputs are read while a flow runs. */
    readonly component?: object;
    readonly inputs: readonly TypedName[];
    readonly outputs: readonly TypedName[];
    /** User properties, then local variables of the flow, in the order in which the engine numbers them. */
    readonly localVariables: NumberedNames;
}

/** Names that are found at once, however many there are. Of several that are equal the first counts. */
export class NumberedNames {
    private readonly numbers = new Map<string, number>();

    constructor(readonly list: readonly TypedName[]) {
        for (const [number, { name }] of list.entries()) if (!this.numbers.has(name)) this.numbers.set(name, number);
    }

    find(name: string): TypedName | undefined {
        const number = this.numbers.get(name);
        return number === undefined ? undefined : this.list[number];
    }

    numberOf(name: string): number | undefined {
        return this.numbers.get(name);
    }

    /** Whether a text of expressions may name one of them. */
    areIn(text: string): boolean {
        return this.numbers.size > 0 && (text.match(WORDS)?.some(word => this.numbers.has(word)) ?? false);
    }
}

const WORDS = /[A-Za-z_$][A-Za-z0-9_]*/g;

/** For the few names that a component has. */
export function findByName(list: readonly TypedName[], name: string): TypedName | undefined {
    for (const entry of list) if (entry.name === name) return entry;
    return undefined;
}
