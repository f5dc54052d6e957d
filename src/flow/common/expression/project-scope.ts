/*
 * Answers what names, types, texts and colours mean within one loaded project. Lookups go through
 * MobX computed values that gather variables, constants, imports, texts and types on first use and
 * again after something they read has changed. Type names are translated between projects, because
 * an imported project names its types from its own point of view. `getProjectScope` hands out one
 * scope for each project, so callers share these caches.
 */
import { computed } from 'mobx';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { findVariableDeep } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { ImportDirective } from '../../../project/common/project/settings/directives.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getEnumFromType, getObjectVariableTypes, getStructureFromType } from '../types/project-value-types.ts';
import { getSystemEnums } from '../types/system-enums.ts';
import type { FlowType } from '../types/flow-value-types.ts';
import { translateType } from '../types/types-of-imports.ts';
import { TypesStore } from '../types/types-store.ts';
import { getEnumTypeNameFromType, getStructTypeNameFromType, isStructType } from '../types/value-type-names.ts';
import type { Variable } from '../variables/variable.ts';
import { type BuiltInConstant, makeBuiltInConstants } from './built-in-constants.ts';
import { ExpressionError } from './expression-error.ts';
import type { NamedEnum, NamedImport, ProjectScope, TypedName } from './expression-scope.ts';
import { getHostSystem } from './host-system.ts';

interface TextResource {
    resourceID: string;
    translations?: { languageID: string; text?: string }[];
}

interface TextResources {
    languages?: { languageID: string }[];
    resources?: TextResource[];
}

/** What the texts of a project and the editor's state offer, whatever their classes. */
interface TextSources {
    texts?: TextResources;
    _store?: { uiStateStore?: { selectedLanguage?: { languageID: string } } };
}

/** Answers for a project from what its own classes cache, so that every answer is as current as the project. */
export class LoadedProjectScope implements ProjectScope {
    /**
     * Without `keepAlive`, MobX would work out a computed value anew at each read outside a
     * reaction, and a lookup of a single variable would go through all assets.
     */
    private readonly variablesValue = computed(() => this.collectVariables(), { keepAlive: true });
    private readonly constantsValue = computed(() => this.makeConstants(), { keepAlive: true });
    private readonly importsValue = computed(() => this.collectImports(), { keepAlive: true });
    private readonly textsValue = computed(() => this.collectTexts(), { keepAlive: true });
    private readonly typesStoreValue = computed(() => this.makeTypesStore(), { keepAlive: true });
    /**
     * Keyed by the type object itself, so an entry can go as soon as nothing else holds that type.
     */
    private readonly fields = new WeakMap<FlowType, ReadonlyMap<string, TypedName>>();

    constructor(private readonly project: Project) {}

    get traits() {
        return this.project.projectTypeTraits;
    }

    get constants(): Readonly<Record<string, BuiltInConstant>> {
        return this.constantsValue.get();
    }

    /** The types by their numbers; a new store whenever the project's types change. */
    get typesStore(): TypesStore {
        return this.typesStoreValue.get();
    }

    convertValue(value: unknown, valueType: string): unknown {
        return this.typesStore.values.convert(value, valueType);
    }

    /** A value that was kept as JSON, in the form of its type again: a date was a text meanwhile. */
    restoreValue(value: unknown, valueType: string): unknown {
        try {
            return this.convertValue(value, valueType);
        } catch {
            // A value that can't be converted is handed back as it was, so one misfit doesn't fail
            // the caller. `convertValue` on its own lets the error through.
            return value;
        }
    }

    get globalVariables(): ReadonlyMap<string, Variable> | undefined {
        return this.project.variables?.globalVariablesMap;
    }

    findGlobalVariable(fullName: string): Variable | undefined {
        // The search through nested imports runs only for names with a dot that the collected
        // variables lack. An unknown plain name costs one map lookup.
        return this.variablesValue.get().get(fullName) ?? (fullName.includes('.') ? this.findImportedVariable(fullName) : undefined);
    }

    findEnum(name: string): NamedEnum | undefined {
        return getEnumFromType(this.project, `enum:${name}`);
    }

    findImport(name: string): NamedImport | undefined {
        return this.importsValue.get().get(name);
    }

    typeOf(declared: TypedName): string {
        const { type } = declared;
        // Only a type with a colon, such as "struct:Point", names something that belongs to a
        // project; "integer" means the same everywhere. The declaration must be a `QelObject`,
        // since `getProject` finds the home project from it. Plain records, like those made in
        // `findFields`, keep their type as it is.
        const isNamed = type.includes(':') && declared instanceof QelObject;
        return isNamed ? translateType(type, getProject(declared), this.project) : type;
    }

    toMainType(valueType: string): string {
        // The main project is the one that the store holds, which can differ from this one when
        // this one is an import. Without a store, or with an empty type, the type comes back
        // unchanged.
        const main = this.project._store?.project;
        return main && valueType ? translateType(valueType, this.project, main) : valueType;
    }

    findFields(valueType: string): ReadonlyMap<string, TypedName> | undefined {
        // Structures are read from the project's own objects, so their fields can be traced to a
        // declaration, as renaming needs. Object types have no such objects, and their fields are
        // made from the types store below. Other kinds of types have no fields and give undefined.
        if (isStructType(valueType)) return getStructureFromType(this.project, valueType)?.fieldsMap;
        const type = this.typesStore.getType(valueType);
        if (type?.kind !== 'object') return undefined;
        let fields = this.fields.get(type);
        if (!fields) {
            // Built once for each type object, so that repeated lookups get the same map and the
            // same field records.
            fields = new Map(type.fields.map(({ name, valueType }) => [name, { name, type: valueType }]));
            this.fields.set(type, fields);
        }
        return fields;
    }

    findTextResource(id: string): TextResource | undefined {
        return this.textsValue.get().get(id);
    }

    hasTextResource(id: string): boolean {
        return this.findTextResource(id) !== undefined;
    }

    /** The texts that are translated, in the order in which a build writes them. */
    get textResources(): readonly TextResource[] {
        return (this.project as TextSources).texts?.resources ?? [];
    }

    get languages(): readonly string[] {
        return (this.project as TextSources).texts?.languages?.map(({ languageID }) => languageID) ?? [];
    }

    translate(id: string): string {
        const resource = this.findTextResource(id);
        if (!resource) throw new ExpressionError(`Text resource "${id}" not found`);
        const { texts, _store } = this.project as TextSources;
        // The language selected in the editor comes first, then the first language of the project.
        // If there is neither, `language` is undefined and the search below normally ends in "not
        // found".
        const language = (_store?.uiStateStore?.selectedLanguage ?? texts?.languages?.[0])?.languageID;
        const translation = resource.translations?.find(({ languageID }) => languageID === language);
        // A function, so that an error is created only when it is thrown.
        const problem = (what: string) => new ExpressionError(`Translation for text resource "${id}" and language "${language}" ${what}`);
        if (!translation) throw problem('not found');
        // A translation of nothing but spaces counts as missing. The text that is returned keeps
        // its outer spaces.
        if (!translation.text?.trim()) throw problem('not defined');
        return translation.text;
    }

    getThemeColor(colorIndex: number): number {
        // The index is a position in the project's list of colours, and an index outside it gives
        // 0.
        const color = this.project.colors?.[colorIndex] as QelObject | undefined;
        // The first theme decides, whichever theme the editor shows.
        const theme = this.project.themes?.[0] as QelObject | undefined;
        if (!color || !theme) return 0;
        // "#ff8040" becomes 0xff8040, which is 16744512. Text that isn't hexadecimal gives NaN,
        // and `||` turns that into 0.
        return parseInt(this.project.getThemeColor(theme.objID, color.objID).replace('#', ''), 16) || 0;
    }

    /** Through the imports of imports. */
    private findImportedVariable(fullName: string): Variable | undefined {
        return findVariableDeep(this.project, fullName);
    }

    private collectVariables(): ReadonlyMap<string, Variable> {
        const start = 'variables/globalVariables/';
        const variables = new Map<string, Variable>();
        // Paths lose their common start: "variables/globalVariables/speed" is kept as "speed". Of
        // several assets under one path the first is taken.
        for (const [path, [variable]] of this.project._assets.maps.name.allAssets)
            if (path.startsWith(start)) variables.set(path.slice(start.length), variable as Variable);
        return variables;
    }

    private makeConstants(): Record<string, BuiltInConstant> {
        const store = getProjectStore(this.project);
        const projectFolder = store.getAbsoluteProjectFolderPath();
        // The project's folder and file come after the spread, so they win over fields of the same
        // name from the host. A project without a file path gets an empty text.
        return makeBuiltInConstants({ ...getHostSystem(), projectFolder, projectFile: store.filePath ?? '' }, this.traits);
    }

    private collectImports(): ReadonlyMap<string, NamedImport> {
        // An import without an alias can't be named in an expression and is left out, which is
        // also what makes the `!` below hold. If two share an alias, the later one wins.
        const directives = this.project.settings.general.imports.filter(({ importAs }) => importAs);
        return new Map(directives.map(directive => [directive.importAs!, makeImport(directive)]));
    }

    private collectTexts() {
        return new Map(this.textResources.map(resource => [resource.resourceID, resource]));
    }

    /** A store of its own, such as for a build, which must not change under it. What the project lacks is taken from its imports. */
    makeTypesStore(imports: readonly Project[] = []): TypesStore {
        const { project } = this;
        const structures = new Map<string, { name: string; fields: TypedName[] }>();
        const enums = new Map<string, number>();
        // The project comes last because a later entry replaces an earlier one of the same name,
        // so its own types win over those of the imports.
        for (const from of [...imports, project]) {
            for (const structure of from.variables?.structsMap.values() ?? []) {
                // Translated first, so that a structure of an import is stored under the name by
                // which this project knows it. Its field types go through `typeOf` for the same
                // reason.
                const name = getStructTypeNameFromType(translateType(`struct:${structure.name}`, from, project));
                const fields = Array.from(structure.fieldsMap.values(), field => ({ name: field.name, type: this.typeOf(field) }));
                structures.set(name, { name, fields });
            }
            // An enumeration is represented by the value of its first member, or by 0 when it has
            // no members.
            for (const { name, members } of from.variables?.enums ?? [])
                enums.set(getEnumTypeNameFromType(translateType(`enum:${name}`, from, project)), members[0]?.value ?? 0);
        }
        return new TypesStore({
            structures,
            enums,
            systemEnums: getSystemEnums({ project: this.project }).map(({ name }) => name),
            objectTypes: this.traits.hasFlowSupport && !this.traits.isLVGL ? getObjectVariableTypes(getProjectStore(project)) : new Map()
        });
    }
}

function makeImport(directive: ImportDirective): NamedImport {
    return {
        declaration: directive,
        // Read at each access and not stored, so it is undefined while the directive has no
        // project and gives the scope once there is one.
        get project() {
            return directive.project && getProjectScope(directive.project);
        }
    };
}

/**
 * One scope for each project object. The weak key lets a closed project go together with its scope
 * and caches.
 */
const scopes = new WeakMap<Project, LoadedProjectScope>();

export function getProjectScope(project: Project): LoadedProjectScope {
    let scope = scopes.get(project);
    if (!scope) scopes.set(project, (scope = new LoadedProjectScope(project)));
    return scope;
}
