import type { UserProperty } from '../../../pages/common/flows/user-property.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';

/*
 * Expressions after everything about them is known: the program for the device is written from these, and the simulator calculates with them. So
 * both do the same.
 */

/** The value types for which the device has a form. */
export type LiteType = 'integer' | 'boolean' | 'float' | 'double' | 'string' | `enum:${string}`;

export type LiteValue = number | boolean | string;

export interface LiteVariable {
    readonly object: Variable | UserProperty;
    readonly name: string;
    readonly type: LiteType;
    /** Where it lives: in the program's own code, for all flows, or in a flow. */
    readonly place: 'native' | 'global' | 'flow' | 'parameter';
    readonly flow?: Flow;
    /** Bytes of a text with the 0 at its end; 0 for one that lives elsewhere. */
    readonly size: number;
}

export type Code =
    | { readonly kind: 'literal'; readonly type: LiteType; readonly value: LiteValue }
    /** A member of an enumeration. */
    | { readonly kind: 'member'; readonly type: LiteType; readonly name: string; readonly value: number }
    | { readonly kind: 'variable'; readonly type: LiteType; readonly variable: LiteVariable }
    | { readonly kind: 'unary'; readonly type: LiteType; readonly operator: string; readonly operand: Code }
    | { readonly kind: 'binary'; readonly type: LiteType; readonly operator: string; readonly left: Code; readonly right: Code }
    | { readonly kind: 'compare-texts'; readonly type: 'boolean'; readonly operator: string; readonly left: Code; readonly right: Code }
    | { readonly kind: 'conditional'; readonly type: LiteType; readonly test: Code; readonly yes: Code; readonly no: Code }
    /** A text made as printf does. */
    | { readonly kind: 'format'; readonly type: 'string'; readonly format: string; readonly values: readonly Code[] }
    | { readonly kind: 'convert'; readonly type: LiteType; readonly operand: Code };

export const isWhole = (type: LiteType): boolean => type === 'integer' || type === 'boolean' || type.startsWith('enum:');
export const isFraction = (type: LiteType): boolean => type === 'float' || type === 'double';

/** What C calculates with, and compares. */
export function widerType(left: LiteType, right: LiteType): LiteType {
    if (left === 'double' || right === 'double') return 'double';
    return isFraction(left) || isFraction(right) ? 'float' : 'integer';
}

export const textLiteral = (value: string): Code => ({ kind: 'literal', type: 'string', value });

/** The value that variables and parameters have if nobody gives one. */
export function defaultOf(type: LiteType): Code {
    return { kind: 'literal', type, value: type === 'string' ? '' : type === 'boolean' ? false : 0 };
}
