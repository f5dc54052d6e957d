import { providedFunction } from '../../../base/common/provided.ts';
import type { PropertyInfo, SelectParams } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

export interface ExpressionBuilderOptions {
    title: string;
    /** The expression names a place to assign to. */
    assignableExpression: boolean;
}

type OpenExpressionBuilder = (
    object: QelObject,
    propertyInfo: PropertyInfo,
    options: ExpressionBuilderOptions,
    params?: SelectParams
) => Promise<Record<string, unknown>>;

/** Lets the user put an expression together; answers the new value of the property. Without a page nobody can be asked. */
export const [expressionBuilder, provideExpressionBuilder] = providedFunction<OpenExpressionBuilder>(() => Promise.reject());
