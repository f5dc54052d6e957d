import type { Project } from '../../../project/common/project/project.ts';

export interface SystemEnumMember {
    name: string;
    value: number;
}

interface SystemEnumRecord {
    name: string;
    members: SystemEnumMember[];
    /** The project types that have the enumeration; absent: all. */
    projectTypes?: string[];
    /** Of those, the LVGL versions that have it; absent: all. */
    lvglVersions?: string[];
}

/** An enumeration that comes with the application. */
export class SystemEnum {
    readonly name: string;
    readonly members: readonly SystemEnumMember[];
    readonly projectTypes?: readonly string[];
    readonly lvglVersions?: readonly string[];
    private map?: ReadonlyMap<string, SystemEnumMember>;
    private byValue?: ReadonlyMap<number, SystemEnumMember>;

    constructor({ name, members, projectTypes, lvglVersions }: SystemEnumRecord) {
        this.name = name;
        this.members = members;
        this.projectTypes = projectTypes;
        this.lvglVersions = lvglVersions;
    }

    get membersMap(): ReadonlyMap<string, SystemEnumMember> {
        return (this.map ??= new Map(this.members.map(member => [member.name, member])));
    }

    /** Of several that have the same value the first. */
    get membersByValue(): ReadonlyMap<number, SystemEnumMember> {
        return (this.byValue ??= new Map([...this.members].reverse().map(member => [member.value, member])));
    }

    compareTo(name: string, projectTypes?: readonly string[], lvglVersions?: readonly string[]): boolean {
        return this.name === name && areSameLists(this.projectTypes, projectTypes) && areSameLists(this.lvglVersions, lvglVersions);
    }
}

function areSameLists(a: readonly string[] | undefined, b: readonly string[] | undefined): boolean {
    return a === b || (a !== undefined && b !== undefined && a.length === b.length && a.every((text, index) => text === b[index]));
}

export const SYSTEM_ENUMS: SystemEnum[] = [];

/** Called once by the module that owns the enumeration, while it loads. */
export function registerSystemEnum(record: SystemEnumRecord): void {
    SYSTEM_ENUMS.push(new SystemEnum(record));
}

/** The enumerations that a project has, in the order in which they were registered. */
export function getSystemEnums({ project }: { project?: Project }): SystemEnum[] {
    if (!project) return [];
    const { projectType, lvglVersion } = project.settings.general;
    return SYSTEM_ENUMS.filter(({ projectTypes, lvglVersions }) => {
        if (!projectTypes) return true;
        const isMeant = projectTypes.includes(projectType) && project.projectTypeTraits.isLVGL;
        return isMeant && (!lvglVersions || lvglVersions.includes(lvglVersion ?? ''));
    });
}
