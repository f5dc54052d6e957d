/*
 * Defines a step that holds a list of assignments, each a pair of an assignable expression and a
 * value expression. The type found for the first is handed to the second, both as the declared
 * type of the property and in the check, so that a record such as {x: 1} is matched with the
 * fields of the right structure. In the build the entries keep the order of the list. JSON that
 * has a single assignment on the component itself is turned into a list of one when it is loaded.
 */
import { COMPONENT_TYPE_SET_VARIABLE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { checkAssignableExpression, checkExpression, findExpressionType } from '../../../flow/common/expression/expression.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { checkPart } from '../../../pages/common/components/check-part.ts';
import { makeAssignableExpressionProperty, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Nothing where only the run decides between variables, which may be of different types. */
const typeOfVariable = (entry: SetVariableEntry): string | undefined =>
    String(entry.variable).includes('?') ? undefined : findExpressionType(entry, entry.variable);

/** One assignment. */
export class SetVariableEntry extends QelObject {
    declare variable: string;
    declare value: string;

    get text(): string {
        // An entry starts out as an empty object, so both parts may be undefined; they are then
        // shown as nothing on their side of the arrow.
        return `${this.variable ?? ''} ← ${this.value ?? ''}`;
    }

    static override classInfo: ClassInfo<SetVariableEntry> = makeClassInfo({
        defaultValue: {},
        properties: [
            makeAssignableExpressionProperty({ name: 'variable' }, 'any'),
            makeExpressionProperty({ name: 'value', declaredType: typeOfVariable }, 'any')
        ],
        listLabel: (entry, isCollapsed) => (isCollapsed ? entry.text : ''),
        check: (entry, messages) => {
            checkPart(entry, 'variable', 'assignable expression', checkAssignableExpression, messages);
            // The wrapper is there for the last argument, the type of the variable. It is worked
            // out anew at each check, so a change to the variable counts for the value as well.
            // For a variable like 1 > 2 ? point : other it is undefined, and the value is checked
            // without a declared type.
            checkPart(entry, 'value', 'expression', (_, value, onWarning) => checkExpression(entry, value, onWarning, typeOfVariable(entry)), messages);
        }
    });
}
registerClass('SetVariableEntry', SetVariableEntry);

/**
 * Sets any number of variables in one step; the order of the entries is the one shown in the body
 * and written to the image.
 */
export class SetVariableActionComponent extends StepActionComponent {
    declare entries: SetVariableEntry[];

    override getBody(): string {
        // Numbers count from 1, so an only entry reads like "#1 point ← {x: 1}".
        return this.entries.map(({ text }, index) => `#${index + 1} ${text}`).join('\n');
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // Each element is two offsets, the target first and the value second; whatever reads the
        // image relies on that order. Both expressions are written with the component as their
        // owner, not the entry.
        writer.writeArray(this.entries, ({ variable, value }) => {
            writer.writeObjectOffset(() => assets.writeAssignableExpression(writer, this, variable));
            writer.writeObjectOffset(() => assets.writeExpression(writer, this, value));
        });
    }

    static override classInfo: ClassInfo<SetVariableActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        icon: 'material:edit',
        flowComponentId: COMPONENT_TYPE_SET_VARIABLE_ACTION,
        properties: [
            {
                name: 'entries',
                displayName: 'Set variable entries',
                type: PropertyType.Array,
                typeClass: SetVariableEntry,
                propertyGridGroup: 'specific',
                enumerable: false,
                partOfNavigation: false
            }
        ],
        defaultValue: { entries: [{}] as never },
        componentHeaderColor: '#A6BBCF',
        // Turns {variable: 'a', value: '1'} into {entries: [{variable: 'a', value: '1'}]}. JSON
        // that has entries is left alone, even with an empty list, as an empty array is truthy.
        // The old keys are deleted only after they have been copied, and the assignment then
        // stands in one place.
        beforeLoadHook: (_component, json) => {
            if (json.entries) return;
            json.entries = [{ variable: json.variable, value: json.value }];
            delete json.variable;
            delete json.value;
        }
    });
}
registerClass('SetVariableActionComponent', SetVariableActionComponent);
