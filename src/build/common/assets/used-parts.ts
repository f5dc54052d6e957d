/** What the flows of a build use of the engine. Programs for devices do without the rest. */
export class UsedParts {
    /** Operators and functions, by their names. */
    readonly operations = new Set<string>();
    /** Kinds of components, by their numbers. */
    readonly components = new Set<number>();
    readonly lvglActions = new Set<number>();
}
