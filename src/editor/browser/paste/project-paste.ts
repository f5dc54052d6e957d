import { computed, makeObservable, observable } from 'mobx';
import { validators } from '../../../base/common/validators.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import type { Color, Theme } from '../../../assets/common/colors/theme.ts';
import { getProjectWithThemes } from '../../../assets/common/colors/themed-color.ts';
import { ActionComponent } from '../../../pages/common/actions/action-component.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { Action } from '../../../pages/common/pages/action.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { addFeature } from '../../../project/common/features/project-feature-changes.ts';
import { getProjectFeatures } from '../../../project/common/features/project-features.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getClass } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { loadProject } from '../../../project/common/project/project-text.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { replaceObject } from '../../../project/common/undo/commands.ts';
import { collectionOf, isStyle, placeInOrder, type TakenAlong } from './taken-along.ts';

export const RESOLUTIONS = { 'rename-source': 'Rename source', 'rename-destination': 'Rename destination', replace: 'Replace', keep: 'Keep' };

export type Resolution = keyof typeof RESOLUTIONS;

type Named = QelObject & { name: string };

const OTHER_TYPE = 'Not compatible with this project type, will be skipped.';
const NO_FLOWS = 'Destination project has no flow support.';

/** One object on its way into another project. */
export class PastedObject {
    resolution: Resolution = 'rename-source';
    /** Absent until the user has typed one. */
    newName: string | undefined = undefined;
    /** Why the object can't be pasted. */
    refusal: string | undefined;
    /** What has its name in the destination, and is something else. */
    rival: Named | undefined;
    isThere = false;

    constructor(
        private readonly paste: ProjectPaste,
        readonly source: QelObject,
        /** Its copy among all that is pasted: there it can be renamed. */
        readonly staged: Named,
        readonly isLocal: boolean,
        /** The user has copied it; all else is what that needs. */
        readonly isCopied: boolean
    ) {
        makeObservable(this, { resolution: observable, newName: observable, error: computed });
    }

    get needsName(): boolean {
        return this.rival !== undefined && this.resolution.startsWith('rename');
    }

    /** What is wrong with the new name. */
    get error(): string | undefined {
        const { newName: name } = this;
        if (!this.needsName || name === undefined) return undefined;
        const isVariable = getClassName(this.staged) === 'Variable';
        const error = validators.required({ name }, 'name') ?? (isVariable ? validators.identifierValidator({ name }, 'name') : null);
        if (error) return error;
        const others = this.paste.objects.filter(other => other !== this && other.list === this.list);
        const isTaken = this.list?.some(object => object.name === name) || others.some(other => (other.needsName ? other.newName : other.staged.name) === name);
        return isTaken ? 'This name already exists.' : undefined;
    }

    /** Where it goes. */
    get list(): Named[] | undefined {
        const { flow, store } = this.paste;
        if (this.staged instanceof FlowFragment) return undefined;
        if (this.isLocal) return flow?.localVariables as Named[] | undefined;
        return store.getObjectFromStringPath(collectionOf(this.staged)) as Named[] | undefined;
    }
}

/** Copies objects with all that they need into another project: first what is in the way, then the paste, in one undo step. */
export class ProjectPaste {
    readonly objects: readonly PastedObject[];
    private readonly staging = ProjectStore.create({ type: 'project-editor' });

    constructor(
        readonly origin: ProjectStore,
        taken: TakenAlong,
        readonly store: ProjectStore,
        readonly flow: Flow | undefined
    ) {
        const objects = this.stage(taken);
        this.objects = objects.sort((a, b) => placeInOrder(a.staged) - placeInOrder(b.staged));
        for (const object of objects) this.findConflict(object);
    }

    get conflicts(): readonly PastedObject[] {
        return this.objects.filter(({ rival, refusal }) => rival || refusal);
    }

    get isResolved(): boolean {
        return this.objects.every(object => !object.needsName || (object.newName !== undefined && !object.error));
    }

    /** A project of nothing but what is pasted. In it, names lead from one to the other as they did where they come from. */
    private stage({ copied, objects, neededStyles, localVariables }: TakenAlong): PastedObject[] {
        const { staging } = this;
        const page = { name: '$FlowFragment', left: 0, top: 0, width: 900, height: 600, components: [], connectionLines: [], localVariables: [] as JsonObject[] };
        const json: JsonObject = { settings: objectToJS(this.origin.project!.settings), userPages: [page] };
        const paths = new Map<QelObject, string>();
        for (const object of objects) {
            if (object instanceof FlowFragment) continue;
            const isLocal = localVariables.has(object);
            const collection = isLocal ? 'userPages/0/localVariables' : collectionOf(object);
            const list = isLocal ? page.localVariables : listAt(json, collection);
            paths.set(object, `${collection}/${list.length}`);
            const copy = objectToJS(object);
            list.push(neededStyles.has(object) ? withNeededStyles(object, copy, neededStyles) : copy);
        }
        staging.setProject(loadProject(staging, json), undefined);
        const fragmentFlow = staging.getObjectFromStringPath('userPages/0') as Flow;
        return [...objects].map(object => {
            if (object instanceof FlowFragment) FlowFragment.paste(staging, fragmentFlow, object, fragmentFlow);
            const staged = object instanceof FlowFragment ? object : staging.getObjectFromStringPath(paths.get(object)!);
            return new PastedObject(this, object, staged as Named, localVariables.has(object), copied.includes(object));
        });
    }

    private findConflict(object: PastedObject): void {
        const { staged, list } = object;
        object.refusal = this.findRefusal(staged);
        const known = object.refusal ? undefined : list?.find(({ name }) => name === staged.name);
        if (!known) return;
        object.isThere = contentOf(known) === contentOf(staged) && this.hasSameColors(object, known);
        if (!object.isThere) object.rival = known;
    }

    private findRefusal(staged: QelObject): string | undefined {
        const { flow, store, origin } = this;
        const isOtherType = store.project!.settings.general.projectType !== origin.project!.settings.general.projectType;
        const hasActions = () => [...visitObjects(staged)].some(object => object instanceof ActionComponent);
        const lacksFlows = () => !store.projectTypeTraits.hasFlowSupport && hasActions();
        if (staged instanceof FlowFragment) {
            const hasWidgets = staged.components.some(component => component instanceof Widget);
            if (isOtherType) return OTHER_TYPE;
            if (!flow) return `No Page${hasWidgets ? ' or UserWidget' : ', UserWidget or UserAction'} selected, will be skipped.`;
            if (hasWidgets && flow instanceof Action) return "Can't paste Flow Fragment with the Widgets to the User Action, will be skipped.";
            return lacksFlows() ? NO_FLOWS : undefined;
        }
        if (staged instanceof Flow && lacksFlows()) return NO_FLOWS;
        const belongsToType = staged instanceof Flow || ['Style', 'LVGLStyle', 'Font'].includes(getClassName(staged));
        return isOtherType && belongsToType ? OTHER_TYPE : undefined;
    }

    // Colours have their values in the themes

    /** Themes of the same name belong together; without them, those that are shown. */
    private get themes(): [from: Theme, to: Theme][] {
        const [from, to] = [this.origin, this.store].map(store => getProjectWithThemes(store).themes ?? []) as [Theme[], Theme[]];
        const pairs = from.map(theme => [theme, to.find(({ name }) => name === theme.name)] as [Theme, Theme]);
        if (pairs.every(([, theme]) => theme)) return pairs;
        const [first, second] = [this.origin.currentTheme ?? from[0], this.store.currentTheme ?? to[0]] as [Theme?, Theme?];
        return first && second ? [[first, second]] : [];
    }

    private colorIn(theme: Theme, color: QelObject, store: ProjectStore): string {
        return getProjectWithThemes(store).getThemeColor(theme.objID, color.objID);
    }

    private hasSameColors({ source }: PastedObject, known: QelObject): boolean {
        if (getClassName(source) !== 'Color') return true;
        return this.themes.every(([from, to]) => this.colorIn(from, source, this.origin) === this.colorIn(to, known, this.store));
    }

    private copyColors(source: QelObject, pasted: Color): void {
        const index = getProjectWithThemes(this.store).colors.indexOf(pasted);
        if (index < 0) return;
        for (const [from, to] of this.themes)
            this.store.updateObject<Theme>(to, { colors: to.colors.with(index, this.colorIn(from, source, this.origin)) });
    }

    // Pasting

    /** Answers what has become of the copied objects. */
    run(): QelObject[] {
        const { store, objects } = this;
        for (const { rival, resolution, staged, newName } of objects) if (rival && resolution === 'rename-source') renameObject(staged, newName!);
        return store.undoManager.inGroup(() => {
            for (const { rival, resolution, newName } of objects) if (rival && resolution === 'rename-destination') renameObject(rival, newName!);
            const wanted = objects.filter(({ refusal, isThere, rival, resolution }) => !refusal && !isThere && !(rival && resolution === 'keep'));
            return wanted.flatMap(object => {
                const added = this.add(object);
                return object.isCopied ? added : [];
            });
        });
    }

    private add(object: PastedObject): QelObject[] {
        const { store, flow } = this;
        const { staged, source, rival, resolution } = object;
        if (staged instanceof FlowFragment) {
            const stagedFlow = this.staging.getObjectFromStringPath('userPages/0') as Flow;
            const fragment = FlowFragment.of(stagedFlow, [...stagedFlow.components, ...stagedFlow.componentGroups]);
            return flow ? pasteBeside(store, flow, fragment) : [];
        }
        if (!object.list && !object.isLocal) this.addFeatureFor(staged);
        const { list } = object;
        if (!list) return [];
        const copy = createObject(store, objectToJS(staged), getClass(staged)) as Named;
        const pasted = rival && resolution === 'replace' ? replaceObject(rival, copy) : store.addObject(list, copy);
        if (getClassName(pasted) === 'Color') this.copyColors(source, pasted as QelObject as Color);
        return [pasted];
    }

    /** A project without bitmaps, for example, has no list of them yet. */
    private addFeatureFor(object: QelObject): void {
        const [key] = collectionOf(object).split('/');
        const feature = getProjectFeatures().find(feature => feature.key === key);
        if (feature) addFeature(this.store.project!, feature);
    }
}

/** What was copied from another version of the same page would hide what is there. */
function pasteBeside(store: ProjectStore, flow: Flow, fragment: FlowFragment): Component[] {
    const taken = new Set(flow.components.map(({ left, top }) => `${left}/${top}`));
    const pasted = FlowFragment.paste(store, flow, fragment, flow);
    let offset = 0;
    while (pasted.some(({ left, top }) => taken.has(`${left + offset}/${top + offset}`))) offset += BESIDE;
    if (offset) for (const component of pasted) store.updateObject(component, { left: component.left + offset, top: component.top + offset });
    return pasted;
}

const BESIDE = 20;

function listAt(json: JsonObject, path: string): JsonObject[] {
    const steps = path.split('/');
    const last = steps.pop()!;
    const holder = steps.reduce<JsonObject>((record, name) => (record[name] ??= {}) as JsonObject, json);
    return (holder[last] ??= []) as JsonObject[];
}

function withNeededStyles(style: QelObject, copy: JsonObject, needed: ReadonlySet<QelObject>): JsonObject {
    const { childStyles = [] } = style as QelObject & { childStyles?: QelObject[] };
    const copies = (copy.childStyles ?? []) as JsonObject[];
    return { ...copy, childStyles: copies.flatMap((child, index) => (needed.has(childStyles[index]!) ? [withNeededStyles(childStyles[index]!, child, needed)] : [])) };
}

/** What an object says, whatever the ids are under which it says it. Child styles are compared on their own. */
function contentOf(object: QelObject): string {
    const copy = objectToJS(object);
    const hasChildStyles = isStyle(object);
    const ids = new Map<string, string>();
    for (const { objID } of visitObjects(object)) if (objID) ids.set(objID, `#${ids.size}`);
    return JSON.stringify(copy, (key, value: unknown) => {
        if (hasChildStyles && key === 'childStyles') return undefined;
        return (typeof value === 'string' && ids.get(value)) || value;
    });
}
