/*
 * Turns action definitions, which are plain data, into subclasses of ActionComponent. Each class
 * closes over its definition and works out connectors, body and its part of the built image from
 * that and the component's current values. Our own actions are also registered by name, while the
 * class of an extension's action is handed back for its caller to keep. The order of the
 * properties in a definition matters twice: for the values that callbacks receive and for the
 * sequence in which they are written.
 */
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { qelClassToClassNameMap, registerClass } from '../../../project/common/model/class-registry.ts';
import type { QelObject, QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { BuildAssets, ImageWriter } from '../build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../components/connectors.ts';
import { registerExecution } from '../running/component-execution.ts';
import { type ActionBody, ActionComponent } from '../components/action-component.ts';
import type { ActionComponentDefinition, PropertyDefinition } from './action-definition.ts';
import { getProperties, getPropertyValues } from './defined-properties.ts';

interface DefinedClass {
    className: string;
    actionComponentClass: QelObjectClass<ActionComponent>;
}

/** Makes a whole class of a definition. That of an extension isn't registered: the store of a project that uses it keeps it. */
export function createActionComponentClass(
    definition: ActionComponentDefinition,
    className = definition.name,
    paletteGroup?: string
): DefinedClass {
    const { name, icon, componentHeaderColor, properties = [], inputs = [], outputs = [], defaults = {}, execute } = definition;

    class DefinedActionComponent extends ActionComponent {
        /**
         * Read anew at each use, so outputs and body follow a property as soon as it changes.
         */
        private get values() {
            return getPropertyValues(this, properties);
        }

        override getInputs(): ComponentInput[] {
            return [sequenceInput, ...inputs, ...super.getInputs()];
        }

        override getOutputs(): ComponentOutput[] {
            return [sequenceOutput, ...(typeof outputs === 'function' ? outputs(this.values) : outputs), ...super.getOutputs()];
        }

        /**
         * A named property wins over the callback. With neither, the body is undefined.
         */
        override getBody(): ActionBody {
            const { bodyPropertyName, bodyPropertyCallback } = definition;
            return bodyPropertyName ? valueOf(this, bodyPropertyName) : bodyPropertyCallback?.(this.values);
        }

        /**
         * The record has no names in it, only values in the order of the definitions, so whatever
         * reads it depends on that order.
         */
        override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
            for (const property of properties) writeProperty(this, property, assets, writer);
        }

        /**
         * The label is the plain name even where the class has a longer one: "tools/Request" is
         * still labelled "Request".
         */
        static override classInfo: ClassInfo<DefinedActionComponent> = makeDerivedClassInfo<any>(ActionComponent.classInfo, {
            label: () => name,
            properties: getProperties(properties),
            defaultValue: defaults,
            icon: icon && toIcon(icon),
            componentHeaderColor,
            componentPaletteGroupName: paletteGroup,
            beforeLoadHook: (_component, json) => definition.migrateProperties?.(json)
        });
    }
    // The name of a class is read-only, so a plain assignment would throw. Without this line every
    // class made here would be called DefinedActionComponent.
    Object.defineProperty(DefinedActionComponent, 'name', { value: className });
    // Classes of extensions don't pass through registerClass, so their names have to be entered
    // here.
    qelClassToClassNameMap.set(DefinedActionComponent, className);
    if (execute) registerExecution(DefinedActionComponent, execute);
    return { className, actionComponentClass: DefinedActionComponent };
}

/** Adds actions of our own, in a group of the palette. */
export function registerActionComponents(paletteGroup: string, definitions: readonly ActionComponentDefinition[]): void {
    for (const definition of definitions) {
        // Passing undefined lets the default apply, which makes the definition's name the class
        // name.
        const { className, actionComponentClass } = createActionComponentClass(definition, undefined, paletteGroup);
        registerClass(className, actionComponentClass);
    }
}

const valueOf = (object: QelObject, name: string) => (object as unknown as Record<string, any>)[name];

/** Markup becomes a picture of its own; characters such as "#" would end its address. */
function toIcon(icon: string): string {
    // Leading blanks before the markup are tolerated. Names of icons and finished picture
    // addresses pass through unchanged.
    return icon.trimStart().startsWith('<') ? `data:image/svg+xml;charset=utf-8,${encodeURIComponent(icon)}` : icon;
}

/** Expressions aren't written here: they are properties of the component. */
function writeProperty(component: ActionComponent, definition: PropertyDefinition, assets: BuildAssets, writer: ImageWriter): void {
    const value: unknown = valueOf(component, definition.name);
    // A value that is null or undefined is written as an empty string, so the record keeps its
    // place for it.
    if (definition.type === 'enum' || definition.type === 'inline-code')
        writer.writeObjectOffset(() => writer.writeString(String(value ?? '')));
    else if (definition.type === 'boolean') writer.writeUint32(value ? 1 : 0);
    else if (definition.type === 'list')
        writer.writeArray(value as QelObject[], element => {
            for (const { name, type } of definition.properties ?? []) {
                // The expression is read from the element but written on behalf of the component
                // that holds the list.
                if (type === 'expression')
                    writer.writeObjectOffset(() => assets.writeExpression(writer, component, valueOf(element, name)));
                else if (type === 'assignable-expression')
                    writer.writeObjectOffset(() => assets.writeAssignableExpression(writer, component, valueOf(element, name)));
            }
        });
}
