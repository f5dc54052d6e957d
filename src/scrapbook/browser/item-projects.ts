/*
 * Moves parts of projects between the clipboard, scrapbook items and projects being edited. An
 * item is a project of its own, so both directions use the same paste that brings dependencies
 * along. For a paste into an item, a separate store is filled and its text is handed to `keep`,
 * which has to save it. For an insertion the item is the origin and the edited project the target.
 */
import { editedProject, openOrigin, type PasteTarget, pasteWithDependencies } from '../../editor/browser/paste/paste-with-dependencies.tsx';
import { makeEmptyProject } from '../../editor/browser/paste/project-paste.ts';
import { canTakeAlong, putBackInOrigin } from '../../editor/browser/paste/taken-along.ts';
import { FlowFragment } from '../../pages/common/flows/flow-fragment.ts';
import { FLOW_FRAGMENT_PAGE_NAME } from '../../pages/common/pages/flow-fragment-page.ts';
import { Page } from '../../pages/common/pages/page.ts';
import { getBoundingRect } from '../../pages/common/widget-menu/widget-operations.ts';
import { Widget } from '../../pages/common/widgets/widget.ts';
import { clipboardDataToObject } from '../../project/common/clipboard/clipboard-data.ts';
import { followFiles } from '../../project/common/store/follow-files.ts';
import { getCopiedKind, getCopiedText } from '../../project/common/clipboard/project-clipboard.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { getJSON, loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { getAllObjects, holdsAny, nameOf } from '../common/item-contents.ts';

/* How parts of projects come into items and out of them. Loaded with the first of them: it needs all that projects are made of. */

/** What was copied, in the project that it comes from. */
async function findCopied(): Promise<{ origin: ProjectStore; text: string }> {
    const copied = getCopiedKind();
    const text = getCopiedText();
    // The project that was copied from is opened again to find what the copy depends on, so a copy
    // without its path can't be used, nor can a kind that can't be taken along.
    if (!copied?.originProjectFilePath || !canTakeAlong(copied.className, copied.classInfo)) throw new Error("What was copied can't be kept in the scrapbook.");
    return { origin: await openOrigin(copied.originProjectFilePath), text };
}

async function pasteInto(store: ProjectStore, { origin, text }: Awaited<ReturnType<typeof findCopied>>, keep: (project: string) => void): Promise<void> {
    const flow = store.project!.userPages.find(page => nameOf(page) === FLOW_FRAGMENT_PAGE_NAME);
    const target: PasteTarget = {
        store,
        flow,
        // Widgets and actions copied from a flow go onto the item's page for fragments. If it has
        // no such page, nothing is pasted.
        pasteFragment: fragment => (flow ? FlowFragment.paste(store, flow, fragment, flow) : []),
        onPasted: () => {
            // A fragment page with something on it must be large enough to show it. An empty one
            // is moved behind the other pages, so a page that was pasted comes first.
            if (flow && holdsAny(flow)) growAroundWidgets(store, flow);
            else if (flow) putLast(store, flow);
            // Comes after the page was changed, so the saved text includes that.
            keep(getJSON(store));
        }
    };
    await pasteWithDependencies(origin, () => putBackInOrigin(origin, clipboardDataToObject(origin, text)), target);
}

function growAroundWidgets(store: ProjectStore, page: Page): void {
    const widgets = page.topComponents.filter(component => component instanceof Widget);
    if (!widgets.length) return;
    // Grows and doesn't shrink: on a page 480 wide, widgets from 300 with a width of 250 make it
    // 550, while widgets that end at 400 leave it at 480. Actions don't count, as they were
    // filtered out above.
    const { left, top, width, height } = getBoundingRect(widgets);
    store.updateObject(page, { width: Math.max(page.width, left + width), height: Math.max(page.height, top + height) });
}

/** An item that is opened or run shows its first page. */
function putLast(store: ProjectStore, page: Page): void {
    const { userPages } = store.project!;
    if (userPages.at(-1) === page) return;
    // The same page is taken out before it is added at the end, or it would be in the list twice.
    store.deleteObject(page);
    store.addObject(userPages, page);
}

/** Makes the project of a new item, which will have this address, of what was copied. */
export async function pasteIntoNewItem(url: string, keep: (project: string) => void): Promise<void> {
    const copied = await findCopied();
    const store = ProjectStore.create({ type: 'project-editor' });
    // The project begins empty but is made after the one that was copied from, and has the address
    // of the item before anything is pasted.
    store.setProject(loadProject(store, makeEmptyProject(copied.origin)), url);
    followFiles(store.project!, copied.origin.filePath, store);
    await pasteInto(store, copied, keep);
}

/** Adds what was copied to the project of an item. */
export async function pasteIntoExistingItem(url: string, keep: (project: string) => void): Promise<void> {
    const copied = await findCopied();
    await pasteInto(await openItem(url), copied, keep);
}

/** Pastes all that an item holds into a project that is being edited. */
export async function insertItemIntoProject(url: string, destination: ProjectStore): Promise<void> {
    const origin = await openItem(url);
    const objects = getAllObjects(origin.project!).flatMap(({ objects }) => objects as QelObject[]);
    // The page for fragments is a container that shouldn't turn up as a page in the destination.
    // Its top components and groups are wrapped into a fragment instead; all other objects go as
    // they are.
    const asPasted = (object: QelObject) =>
        object instanceof Page && object.name === FLOW_FRAGMENT_PAGE_NAME ? FlowFragment.of(object, [...object.topComponents, ...object.componentGroups]) : object;
    // The objects are prepared inside the function, so this happens when the paste asks for them.
    await pasteWithDependencies(origin, () => objects.map(asPasted), editedProject(destination));
}

/**
 * Opens the item in a store of its own, by its address as if it were a file. What is changed there
 * stays there until its text is kept.
 */
async function openItem(url: string): Promise<ProjectStore> {
    const store = ProjectStore.create({ type: 'project-editor' });
    await store.openFile(url);
    return store;
}
