import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { newItemWithName } from '../../../project/common/project/new-item.ts';

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        instrumentCommands?: InstrumentCommands;
    }
}

export class InstrumentCommand extends QelObject {
    /** As the instrument receives it, without what may follow. */
    declare command: string;
    declare description?: string;
    /** A web address, or a page in the documentation folder of the project, with an anchor after "#" if there is one. */
    declare helpLink?: string;

    static override classInfo: ClassInfo<InstrumentCommand> = makeClassInfo({
        label: ({ command }) => command ?? '',
        properties: [
            { name: 'command', type: PropertyType.String },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'helpLink', type: PropertyType.String }
        ],
        newItem: list => newItemWithName(list, InstrumentCommand, { title: 'New Instrument Command', field: 'command', backdrop: 'static' })
    });
}
registerClass('InstrumentCommand', InstrumentCommand);

/** What an instrument understands that doesn't speak SCPI. */
export class InstrumentCommands extends QelObject {
    declare commands: InstrumentCommand[];

    static override classInfo: ClassInfo<InstrumentCommands> = makeClassInfo({
        defaultValue: { commands: [] },
        label: () => 'Instrument Commands',
        icon: 'material:navigate_next',
        properties: [{ name: 'commands', type: PropertyType.Array, typeClass: InstrumentCommand, hideInPropertyGrid: true }]
    });
}
registerClass('InstrumentCommands', InstrumentCommands);
