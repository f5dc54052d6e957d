/*
 * Builds the SCPI part of a project: a root object with subsystems, which own the commands, and
 * beside them the enumerations that value types refer to by name. Importing the module registers
 * these classes and, through its own imports, those of the commands and enumerations. It also
 * makes the part known to the type of the project.
 */
import { newNamedItem } from '../../../flow/common/variables/new-item.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { ScpiCommand } from './scpi-command.ts';
import { ScpiEnum } from './scpi-enum.ts';

/**
 * Takes effect in the compiler only. The part is optional, so readers must cope with a project
 * without it, as the lookup of enumerations does.
 */
declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        scpi?: Scpi;
    }
}

export class ScpiSubsystem extends QelObject {
    declare name: string;
    declare description?: string;
    /** A web address, or a page in the documentation folder of the project, with an anchor after "#" if there is one. */
    declare helpLink?: string;
    declare commands: ScpiCommand[];

    /**
     * The default gives a subsystem without commands an empty list, so it can be walked through
     * without a null check.
     */
    static override classInfo: ClassInfo<ScpiSubsystem> = makeClassInfo({
        defaultValue: { commands: [] },
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'helpLink', type: PropertyType.String },
            { name: 'commands', type: PropertyType.Array, typeClass: ScpiCommand, hideInPropertyGrid: true }
        ],
        newItem: list => newNamedItem(list, { title: 'New Subsystem', objectClass: ScpiSubsystem, isFreeText: true })
    });
}
registerClass('ScpiSubsystem', ScpiSubsystem);

/** The commands that an instrument understands. */
export class Scpi extends QelObject {
    declare subsystems: ScpiSubsystem[];
    declare enums: ScpiEnum[];

    /**
     * An empty object loads as a part with two empty lists, for the same reason.
     */
    static override classInfo: ClassInfo<Scpi> = makeClassInfo({
        defaultValue: { subsystems: [], enums: [] },
        icon: 'material:navigate_next',
        // The part has no name of its own to show, so its label is fixed.
        label: () => 'SCPI',
        properties: [
            { name: 'subsystems', type: PropertyType.Array, typeClass: ScpiSubsystem, hideInPropertyGrid: true },
            { name: 'enums', type: PropertyType.Array, typeClass: ScpiEnum, hideInPropertyGrid: true }
        ]
    });
}
registerClass('Scpi', Scpi);
