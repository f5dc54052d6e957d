import type { EnumItem, JsonObject } from '../../../project/common/model/class-info.ts';
import type { ComponentInput, ComponentOutput } from '../components/connectors.ts';
import type { ExecuteComponent } from '../running/component-execution.ts';
import type { ActionBody } from '../components/action-component.ts';

/** The values of a component's properties, in the order in which its definition names them. */
export type PropertyValues = readonly unknown[];

/** An action component as plain data: the form in which extensions, and many of our own modules, describe theirs. */
export interface ActionComponentDefinition {
    /** The class's label and, for our own, its registered name. */
    name: string;
    /** The name of an icon, a picture's address that begins with "data:image", or SVG markup. */
    icon?: string;
    componentHeaderColor?: string;
    inputs?: readonly ComponentInput[];
    outputs?: readonly ComponentOutput[] | ((values: PropertyValues) => readonly ComponentOutput[]);
    properties?: readonly PropertyDefinition[];
    defaults?: JsonObject;
    /** Brings the stored JSON of a component up to date. */
    migrateProperties?: (json: JsonObject) => void;
    /** The property that the node shows. */
    bodyPropertyName?: string;
    bodyPropertyCallback?: (values: PropertyValues) => ActionBody;
    execute?: ExecuteComponent;
}

export interface PropertyDefinition {
    name: string;
    displayName?: string;
    type: 'expression' | 'assignable-expression' | 'template-literal' | 'enum' | 'inline-code' | 'list' | 'boolean';
    /** What the expression yields. */
    valueType?: string;
    enumItems?: EnumItem[];
    language?: 'JSON' | 'JavaScript' | 'CSS' | 'Python' | 'C/C++';
    /** Those of the elements of a list. */
    properties?: readonly PropertyDefinition[];
    defaults?: JsonObject;
    migrateProperties?: (json: JsonObject) => void;
    formText?: string;
    disabled?: (values: PropertyValues) => boolean;
    optional?: (values: PropertyValues) => boolean;
}
