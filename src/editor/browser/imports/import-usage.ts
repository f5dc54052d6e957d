/*
 * Collects which assets of an imported project are referred to, by running a references search
 * over the importing project. Each value that the search reports is resolved to the objects it
 * names, and those that belong to the imported project are kept under their collection. The fields
 * are observable, so a view can follow the search until isSearching turns false.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { getParentNotObservable, getRootObject } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { QelValueObject } from '../../../project/common/model/value-object.ts';
import { IMPORT_AS_PREFIX } from '../../../project/common/project/assets.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import type { ImportDirective } from '../../../project/common/project/settings/directives.ts';
import { findNamedObjects } from '../../../project/common/search/named-objects.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** The names by which a project refers to parts of one that it imports, by the collections of these. It grows while a search runs. */
export class ImportUsage {
    /**
     * The map is shallow: it notices a set being replaced but not a set being changed in place.
     */
    readonly names = observable.map<string, ReadonlySet<string>>([], { deep: false });
    /**
     * True from the start, so a view doesn't claim an empty result before the search has ended.
     */
    isSearching = true;

    /** A name or a collection. */
    selected: string | undefined = undefined;

    constructor(private readonly importDirective: ImportDirective) {
        // The map is missing here because it is observable by itself.
        makeObservable(this, { isSearching: observable, selected: observable });
    }

    /** Ends any other search of the project. */
    search(store: ProjectStore): void {
        store.currentSearch.startNewSearch({
            type: 'references',
            searchCallback: event => {
                if (event.type === 'value') this.add(event.valueObject);
                if (event.type === 'finish') runInAction(() => (this.isSearching = false));
            }
        });
    }

    /** A value can name several things: "lib.speed + lib.limits.low". */
    private add(valueObject: QelValueObject): void {
        const { project, importAs } = this.importDirective;
        const { propertyInfo, value } = valueObject;
        for (const { object } of findNamedObjects({ object: getParentNotObservable(valueObject) as QelObject, propertyInfo, value })) {
            // The root object tells whose object it is. This drops the project's own objects and
            // those of other imports, and everything while the directive has no project.
            if (!(object instanceof QelObject) || !project || getRootObject(object) !== project) continue;
            const asset = object as Asset;
            const collection = project._assets.findSharedCollection(asset);
            if (!collection) continue;
            // The name is put together as the importing project writes it: importAs "lib" and the
            // asset "unit" give "lib.unit". Without importAs it is the bare name.
            const name = (importAs ? importAs + IMPORT_AS_PREFIX : '') + asset.name;
            // A new set is stored each time so that observers are told; a name found twice stays
            // single.
            runInAction(() => this.names.set(collection, new Set([...(this.names.get(collection) ?? []), name])));
        }
    }
}
