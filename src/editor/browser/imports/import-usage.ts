import { makeObservable, observable, runInAction } from 'mobx';
import { IMPORT_AS_PREFIX } from '../../../project/common/project/assets.ts';
import type { ImportDirective } from '../../../project/common/project/settings/directives.ts';
import type { QelValueObject } from '../../../project/common/model/value-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** Pages and user widgets are one collection of the project that has them. */
const COLLECTIONS: Readonly<Record<string, string>> = { userPages: 'pages', userWidgets: 'pages' };

/** The names by which a project refers to parts of one that it imports, by the collections of these. It grows while a search runs. */
export class ImportUsage {
    readonly names = observable.map<string, ReadonlySet<string>>([], { deep: false });

    /** A name or a collection. */
    selected: string | undefined = undefined;

    constructor(private readonly importDirective: ImportDirective) {
        makeObservable(this, { selected: observable });
    }

    /** Ends any other search of the project. */
    search(store: ProjectStore): void {
        store.currentSearch.startNewSearch({
            type: 'references',
            searchCallback: event => {
                if (event.type === 'value') this.add(event.valueObject);
            }
        });
    }

    private add({ value, propertyInfo }: QelValueObject): void {
        const { project, importAs } = this.importDirective;
        const path = propertyInfo.referencedObjectCollectionPath;
        const prefix = importAs ? importAs + IMPORT_AS_PREFIX : '';
        if (!project || !path || typeof value !== 'string' || !value.startsWith(prefix)) return;
        const collection = COLLECTIONS[path] ?? path;
        if (!project._assets.maps.name.own(collection).has(value.slice(prefix.length))) return;
        runInAction(() => this.names.set(collection, new Set([...(this.names.get(collection) ?? []), value])));
    }
}
