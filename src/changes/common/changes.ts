import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { type ClassInfo, makeClassInfo } from '../../project/common/model/class-info.ts';
import { registerClass } from '../../project/common/model/class-registry.ts';
import { QelObject } from '../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { findRevision, type Revision } from './revisions.ts';

/** The part of a project that shows what has happened to it. Its file keeps nothing of that. */
export class Changes extends QelObject {
    readonly _state = new ChangesState(this);

    static override classInfo: ClassInfo<Changes> = makeClassInfo({ properties: [], icon: 'svg:changes' });
}

export interface ComparePair {
    /** Absent: all of the other was added. */
    revisionBefore: Revision | undefined;
    /** Absent: there is nothing to compare. */
    revisionAfter: Revision | undefined;
}

/** What is known of a project's revisions, and which of them the user compares. */
export class ChangesState {
    /** The newest first. */
    revisions: readonly Revision[] = [];
    revisionsRefreshing = false;
    /** The list has come from git; without that the next look asks again. */
    revisionsGitRefreshed = false;
    /** The side before; absent: what comes next in the list. */
    revisionForCompareHash: string | undefined = undefined;

    constructor(private readonly changes: Changes) {
        makeObservable(this, {
            revisions: observableRef,
            revisionsRefreshing: observable,
            revisionForCompareHash: observable,
            comparePair: computed,
            selectRevision: action,
            selectForCompare: action,
            readAgain: action
        });
    }

    /** The side after. It's remembered with all else that the user has left open. */
    get selectedRevisionHash(): string | undefined {
        return getProjectStore(this.changes).uiStateStore?.selectedRevisionHash;
    }

    selectRevision(hash: string): void {
        const { uiStateStore } = getProjectStore(this.changes);
        if (uiStateStore) uiStateStore.selectedRevisionHash = hash;
    }

    /** Whatever is compared is read again: a file may have changed. */
    readAgain(): void {
        this.revisions = [...this.revisions];
    }

    selectForCompare(hash: string | undefined): void {
        this.revisionForCompareHash = hash;
    }

    getRevisionFromHash(hash: string): Revision | undefined {
        return findRevision(this.revisions, hash);
    }

    get comparePair(): ComparePair {
        const { revisions, selectedRevisionHash: selected, revisionForCompareHash: compared } = this;
        if (selected === undefined) return { revisionBefore: undefined, revisionAfter: undefined };
        if (compared !== undefined) return { revisionBefore: this.getRevisionFromHash(compared), revisionAfter: this.getRevisionFromHash(selected) };
        const index = revisions.findIndex(({ hash }) => hash === selected);
        return { revisionBefore: index < 0 ? undefined : revisions[index + 1], revisionAfter: revisions[index] };
    }
}
registerClass('Changes', Changes);

declare module '../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        changes?: Changes;
    }
}
