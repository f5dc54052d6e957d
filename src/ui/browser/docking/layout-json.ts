import { Actions, DockLocation, type IJsonBorderNode, type IJsonModel, Model, RowNode } from 'flexlayout-react';
import { objectClone } from '../../../base/common/objects.ts';

type Attributes = Record<string, unknown>;

interface Source {
    json: IJsonModel;
    changed: boolean;
    /** Attributes that the layout manager does not write back, by node id, and under "" the global ones. */
    dropped: Map<string, Attributes>;
}

const sources = new WeakMap<Model, Source>();

/** Makes a layout from its JSON. Attributes that the layout manager does not know are kept for writing. */
export function layoutFromJson(json: IJsonModel): Model {
    const copy = objectClone(json);
    for (const root of [copy.layout, ...(copy.borders ?? []).flatMap(({ children }) => children ?? [])]) addIds(root);
    for (const border of copy.borders ?? []) if (isEmptyTop(border)) border.show = false;
    const model = Model.fromJson(copy);
    model.setOnAllowDrop((_dragged, { node, location }) => !(node instanceof RowNode && location === DockLocation.TOP));
    const source: Source = { json, changed: false, dropped: new Map() };
    const fresh = model.toJson();
    source.dropped.set('', missing(json.global, fresh.global));
    pairNodes(json.layout, fresh.layout, (from, to) => source.dropped.set(idOf(to), missing(from, to)));
    json.borders?.forEach((border, index) =>
        pairNodes(border, fresh.borders?.[index], (from, to) => source.dropped.set(idOf(to), missing(from, to)))
    );
    sources.set(model, source);
    model.addChangeListener(() => (source.changed = true));
    return model;
}

/** The JSON of a layout. One that was not changed comes back as it was read. */
export function layoutToJson(model: Model): IJsonModel {
    const source = sources.get(model);
    if (source && !source.changed) return objectClone(source.json);
    const json = model.toJson();
    if (Object.keys(json.subLayouts ?? {}).length === 0) delete json.subLayouts;
    for (const border of json.borders ?? []) if (isEmptyTop(border)) delete border.show;
    if (!source) return json;
    json.global = { ...source.dropped.get(''), ...json.global };
    for (const root of [json.layout, ...(json.borders ?? [])])
        pairNodes(root, root, node => Object.assign(node, { ...source.dropped.get(idOf(node)), ...node }));
    return json;
}

const SELECTIONS: string[] = [Actions.SELECT_TAB, Actions.SET_ACTIVE_TABSET];

/**
 * A layout can be shown in one place only. So each place shows a copy, and `layoutToJson` writes the given one as the user
 * has arranged a copy last.
 */
export function copyLayout(given: Model): Model {
    const copy = layoutFromJson(layoutToJson(given));
    copy.addChangeListener(action => {
        // Whoever only goes to another tab doesn't take back how another copy was arranged since.
        const isSelection = SELECTIONS.includes(action.type);
        const latest = isSelection ? layoutFromJson(layoutToJson(given)) : copy;
        if (isSelection) latest.doAction(action);
        Object.assign(sources.get(given) ?? {}, { json: layoutToJson(latest), changed: false });
    });
    return copy;
}

/** A global option, also one that the layout manager itself does not know any more. */
export const layoutOption = (model: Model, name: string): unknown => (sources.get(model)?.json.global as Attributes | undefined)?.[name];

/** The layout manager gives ids itself, but draws each of their digits for itself: a dozen layouts would hold up the opening of a project. */
function addIds(node: { id?: string; children?: object[] }): void {
    node.id ??= `#${crypto.randomUUID()}`;
    node.children?.forEach(addIds);
}

/** At the upper edge lie the tabs of the first row. What is dragged along them stays there: nothing opens above them. */
const isEmptyTop = ({ location, children }: IJsonBorderNode): boolean => location === 'top' && !children?.length;

/** Borders have no id of their own; there is one for each side. */
const idOf = (node: Attributes): string => String(node.id ?? node.location);

/** What stands in the first record and not in the second, apart from the nodes inside. */
const missing = (from: object = {}, to: object = {}): Attributes =>
    Object.fromEntries(Object.entries(from).filter(([name]) => name !== 'children' && !(name in to)));

function pairNodes(from: object, to: object | undefined, visit: (from: Attributes, to: Attributes) => void): void {
    if (!to) return;
    const inside = to as { children?: object[] };
    (from as { children?: object[] }).children?.forEach((child, index) => pairNodes(child, inside.children?.[index], visit));
    visit(from as Attributes, to as Attributes);
}
