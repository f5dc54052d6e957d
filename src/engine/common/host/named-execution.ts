/*
 * Translates names into the numbers of inputs, properties and outputs and leaves the access itself
 * to abstract methods. A call looks its name up in the entry of the component, hands the number to
 * the subclass and, when reading, filters the result by the expected types. An unknown input,
 * property or output name is reported through throwError, after which the call has no further
 * effect, so callers have to reckon with undefined.
 */
import type { AssetMap, ComponentEntry } from '../../../build/common/assets/asset-map.ts';
import { type ExpectedTypes, keepExpected } from './expected-types.ts';

export type ObjectType = Extract<AssetMap['types'][number], { kind: 'object' }>;

/**
 * What a component does by the names of its inputs, properties and outputs. How they are reached by their numbers is up to the subclass: pages hold
 * the objects of the engine, and hosts outside nothing but addresses.
 */
export abstract class NamedExecution {
    protected abstract readonly map: AssetMap;
    /** Nothing when the flow is over. */
    protected abstract readonly entry: ComponentEntry | undefined;

    abstract throwError(text: string): void;
    /**
     * This and the other methods with numbers are called only after the name has been found, so
     * the number comes from the entry's own index tables.
     */
    protected abstract readInput(input: number): unknown;
    protected abstract clearInput(input: number): void;
    protected abstract readProperty(property: number): unknown;
    protected abstract writeField(property: number, type: ObjectType, field: number, value: unknown): void;
    protected abstract writeProperty(property: number, value: unknown, iterators: readonly number[] | undefined): void;
    protected abstract send(output: number, value: unknown): void;

    getInputValue(inputName: string, expectedTypes?: readonly string[]): unknown {
        const input = this.find('inputIndexes', 'Input', inputName);
        // The comparison is with undefined because 0 is a valid number for an input. The same
        // holds for properties, outputs and fields.
        return input === undefined ? undefined : this.expect(this.readInput(input), expectedTypes);
    }

    clearInputValue(inputName: string): void {
        const input = this.find('inputIndexes', 'Input', inputName);
        if (input !== undefined) this.clearInput(input);
    }

    evalProperty(propertyName: string, expectedTypes?: ExpectedTypes): any {
        const property = this.find('propertyIndexes', 'Property', propertyName);
        return property === undefined ? undefined : this.expect(this.readProperty(property), expectedTypes);
    }

    setPropertyField(propertyName: string, fieldName: string, value: unknown): void {
        const property = this.find('propertyIndexes', 'Property', propertyName);
        if (property === undefined) return;
        // The entry is sure to exist here, since a property number is only found when there is
        // one.
        const type = this.map.types[this.entry!.properties[property]!.valueTypeIndex];
        // A property of the wrong kind and an unknown field are thrown to the caller, unlike an
        // unknown property name, which goes through throwError.
        if (type?.kind !== 'object') throw new Error(`property "${propertyName}" is not object`);
        const field = type.fieldIndexes[fieldName];
        if (field === undefined) throw new Error(`property "${propertyName}" has no field "${fieldName}"`);
        this.writeField(property, type, field, value);
    }

    assignProperty(propertyName: string, value: unknown, iterators?: readonly number[]): void {
        const property = this.find('propertyIndexes', 'Property', propertyName);
        if (property !== undefined) this.writeProperty(property, value, iterators);
    }

    /**
     * An unknown output counts as unused and raises no error, so a component can ask about outputs
     * that it may not have.
     */
    isOutputUsed(outputName: string): boolean {
        return (this.findOutput(outputName)?.connectionLines.length ?? 0) > 0;
    }

    getOutputType(outputName: string): { kind: string; valueType: string } | undefined {
        return this.map.types[this.findOutput(outputName)?.valueTypeIndex ?? -1];
    }

    propagateValue(outputName: string, value: unknown): void {
        // Without this check, a value sent after the end of the flow would be reported as an
        // output that wasn't found.
        if (!this.entry) return;
        const output = this.find('outputIndexes', 'Output', outputName);
        if (output === undefined) return;
        // The type is checked before sending because a subclass may need it to prepare the value.
        if (this.getOutputType(outputName)) this.send(output, value);
        else this.throwError('Invalid value');
    }

    findActionFlowIndex(actionName: string): number | undefined {
        const { actionFlowIndexes } = this.map;
        // Only own keys count, so that a name such as "toString" doesn't find something inherited
        // from the prototype.
        return Object.hasOwn(actionFlowIndexes, actionName) ? actionFlowIndexes[actionName] : undefined;
    }

    private findOutput(name: string): ComponentEntry['outputs'][number] | undefined {
        return this.entry?.outputs[this.entry.outputIndexes[name] ?? -1];
    }

    private find(indexes: 'inputIndexes' | 'propertyIndexes' | 'outputIndexes', kind: string, name: string): number | undefined {
        const { entry } = this;
        // The result is undefined both for an unknown name and for a missing entry, and in both
        // cases the error is reported first.
        if (entry && Object.hasOwn(entry[indexes], name)) return entry[indexes][name];
        this.throwError(`${kind} "${name}" not found`);
        return undefined;
    }

    /**
     * Values read by name pass through here, which lets a subclass take note of them. Without
     * expected types every value is let through.
     */
    protected expect(value: unknown, expectedTypes?: ExpectedTypes): unknown {
        return keepExpected(value, expectedTypes);
    }
}
