import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { objectEqual } from '../../../../base/common/objects.ts';
import { objectToString } from '../../../../project/common/model/labels.ts';
import type { QelNode } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { getLastingKey } from '../../../../project/common/project/lasting-keys.ts';
import { isObjectReadOnly } from '../../../../project/common/project/project-helpers.ts';
import type { EditorParams, EditorState } from './editor-registry.ts';

/** What a layout keeps of an editor's tab, with lasting keys in place of paths; older ones have paths, and some the object's alone. */
export type EditorConfig = string | { objectPath: string; subObjectPath?: string; params?: EditorParams; permanent?: boolean };

/** One open editor: the object of a tab, and how far the user is with it. */
export class Editor {
    tabId = '';
    /** The next editor of the same kind takes the place of one that isn't kept open. */
    permanent = false;
    subObject: QelNode | undefined;

    constructor(
        readonly object: QelObject,
        subObject?: QelNode,
        readonly params?: EditorParams,
        readonly state?: EditorState
    ) {
        this.subObject = subObject;
        makeObservable(this, { subObject: observableRef, permanent: observable, title: computed, show: action, keepOpen: action });
    }

    get title(): string {
        return this.state?.getTitle?.(this) ?? objectToString(this.object);
    }

    /** Whether a request for this object is one for this editor. Of the settings and the like, one tab shows every part. */
    shows(object: QelObject, subObject: QelNode | undefined, params: EditorParams | undefined): boolean {
        if (object !== this.object) return false;
        return subObject === this.subObject ? objectEqual(this.params, params) : this.state === undefined;
    }

    show(subObject: QelNode | undefined): void {
        this.subObject = subObject;
    }

    keepOpen(): void {
        this.permanent = true;
    }

    getConfig(): EditorConfig {
        return {
            // What a run shows of other projects isn't there at the next start.
            objectPath: isObjectReadOnly(this.object) ? '' : getLastingKey(this.object),
            ...(this.subObject && { subObjectPath: getLastingKey(this.subObject) }),
            ...(this.params && { params: this.params }),
            permanent: this.permanent
        };
    }
}
