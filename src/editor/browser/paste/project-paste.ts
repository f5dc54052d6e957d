import { computed, type IComputedValue, makeObservable, transaction } from 'mobx';
import { groupBy } from '../../../base/common/group-by.ts';
import type { Theme } from '../../../assets/common/colors/theme.ts';
import { getProjectWithThemes } from '../../../assets/common/colors/themed-color.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { FLOW_FRAGMENT_PAGE_NAME } from '../../../pages/common/pages/flow-fragment-page.ts';
import { getReferencedFlow } from '../../../pages/common/flows/user-property-values.ts';
import { followFiles } from '../../../project/common/store/follow-files.ts';
import { addFeature } from '../../../project/common/project/features/project-feature-changes.ts';
import { getProjectFeatures } from '../../../project/common/project/features/project-features.ts';
import { createObject, rewireBegin, rewireEnd, rewireParameter } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getClass, getClassInfo, getParentNotObservable, isAncestor, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import { searchForNamedObjects } from '../../../project/common/search/reference-search.ts';
import { renameObjects } from '../../../project/common/search/rename.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { replaceObject } from '../../../project/common/undo/commands.ts';
import { isStanding } from '../../../project/common/undo/refusals.ts';
import { compareInOrder, type Named, PastedObject, type Resolution } from './pasted-object.ts';
import { findRefusal, findRefusalOfClass } from './refusal.ts';
import { haveSameContent } from './same-content.ts';
import { collectionOf, isStyle, parentStyleOf, type TakenAlong } from './taken-along.ts';

type Style = Named & { childStyles: Style[] };

const byName = (objects: readonly Named[]) => groupBy(objects, ({ name }) => name);

/** Copies objects with all that they need into another project: first what is in the way, then the paste, in one undo step. */
export class ProjectPaste {
    readonly objects: readonly PastedObject[];
    /** Each kind of object has names of its own. */
    private readonly namesOfKinds = new Map<string, IComputedValue<ReadonlyMap<string, Named[]>>>();
    /** By the steps and widgets that are pasted. */
    private readonly namedInFragment: ReadonlySet<unknown>;
    private readonly staging = ProjectStore.create({ type: 'project-editor' });

    constructor(
        readonly origin: ProjectStore,
        taken: TakenAlong,
        readonly store: ProjectStore,
        /** The flow in which the user works. */
        readonly flow: Flow | undefined,
        /** Adds a piece of a flow to it. */
        private readonly pasteFragment: (fragment: FlowFragment) => readonly QelObject[]
    ) {
        const objects = this.stage(taken);
        this.objects = objects.sort(compareInOrder);
        this.namedInFragment = new Set(searchForNamedObjects(this.stagedFlow));
        makeObservable<this, 'namesThere'>(this, { isResolved: computed, namesInFlow: computed, namesThere: computed });
        // All look at the same lists of names.
        transaction(() => {
            const namedInFlow = new Set(flow && searchForNamedObjects(flow));
            for (const object of objects) this.findConflict(object, namedInFlow);
        });
    }

    get conflicts(): readonly PastedObject[] {
        return this.objects.filter(({ rival, refusal }) => rival || refusal);
    }

    get isResolved(): boolean {
        return this.objects.every(object => !object.needsName || (object.newName !== undefined && !object.error));
    }

    /** A project of nothing but what is pasted. In it, names lead from one to the other as they did where they come from. */
    private stage({ copied, objects, localVariables }: TakenAlong): PastedObject[] {
        const { staging, origin } = this;
        const json = makeEmptyProject(origin);
        const places = new Map<QelObject, { path: string; copy: JsonObject }>();
        for (const object of objects) {
            if (object instanceof FlowFragment) continue;
            const around = isStyle(object) ? places.get(parentStyleOf(object)!) : undefined;
            const path = localVariables.has(object) ? 'userPages/0/localVariables' : around ? `${around.path}/childStyles` : collectionOf(object);
            const list = around ? (around.copy.childStyles as JsonObject[]) : listAt(json, path);
            const copy = isStyle(object) ? { ...objectToJS(object), childStyles: [] } : objectToJS(object);
            places.set(object, { path: `${path}/${list.length}`, copy });
            list.push(copy);
        }
        staging.setProject(loadProject(staging, json), undefined);
        followFiles(staging.project!, origin.filePath, this.store);

        const fragmentFlow = this.stagedFlow;
        const pasted = new Map<QelObject, PastedObject>();
        for (const object of objects) {
            if (object instanceof FlowFragment) FlowFragment.paste(staging, fragmentFlow, object, fragmentFlow);
            const staged = object instanceof FlowFragment ? object : staging.getObjectFromStringPath(places.get(object)!.path);
            const parent = isStyle(object) ? pasted.get(parentStyleOf(object)!) : undefined;
            pasted.set(object, new PastedObject(this, object, staged as Named, localVariables.has(object), copied.includes(object), parent));
        }
        return [...pasted.values()];
    }

    /** Holds what is pasted into the flow itself. */
    private get stagedFlow(): Flow {
        return this.staging.getObjectFromStringPath('userPages/0') as Flow;
    }

    isNamedInFragment({ staged }: PastedObject): boolean {
        return this.namedInFragment.has(staged);
    }

    // Names in the destination. The user may change it while he is asked.

    get namesInFlow(): ReadonlyMap<string, Named[]> {
        return byName((this.flow?.userPropertiesAndLocalVariables ?? []) as readonly Named[]);
    }

    /** Those of the kind of this object. */
    namesInProject(object: PastedObject): ReadonlyMap<string, Named[]> {
        const kind = getClassName(object.staged);
        if (!this.namesOfKinds.has(kind)) this.namesOfKinds.set(kind, computed(() => byName(this.findAllLike(object))));
        return this.namesOfKinds.get(kind)!.get();
    }

    private findAllLike({ staged, list }: PastedObject): readonly Named[] {
        const project = this.store.project!;
        switch (getClassName(staged)) {
            case 'Variable':
                return project.variables.globalVariables;
            case 'Page':
                return project.pages;
            case 'Style':
                return project.allStyles as Named[];
            case 'LVGLStyle':
                return project.allLvglStyles as Named[];
            default:
                return list ?? [];
        }
    }

    /** For each list, how many of the pasted objects will have a name. */
    private get namesThere(): ReadonlyMap<Named[] | undefined, ReadonlyMap<string | undefined, PastedObject[]>> {
        return new Map(Array.from(groupBy(this.objects, ({ list }) => list), ([list, objects]) => [list, groupBy(objects, ({ nameThere }) => nameThere)]));
    }

    isTakenTwice({ list }: PastedObject, name: string): boolean {
        return this.namesThere.get(list)!.get(name)!.length > 1;
    }

    // What is in the way

    private findConflict(object: PastedObject, namedInFlow: ReadonlySet<unknown>): void {
        const { staged } = object;
        object.refusal = this.findRefusal(object);
        const known = object.refusal ? undefined : object.findNamesakes(staged.name).find(namesake => this.isInTheWay(object, namesake, namedInFlow));
        if (!known) return;
        if (this.isTwin(object, known)) object.twin = known;
        else object.rival = known;
    }

    private findRefusal({ staged, isLocal }: PastedObject): string | undefined {
        const { store, flow, origin } = this;
        if (isLocal && !flow) return 'No Page, UserWidget or UserAction selected, will be skipped.';
        return findRefusalOfClass(getClassInfo(staged), origin.project!.settings.general.projectType, store) ?? findRefusal(staged, store, flow);
    }

    /** A local variable hides a global one of its name, which matters only where the flow uses that. */
    private isInTheWay({ isLocal, list }: PastedObject, namesake: Named, namedInFlow: ReadonlySet<unknown>): boolean {
        const place = getParentNotObservable(namesake);
        return !isLocal || place === list || place === this.flow!.userProperties || namedInFlow.has(namesake);
    }

    /** A style looks the same only inside the same ones. */
    private isTwin({ source, staged, parent, list }: PastedObject, known: Named): boolean {
        const around = isStyle(staged) ? parentStyleOf(known) : undefined;
        const isInSamePlace = parent ? around !== undefined && around === parent.twin : getParentNotObservable(known) === list;
        return Boolean(isInSamePlace) && haveSameContent(known, staged) && this.hasSameColors(source, known);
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

    private hasSameColors(source: QelObject, known: QelObject): boolean {
        if (getClassName(source) !== 'Color') return true;
        return this.themes.every(([from, to]) => this.colorIn(from, source, this.origin) === this.colorIn(to, known, this.store));
    }

    /** Themes of a master or an imported project stay as they are: they have no place for the colours of this one. */
    private copyColors(pasted: readonly PastedObject[]): void {
        const project = getProjectWithThemes(this.store);
        if (!pasted.length || project !== this.store.project) return;
        const places = new Map((project.colors as QelObject[]).map((color, place) => [color, place]));
        for (const [from, to] of this.themes) {
            const colors = [...to.colors];
            for (const { source, result } of pasted) colors[places.get(result!)!] = this.colorIn(from, source, this.origin);
            this.store.updateObject<Theme>(to, { colors });
        }
    }

    // Pasting

    /** Answers what stands for the copied objects now, also those that were there before. */
    run(): readonly QelObject[] {
        const { store, objects } = this;
        // The user may have deleted some of them while he was asked.
        for (const object of objects) {
            if (object.twin && !isStanding(object.twin)) object.twin = undefined;
            if (object.rival && !isStanding(object.rival)) object.rival = undefined;
        }
        const renamed = (by: Resolution) => objects.filter(({ rival, resolution }) => rival && resolution === by);
        renameObjects(new Map(renamed('rename-source').map(({ staged, newName }) => [staged, newName!])));
        return store.undoManager.inGroup(() => {
            renameObjects(new Map(renamed('rename-destination').map(({ rival, newName }) => [rival!, newName!])));
            for (const object of objects) object.result = object.twin ?? (object.resolution === 'keep' ? object.rival : undefined);
            // Lists get all that they get in one go, and styles before those that stand in them.
            const wanted = objects.filter(({ refusal, result }) => !refusal && !result).sort((a, b) => a.level - b.level);
            const added = this.addAll(wanted, this.copyTogether(wanted));
            const found = objects.flatMap(({ isCopied, result }) => (isCopied && result && !added.includes(result) ? [result] : []));
            return [...added, ...found];
        });
    }

    /** Whatever names another by its id goes on doing so: the copies get their new ids together. */
    private copyTogether(objects: readonly PastedObject[]): Named[] {
        rewireBegin();
        const copies = objects.map(({ staged }) => {
            const { stagedFlow } = this;
            const original = staged instanceof FlowFragment ? FlowFragment.of(stagedFlow, [...stagedFlow.topComponents, ...stagedFlow.componentGroups]) : staged;
            const json = objectToJS(original);
            return createObject(this.store, isStyle(original) ? { ...json, childStyles: [] } : json, getClass(original)) as Named;
        });
        for (const { staged, result } of this.objects)
            if (staged instanceof Flow && result) for (const [from, to] of matchParameters(staged, result as QelNode as Flow)) rewireParameter(from, to);
        rewireEnd(copies);
        return copies;
    }

    /** Answers what stands for those that the user has copied. */
    private addAll(objects: readonly PastedObject[], copies: readonly Named[]): readonly QelObject[] {
        const { store } = this;
        const waiting: Named[] = [];
        let place: Named[] | undefined;
        const addWaiting = () => place && store.addObjects(place, waiting.splice(0));
        const pasted = objects.flatMap((object, index) => {
            const copy = copies[index]!;
            if (copy instanceof FlowFragment) return this.pasteFragment(copy);
            const list = this.findPlace(object, copy);
            if (!list) return [];
            const isReplacing = object.rival && object.resolution === 'replace';
            if (isReplacing || list !== place) addWaiting();
            place = list;
            if (!isReplacing) waiting.push(copy);
            object.result = isReplacing ? this.replace(object.rival!, copy, list) : copy;
            return object.isCopied ? [object.result] : [];
        });
        addWaiting();
        this.copyColors(objects.filter(({ result }) => result && getClassName(result) === 'Color'));
        return pasted;
    }

    private findPlace(object: PastedObject, copy: Named): Named[] | undefined {
        if (!object.list && !object.isLocal) this.addFeatureFor(copy);
        return (object.parent?.result as Style | undefined)?.childStyles ?? object.list;
    }

    /** What the others in the project have of the old object they have of the new one. */
    private replace(rival: Named, copy: Named, list: Named[]): Named {
        if (!isStyle(rival)) {
            if (rival instanceof Flow) this.rerouteCalls(rival, copy as QelNode as Flow);
            return replaceObject(rival, copy);
        }
        // Its child styles stay. What it has of the styles around it is that of the new one.
        const names = getClassInfo(rival).properties.filter(({ name, computed }) => !computed && !['childStyles', 'id', 'name'].includes(name)).map(({ name }) => name);
        const values = objectToJS(copy);
        this.store.updateObject(rival, Object.fromEntries(names.map(name => [name, values[name]])));
        if (getParentNotObservable(rival) === list || isAncestor(list, rival)) return rival;
        this.store.deleteObject(rival, { dropPlace: list });
        return this.store.addObject(list, rival);
    }

    private rerouteCalls(old: Flow, next: Flow): void {
        const { store } = this;
        const parameters = new Map(matchParameters(old, next));
        const isCall = (component: Component | undefined) => component !== undefined && getReferencedFlow(component) === old;
        for (const flow of [...store.project!.pages, ...store.project!.actions])
            for (const line of flow.connectionLines) {
                const input = isCall(line.targetComponent) ? parameters.get(line.input) : undefined;
                const output = isCall(line.sourceComponent) ? parameters.get(line.output) : undefined;
                if (input ?? output) store.updateObject(line, { input: input ?? line.input, output: output ?? line.output });
            }
    }

    /** A project without bitmaps, for example, has no list of them yet. */
    private addFeatureFor(object: QelObject): void {
        const [key] = collectionOf(object).split('/');
        const feature = getProjectFeatures().find(feature => feature.key === key);
        if (feature) addFeature(this.store.project!, feature);
    }
}

/** The ids of parameters and results that have the same names; of several, those in the same order. */
function matchParameters(from: Flow, to: Flow): [from: string, to: string][] {
    const match = (own: readonly QelObject[], others: readonly QelObject[]) => {
        const free = [...(others as readonly Named[])];
        return (own as readonly Named[]).flatMap(({ objID, name }): [string, string][] => {
            const place = free.findIndex(other => other.name === name);
            return place < 0 ? [] : [[objID, free.splice(place, 1)[0]!.objID]];
        });
    };
    return [...match(from.inputComponents, to.inputComponents), ...match(from.outputComponents, to.outputComponents)];
}

/** A project like the origin, with nothing in it but a page for pieces of flows. */
export function makeEmptyProject({ project }: ProjectStore): JsonObject {
    const { settings, themes = [], themesVersion } = project!;
    const page = { name: FLOW_FRAGMENT_PAGE_NAME, left: 0, top: 0, width: 900, height: 600, components: [], connectionLines: [], localVariables: [] };
    return { settings: objectToJS(settings), themes: themes.map(({ name }) => ({ name })), themesVersion, userPages: [page] };
}

function listAt(json: JsonObject, path: string): JsonObject[] {
    const steps = path.split('/');
    const last = steps.pop()!;
    const holder = steps.reduce<JsonObject>((record, name) => (record[name] ??= {}) as JsonObject, json);
    return (holder[last] ??= []) as JsonObject[];
}
