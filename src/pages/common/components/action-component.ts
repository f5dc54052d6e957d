import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { type AutoSize, Component } from './component.ts';
import type { FlowContext } from './flow-context.ts';

/** Text or, from extensions, what the page can draw. */
export type ActionBody = string | object | undefined;

/** A step of a flow. */
export abstract class ActionComponent extends Component {
    declare description?: string;

    override get autoSize(): AutoSize {
        return 'both';
    }

    override get absolutePositionPoint(): { x: number; y: number } {
        return { x: this.left, y: this.top };
    }

    /** Stands between the inputs and the outputs of the node. A class that shows more than text registers a view with an `ActionNode`. */
    getBody(_flowContext: FlowContext): ActionBody {
        return undefined;
    }

    override getClassName(_flowContext: FlowContext): string {
        return 'qel-action';
    }

    static override classInfo: ClassInfo<ActionComponent> = makeDerivedClassInfo(Component.classInfo, {
        properties: [{ name: 'description', type: PropertyType.String, propertyGridGroup: 'general' }]
    });
}
registerClass('ActionComponent', ActionComponent);
