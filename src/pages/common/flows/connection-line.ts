import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** Leads from an output of a component to an input of another in the same flow. */
export class ConnectionLine extends QelObject {
    declare description?: string;
    /** The `objID` of the component, wherever in the flow it stands. */
    declare source: string;
    declare output: string;
    declare target: string;
    declare input: string;
    declare disabled?: boolean;

    static override classInfo: ClassInfo<ConnectionLine> = makeClassInfo({
        properties: [
            { name: 'description', type: PropertyType.String },
            { name: 'source', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'output', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'target', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'input', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'disabled', type: PropertyType.Boolean, checkboxStyleSwitch: true }
        ],
        rewire: (line, ids) => {
            const source = ids.component(line.source);
            line.output = ids.renamedOutput(source, ids.connector(line.output));
            line.source = source;
            line.target = ids.component(line.target);
            line.input = ids.connector(line.input);
        }
    });
}
registerClass('ConnectionLine', ConnectionLine);
