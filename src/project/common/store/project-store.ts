import type { QelNode } from '../model/object-tree.ts';
import type { QelObjectClass } from '../model/qel-object.ts';

/** The owner of one open project document. */
export class ProjectStore {
    /** Objects by the short ids that views hold. */
    readonly objects = new Map<string, QelNode>();
    /** The action components that the project's extensions bring. */
    readonly importedActionComponentClasses = new Map<string, QelObjectClass>();

    private lastChildId = 0;

    getChildId(): string {
        return String(++this.lastChildId);
    }

    getObjectFromObjectId(id: string): QelNode | undefined {
        return this.objects.get(id);
    }

    getClassByName(name: string): QelObjectClass | undefined {
        return this.importedActionComponentClasses.get(name);
    }
}
