import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';

/** The result of a text such as "2 * 8", with the constants of the object's project. */
export function evaluateNumber(object: QelObject, text: string): number | undefined {
    try {
        const { value } = evalConstantExpression(getProject(object), text);
        return Number.isFinite(value) ? (value as number) : undefined;
    } catch {
        return undefined;
    }
}
