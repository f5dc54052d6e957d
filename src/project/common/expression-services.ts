import { provided } from '../../base/common/provided.ts';
import type { PropertyInfo } from './model/class-info.ts';
import type { QelObject } from './model/qel-object.ts';

/** A name inside a property's text, and what it stands for there. */
export interface ResolvedName {
    /** Offsets into the whole text of the property; the end is exclusive. */
    start: number;
    end: number;
    /**
     * The variable, user property, structure, structure field, enumeration, enumeration member, custom input, custom output
     * or import directive that the name means at this place. Absent for names of the language itself and for unknown ones.
     */
    object: QelObject | undefined;
}

/** What the document asks of the expression language, which is built on top of it. */
export interface ExpressionServices {
    /**
     * Every name in the text of a property that holds expressions (`flowProperty`), names a value type (`isValueType`) or
     * variables (`givesVariables`), from left to right. `lib.speed` answers two names: the import directive `lib`, and the variable `speed` of that project.
     * The inside of template literals and of SCPI texts counts; what doesn't parse answers no names. Never throws.
     */
    resolveNames(owner: QelObject, propertyInfo: PropertyInfo, text: string): ResolvedName[];
}

/** Without the language no text holds names. */
export const [expressionServices, provideExpressionServices] = provided<ExpressionServices>({ resolveNames: () => [] });
