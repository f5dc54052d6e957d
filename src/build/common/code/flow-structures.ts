/*
 * Generates the C and C++ view of a project's structures and enumerations: constants for
 * structures and the places of their fields, typedefs for enumerations, and a wrapper class for
 * each structure. These texts are built by separate calls but refer to each other, so they have to
 * agree on names. StructureConstants and nameEnums see to this by asking for all names up front
 * and in a fixed order, whichever text is wanted. The classes also depend on their own order,
 * since C++ has to know a type before it is used.
 */
import type { Enum, EnumMember } from '../../../flow/common/variables/enum.ts';
import type { Structure, StructureField } from '../../../flow/common/variables/structure.ts';
import {
    getArrayElementTypeFromType,
    getEnumTypeNameFromType,
    getStructTypeNameFromType,
    isArrayType,
    isEnumType,
    isStructType
} from '../../../flow/common/types/value-type-names.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { Build, makeEnum, NamingConvention, TAB } from './code-text.ts';
import { Identifiers } from './identifiers.ts';

/*
 * The structures and enumerations of a project, as the device's own code sees them.
 */

const hasFlows = ({ isLVGL, hasFlowSupport }: Assets['project']['projectTypeTraits']): boolean => !isLVGL || hasFlowSupport;

/**
 * A project that can't run flows counts as having no structures, even if it defines some.
 */
const structuresOf = ({ project }: Assets): readonly Structure[] =>
    hasFlows(project.projectTypeTraits) ? (project.variables?.structures ?? []) : [];

/** The constants that stand for structures and their fields: the same ones in each piece of code. */
class StructureConstants {
    /**
     * Passing the same structure or field again has to give the same constant, as the methods
     * below ask anew on each call.
     */
    private readonly identifiers: Identifiers;
    /**
     * Kept because makeFree gets a text and no object by which a later request could be matched to
     * this one.
     */
    private readonly counts = new Map<Structure, string>();

    constructor(assets: Assets) {
        this.identifiers = new Identifiers(assets);
        const structures = structuresOf(assets);
        // The order decides who comes first when names clash: structures, then fields, then the
        // counts. Changing it could rename constants that the device's own code uses.
        for (const structure of structures) this.ofStructure(structure);
        for (const structure of structures) for (const field of structure.fields) this.ofField(structure, field);
        for (const structure of structures) this.counts.set(structure, this.identifiers.makeFree(`${this.ofStructure(structure)}_NUM_FIELDS`));
    }

    ofStructure(structure: Structure): string {
        return this.identifiers.make('FLOW_STRUCTURE_', structure, NamingConvention.UnderscoreUpperCase, structure.name);
    }

    /**
     * Derived from the structure's constant instead of being requested: FLOW_STRUCTURE_POINT gives
     * FLOW_ARRAY_OF_STRUCTURE_POINT.
     */
    ofArray(structure: Structure): string {
        return this.ofStructure(structure).replace('FLOW_', 'FLOW_ARRAY_OF_');
    }

    ofField(structure: Structure, field: StructureField): string {
        return this.identifiers.make(`${this.ofStructure(structure)}_FIELD_`, field, NamingConvention.UnderscoreUpperCase, field.name);
    }

    /**
     * Knows the structures that the constructor went through; for another one the result would be
     * undefined in spite of its type.
     */
    countOf(structure: Structure): string {
        return this.counts.get(structure)!;
    }
}

export function buildFlowStructs(assets: Assets): string {
    const structures = structuresOf(assets);
    // Otherwise the first two enumerations would have no entries.
    if (structures.length === 0) return '';
    const constants = new StructureConstants(assets);
    // The names of the enumerations are kept apart from the constants, so neither can push the
    // other to a different name.
    const identifiers = new Identifiers(assets);
    return [
        makeEnum('FlowStructures', structures.map(structure => `${constants.ofStructure(structure)} = ${assets.getTypeIndex(`struct:${structure.name}`)}`)),
        makeEnum('FlowArrayOfStructures', structures.map(structure => `${constants.ofArray(structure)} = ${assets.getTypeIndex(`array:struct:${structure.name}`)}`)),
        ...structures.map(structure => {
            const fields = structure.fields.map((field, index) => `${constants.ofField(structure, field)} = ${index}`);
            // The count closes the enumeration without a number of its own: two fields at 0 and 1
            // make it 2. The wrapper classes use it as the size of a new value.
            return makeEnum(`${identifiers.makeUnchanged(structure.name, structure)}FlowStructureFields`, [...fields, constants.countOf(structure)]);
        })
    ].join('\n\n');
}

/** A function makes a `Value` of each of these, such as `IntegerValue`, and there are arrays of them. */
const VALUES = ['Integer', 'Float', 'Double', 'Boolean', 'String'];

/** Types that firmware has from its headers, and what hides a type in the classes of structures. */
const KNOWN_TYPES = [
    ...['Value', 'value', 'NULL', 'size_t', 'va_list', 'ArrayBlock', 'ArrayOf', ...VALUES.flatMap(name => [`${name}Value`, `ArrayOf${name}`])],
    ...[8, 16, 32, 64].flatMap(bits => [`int${bits}_t`, `uint${bits}_t`])
];

/** What the screens of LVGL projects are reached by. */
const LVGL_GLOBALS = ['objects', 'groups', 'fonts', 'images', 'theme_colors', 'active_theme_index', 'flow_project'];

export function buildFlowEnums(assets: Assets): string {
    const { types, identifiers, nameMember } = nameEnums(assets);
    return (assets.project.variables?.enums ?? [])
        .map(item => {
            const name = types.get(item.name)!;
            const entries = item.members.map(member => `${nameMember(item, member)} = ${member.value}`);
            // An enumeration without members gets a single placeholder, since C needs at least one
            // entry.
            if (entries.length === 0) entries.push(identifiers.makeFree(`${name}_NONE`));
            return `typedef enum {\n${entries.map(entry => TAB + entry).join(',\n')}\n} ${name};`;
        })
        .join('\n\n');
}

/** Types and members share one space of names. */
function nameEnums(assets: Assets) {
    const enums = assets.project.variables?.enums ?? [];
    const identifiers = new Identifiers(assets, [...KNOWN_TYPES, ...(assets.project.projectTypeTraits.isLVGL ? LVGL_GLOBALS : [])]);
    const nameMember = ({ name }: Enum, member: EnumMember) => identifiers.makeUnchanged(`${name}_${member.name}`, member);
    // Types are named before members, so that a type has the first claim on a name. A type A_B and
    // the member B of an enumeration A would both be called A_B. All members are named here too,
    // before a caller asks for one of them again.
    const types = new Map(enums.map(item => [item.name, identifiers.makeUnchanged(item.name, item)]));
    const members = enums.flatMap(item => item.members.map(member => nameMember(item, member)));
    return { types, members, identifiers, nameMember };
}

/** The types of the project's enumerations in C, by their own names. */
export const getEnumNames = (assets: Assets): ReadonlyMap<string, string> => nameEnums(assets).types;

/** How C++ code reads and writes a field. */
interface FieldAccess {
    /**
     * Ends with a blank or a star, so that a name can follow directly: "int " and "count" give
     * "int count", "const char *" and "label" give "const char *label".
     */
    type: string;
    getter?: string;
    cast?: string;
    setter: (name: string) => string;
}

/**
 * A field "count" of type integer is read by appending .getInt() and written as
 * IntegerValue(count).
 */
const access = (type: string, getter: string, value: string): FieldAccess => ({ type, getter, setter: name => `${value}(${name})` });

const BASIC_TYPES: Record<string, FieldAccess> = {
    integer: access('int ', '.getInt()', 'IntegerValue'),
    float: access('float ', '.getFloat()', 'FloatValue'),
    double: access('double ', '.getDouble()', 'DoubleValue'),
    boolean: access('bool ', '.getBoolean()', 'BooleanValue'),
    string: access('const char *', '.getString()', 'StringValue')
};

/**
 * The fallback for what has no fitting C++ type: the value goes in and out unchanged, with neither
 * getter nor cast.
 */
const ANY_VALUE: FieldAccess = { type: 'Value ', setter: name => name };

/** A class for each structure, by which C++ code uses its values. */
export function buildFlowStructValues(assets: Assets): string {
    return new StructureClasses(assets).write();
}

/**
 * The constructor settles all names, then write walks through the structures and puts those that a
 * field needs first. Its sets grow during that walk, so write is meant to run once for each
 * instance.
 */
class StructureClasses {
    private readonly build = new Build();
    private readonly structures: ReadonlyMap<string, Structure>;
    private readonly names = new Map<string, string>();
    private readonly constants: StructureConstants;
    private readonly enums: ReadonlyMap<string, string>;
    /** A member that is called like a type would hide it. */
    private readonly typeNames: readonly string[];
    /**
     * Marked before the fields are followed, which ends the recursion when structures contain each
     * other.
     */
    private readonly begun = new Set<Structure>();
    /** Only these can be named in the code that follows. */
    private readonly written = new Set<string>();

    constructor(private readonly assets: Assets) {
        const { types, members } = nameEnums(assets);
        this.enums = types;
        const suffix = /Value$/;
        // A class is called like its structure plus "Value", so an enumeration ModeValue would
        // collide with the class of a structure Mode. Cutting off the ending makes "Mode" a taken
        // name. VALUES are taken for the same reason: a structure Integer would give IntegerValue,
        // which is a function already.
        const taken = [...types.values(), ...members].filter(name => suffix.test(name)).map(name => name.replace(suffix, ''));
        const identifiers = new Identifiers(assets, [...taken, ...VALUES]);
        this.structures = new Map(structuresOf(assets).map(structure => [structure.name, structure]));
        for (const structure of this.structures.values()) this.names.set(structure.name, identifiers.makeUnchanged(structure.name, structure));
        this.constants = new StructureConstants(assets);
        this.typeNames = ['value', 'Value', ...this.enums.values(), ...Array.from(this.names.values(), name => `${name}Value`)];
    }

    write(): string {
        this.build.startBuild();
        for (const structure of this.structures.values()) this.writeAfterItsFields(structure);
        return this.build.result;
    }

    /**
     * Goes depth first. If A has a field of type B and B one of type A, starting at A writes B
     * first, where the field of type A becomes a plain Value, and then A, whose field has the
     * class of B.
     */
    private writeAfterItsFields(structure: Structure): void {
        if (this.begun.has(structure)) return;
        this.begun.add(structure);
        for (const { type } of structure.fields) {
            // An array of structures needs the class of its elements just as a single structure
            // does.
            const element = isArrayType(type) ? getArrayElementTypeFromType(type) : type;
            const needed = isStructType(element) && this.structures.get(getStructTypeNameFromType(element));
            if (needed) this.writeAfterItsFields(needed);
        }
        this.writeClass(structure);
        this.written.add(structure.name);
    }

    private writeClass(structure: Structure): void {
        const { build, constants } = this;
        const name = this.names.get(structure.name)!;
        build.blockStart(`struct ${name}Value {`);
        build.line('Value value;');
        build.line('');
        build.blockStart(`${name}Value() {`);
        // The default constructor creates a new value with room for all fields, while the
        // constructor below wraps one that exists.
        build.line(`value = Value::makeArrayRef(${constants.countOf(structure)}, ${constants.ofStructure(structure)}, 0);`);
        build.blockEnd('}');
        build.line('');
        build.line(`${name}Value(Value value) : value(value) {}`);
        build.line('');
        build.line('operator Value() const { return value; }');
        build.line('');
        build.line('operator bool() const { return value.isArray(); }');
        // New for each class, so that two structures can both have a field "name" without one
        // being renamed.
        const fields = new Identifiers(this.assets, this.typeNames);
        for (const field of structure.fields) {
            const { type, getter = '', cast = '', setter } = this.findAccess(field.type, structure);
            const fieldName = fields.makeUnchanged(field.name, field);
            // Fields are addressed by their constant, which ties the class to the enumeration from
            // buildFlowStructs.
            const place = `value.getArray()->values[${constants.ofField(structure, field)}]`;
            build.line('');
            // Getter and setter have the same name and are told apart by the parameter.
            build.blockStart(`${type}${fieldName}() {`);
            build.line(`return ${cast}${place}${getter};`);
            build.blockEnd('}');
            build.blockStart(`void ${fieldName}(${type}${fieldName}) {`);
            build.line(`${place} = ${setter(fieldName)};`);
            build.blockEnd('}');
        }
        build.blockEnd('};');
        build.line('');
        // Has to follow the class, which is its element type. For this reason a structure can't
        // use the array type of itself in its own fields.
        build.line(`typedef ArrayOf<${name}Value, ${constants.ofArray(structure)}> ArrayOf${name}Value;`);
    }

    private findAccess(type: string, owner: Structure): FieldAccess {
        if (BASIC_TYPES[type]) return BASIC_TYPES[type];
        if (isEnumType(type)) {
            const name = this.enums.get(getEnumTypeNameFromType(type));
            // An enumeration Color is read as (Color)….getInt() and written through a cast to int.
            // One that the project doesn't define is treated as an integer.
            return name ? { type: `${name} `, getter: '.getInt()', cast: `(${name})`, setter: field => `IntegerValue((int)${field})` } : BASIC_TYPES.integer!;
        }
        if (isStructType(type)) {
            const name = getStructTypeNameFromType(type);
            // A class may name itself in its own methods, so the owner passes before it counts as
            // written. The setter needs no conversion, as the class has an operator for Value.
            return this.written.has(name) || name === owner.name ? { type: `${this.names.get(name)}Value `, setter: field => field } : ANY_VALUE;
        }
        if (!isArrayType(type)) return ANY_VALUE;
        const element = getArrayElementTypeFromType(type);
        const setter = (field: string) => `${field}.value`;
        // The element's name gets a capital letter: an array of "integer" becomes ArrayOfInteger.
        // The setter stores the value that the array object wraps.
        if (BASIC_TYPES[element]) return { type: `ArrayOf${element.charAt(0).toUpperCase()}${element.slice(1)} `, setter };
        const structure = isStructType(element) ? getStructTypeNameFromType(element) : undefined;
        // Unlike above, the owner isn't let through, since its array type is defined after the
        // class. Arrays of enumerations and arrays of arrays also end as a plain Value.
        return structure && this.written.has(structure) ? { type: `ArrayOf${this.names.get(structure)}Value `, setter } : ANY_VALUE;
    }
}
