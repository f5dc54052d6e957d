import { computed, makeObservable, observable } from 'mobx';
import { validators } from '../../../base/common/validators.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getParentNotObservable } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectPaste } from './project-paste.ts';
import { collectionOf, isStyle, placeInOrder } from './taken-along.ts';

export const RESOLUTIONS = { 'rename-source': 'Rename source', 'rename-destination': 'Rename destination', replace: 'Replace', keep: 'Keep' };

export type Resolution = keyof typeof RESOLUTIONS;

export type Named = QelObject & { name: string };

/** One object on its way into another project. */
export class PastedObject {
    resolution: Resolution = 'rename-source';
    /** Absent until the user has typed one. */
    newName: string | undefined = undefined;
    /** Why the object can't be pasted. */
    refusal: string | undefined;
    /** What has its name in the destination, and is something else. */
    rival: Named | undefined;
    /** The very same, in the destination already. */
    twin: Named | undefined;
    /** What stands for it in the destination after the paste. */
    result: Named | undefined;

    constructor(
        private readonly paste: ProjectPaste,
        readonly source: QelObject,
        /** Its copy among all that is pasted: there it can be renamed. */
        readonly staged: Named,
        readonly isLocal: boolean,
        /** The user has copied it; all else is what that needs. */
        readonly isCopied: boolean,
        /** The style in which it stands. */
        readonly parent: PastedObject | undefined
    ) {
        makeObservable(this, { resolution: observable, newName: observable, error: computed });
    }

    /** How deep a style stands in others. */
    get level(): number {
        return this.parent ? this.parent.level + 1 : 0;
    }

    /** The style around all others, or the object itself. */
    get outermost(): PastedObject {
        return this.parent?.outermost ?? this;
    }

    get needsName(): boolean {
        return this.rival !== undefined && this.resolution.startsWith('rename');
    }

    /** What can be done about the rival. One of another kind can't give its place to the object. */
    get resolutions(): readonly Resolution[] {
        const all = Object.keys(RESOLUTIONS) as Resolution[];
        const canReplace = isStyle(this.staged) || getParentNotObservable(this.rival!) === this.list;
        return canReplace ? all : all.filter(resolution => resolution !== 'replace');
    }

    /** What is wrong with the new name. */
    get error(): string | undefined {
        const { newName: name } = this;
        if (!this.needsName || name === undefined) return undefined;
        const isVariable = getClassName(this.staged) === 'Variable';
        const error = validators.required({ name }, 'name') ?? (isVariable ? validators.identifierValidator({ name }, 'name') : null);
        if (error) return error;
        return this.findNamesakes(name).length || this.paste.isTakenTwice(this, name) ? 'This name already exists.' : undefined;
    }

    /** Under which it will stand in the destination. */
    get nameThere(): string | undefined {
        return this.needsName ? this.newName : this.staged.name;
    }

    /** Where it goes, unless it is a style that stands in another. */
    get list(): Named[] | undefined {
        const { flow, store } = this.paste;
        if (this.staged instanceof FlowFragment) return undefined;
        if (this.isLocal) return flow?.localVariables as Named[] | undefined;
        return store.getObjectFromStringPath(collectionOf(this.staged)) as Named[] | undefined;
    }

    /** All in the destination to which the name could lead instead of the object. */
    findNamesakes(name: string): readonly Named[] {
        const { staged, isLocal, paste } = this;
        const isSeenInFlow = getClassName(staged) === 'Variable' && (isLocal || paste.isNamedInFragment(this));
        return [...(isSeenInFlow ? (paste.namesInFlow.get(name) ?? []) : []), ...(paste.namesInProject(this).get(name) ?? [])];
    }
}

/** Kinds stand together, local variables and pages before the others of their class; in each kind names count, and styles follow those around them. */
export function compareInOrder(a: PastedObject, b: PastedObject): number {
    const kindOf = ({ staged, isLocal }: PastedObject) => 2 * placeInOrder(staged) + Number(isLocal ? 0 : staged instanceof Page ? staged.isUsedAsUserWidget : 1);
    return kindOf(a) - kindOf(b) || compareNames(a.outermost, b.outermost) || a.level - b.level || compareNames(a, b);
}

function compareNames({ staged: { name: a } }: PastedObject, { staged: { name: b } }: PastedObject): number {
    return a < b ? -1 : Number(a > b);
}
