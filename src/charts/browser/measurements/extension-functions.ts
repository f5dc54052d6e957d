import { autorun } from 'mobx';
import * as v from 'valibot';
import { extensions, tryLoadExtensionCode } from '../../../platform/browser/extensions/extensions.ts';
import { BUILT_IN_FUNCTIONS, type MeasurementFunctionDescriptor, type MeasurementParameter } from '../../common/measurements/measurement-functions.ts';
import type { MeasurementFunctionScript } from '../../common/measurements/measurement-task.ts';
import { registerMeasurementFunctions } from './measurement-registry.ts';

const isFree = (id: string) => BUILT_IN_FUNCTIONS.every(builtIn => builtIn.id !== id);

const functionSchema = v.object({
    id: v.pipe(v.string(), v.check(isFree, 'A built-in function has this id')),
    name: v.string(),
    script: v.custom<MeasurementFunctionScript>(value => typeof value === 'function'),
    arity: v.optional(v.pipe(v.number(), v.integer(), v.minValue(1))),
    resultType: v.optional(v.picklist(['value', 'chart'])),
    parametersDescription: v.optional(v.array(v.custom<MeasurementParameter>(value => typeof value === 'object' && value !== null)))
});

let isFollowing = false;

/** Offers what installed extensions measure, from when somebody first wants to measure. */
export function followExtensions(): void {
    if (isFollowing) return;
    isFollowing = true;
    /** What takes the functions of an extension away, by the address of its code. */
    const registered = new Map<string, () => void>();
    autorun(() => {
        const ofThisType = [...extensions.values()].filter(({ extensionType }) => extensionType === 'measurement-functions');
        const present = new Map(ofThisType.map(extension => [extension.codeAddress ?? extension.id, extension]));
        for (const [address, remove] of registered) if (!present.has(address) && registered.delete(address)) remove();
        for (const [address, extension] of present) {
            if (registered.has(address)) continue;
            let isGone = false;
            registered.set(address, () => void (isGone = true));
            void tryLoadExtensionCode(extension).then(code => {
                if (!isGone) registered.set(address, registerMeasurementFunctions(readFunctions(extension.id, code['measurementFunctions'])));
            });
        }
    });
}

/** What is no function, with a name and all, is left out, and so is one that would take the place of a built-in one in all charts. */
export function readFunctions(extensionId: string, functions: unknown): MeasurementFunctionDescriptor[] {
    if (!Array.isArray(functions)) return [];
    return functions.flatMap(each => {
        const read = v.safeParse(functionSchema, each);
        if (!read.success) console.error(`A measurement function of "${extensionId}" can't be used:`, v.flatten(read.issues));
        return read.success ? [read.output] : [];
    });
}
