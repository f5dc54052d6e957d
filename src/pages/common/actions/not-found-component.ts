import { objectToJson } from '../../../project/common/file/object-writer.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { ActionComponent } from '../components/action-component.ts';
import type { AutoSize } from '../components/component.ts';
import type { ComponentInput, ComponentOutput } from '../components/connectors.ts';
import { getUsedInputs, getUsedOutputs } from '../components/used-connectors.ts';

/**
 * Stands for a component whose class isn't known, such as that of an extension which isn't installed. It gives back what was stored,
 * whatever that was, and has the connectors that its lines name.
 */
export class NotFoundComponent extends ActionComponent {
    /** Types of extensions don't tell; what may be a widget is kept as one. */
    get mayBeWidget(): boolean {
        return !this.type?.endsWith('ActionComponent');
    }

    override get autoSize(): AutoSize {
        return this.mayBeWidget ? 'none' : 'both';
    }

    override getInputs(): ComponentInput[] {
        return [...getUsedInputs(this)].sort().map(name => ({ name, type: 'any', isSequenceInput: false, isOptionalInput: true }));
    }

    override getOutputs(): ComponentOutput[] {
        return [...getUsedOutputs(this)].sort().map(name => ({ name, type: 'any', isSequenceOutput: false, isOptionalOutput: true }));
    }

    /** Components inside it are plain JSON, and yet lines end at them. */
    override get idsInside(): string[] {
        const ids: string[] = [];
        JSON.parse(objectToJson(this), (key, value: unknown) => {
            if (key === 'objID' && typeof value === 'string') ids.push(value);
            return value;
        });
        return ids;
    }

    static override classInfo: ClassInfo<NotFoundComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        isPlaceholder: true,
        label: ({ type = 'Component' }) => `${type} [NOT FOUND]`,
        icon: 'material:question_mark',
        componentHeaderColor: '#fc9b9b'
    });
}
registerClass('NotFoundComponent', NotFoundComponent);
