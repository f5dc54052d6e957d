import type { JsonObject } from './class-info.ts';
import type { QelObject } from './qel-object.ts';

/** What can be given for a field: its value or, for project objects, the JSON of which they are made. */
type NewValue<Value> = Value extends readonly QelObject[] ? Value | readonly JsonObject[] : Value extends QelObject ? Value | JsonObject : Value;

/** The names of a class's fields. What begins with "_" is the model's own. */
export type FieldOf<T> = Exclude<keyof T & string, `_${string}`>;

/** Values for fields of an object, by their names. */
export type NewValues<T> = { [Name in FieldOf<T>]?: NewValue<T[Name]> };
