/*
 * Joins the function tables into one record by full name, then numbers functions and operators
 * together by name. The order matters, since buildOperationIndexes reads the finished function
 * record. Neither record has a prototype, so a name such as "toString" finds nothing unless a
 * table defines it.
 */
import { arrayFunctions, jsonFunctions } from './functions/array-functions.ts';
import { dateFunctions } from './functions/date-functions.ts';
import type { BuiltInFunction } from './functions/define-functions.ts';
import { flowFunctions, lvglFunctions } from './functions/flow-functions.ts';
import { mathFunctions } from './functions/math-functions.ts';
import { blobFunctions, textFunctions } from './functions/text-functions.ts';
import { binaryOperators, CONDITIONAL_OPERATION_INDEX, CONDITIONAL_OPERATOR, logicalOperators, unaryOperators } from './operators.ts';

/** Every function of the language, by its full name. */
export const builtInFunctions: Record<string, BuiltInFunction> = Object.assign(
    Object.create(null),
    Object.fromEntries(
        [flowFunctions, dateFunctions, mathFunctions, textFunctions, arrayFunctions, jsonFunctions, blobFunctions, lvglFunctions].flat()
    )
);

/** The number of every operation by its name: operators, the conditional, functions. */
export const operationIndexes: Record<string, number> = Object.assign(Object.create(null), buildOperationIndexes());

function buildOperationIndexes(): Record<string, number> {
    const operators = [binaryOperators, logicalOperators, unaryOperators].flatMap(table => Object.values(table));
    // Names share one space here: where two entries had the same name, the later one would win, so
    // functions come before nothing and override operators.
    return Object.fromEntries([
        ...operators.map(({ name, operationIndex }) => [name, operationIndex]),
        [CONDITIONAL_OPERATOR, CONDITIONAL_OPERATION_INDEX],
        ...Object.entries(builtInFunctions).map(([name, { operationIndex }]) => [name, operationIndex])
    ]);
}
