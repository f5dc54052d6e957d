import { observable, runInAction } from 'mobx';
import { provided } from '../../../base/common/provided.ts';
import type { ClassInfo, ClipboardCheck } from '../model/class-info.ts';
import { findClass } from '../model/class-registry.ts';
import { getClassInfo, getParent, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { pasteItem } from '../store/items.ts';
import type { ProjectStore } from '../store/project-store.ts';
import { clipboardDataToObject } from './clipboard-data.ts';
import { findCopyAround, rememberPasted } from './copies.ts';
import { findPastePlace } from './paste-place.ts';

/** Where the project objects lie that were copied last, in whatever window. Reading is observed. */
export interface ProjectClipboard {
    readonly text: string;
    write(text: string): void;
}

const own = observable.box('');

/** A page shares its clipboard with the other windows. Without one, objects are copied inside the program only. */
export const [projectClipboard, provideProjectClipboard] = provided<ProjectClipboard>({
    get text() {
        return own.get();
    },
    write: text => runInAction(() => own.set(text))
});

export function copyProjectEditorDataToClipboard(text: string): void {
    projectClipboard().write(text);
}

export interface CopiedKind {
    classInfo: ClassInfo;
    className: string;
    isSingleObject: boolean;
    /** The file of the project that the objects come from; absent when it has none yet. */
    originProjectFilePath: string | undefined;
    originProjectType: string | undefined;
}

export const getCopiedText = (): string => projectClipboard().text;

/** What was copied last, without making its objects: menus ask this at every change. */
export function getCopiedKind(): CopiedKind | undefined {
    const { text } = projectClipboard();
    if (text !== lastText) {
        lastText = text;
        lastKind = readKind(text);
    }
    return lastKind;
}

let lastText = '';
let lastKind: ReturnType<typeof readKind>;

function readKind(text: string): CopiedKind | undefined {
    try {
        const { objectClassName, object, originProjectFilePath, originProjectType } = JSON.parse(text) as Record<'objectClassName', string> & Partial<Record<string, string>>;
        const objectClass = findClass(objectClassName);
        if (!objectClass) return undefined;
        const { classInfo } = objectClass;
        return { classInfo, className: objectClassName, isSingleObject: object !== undefined, originProjectFilePath, originProjectType };
    } catch {
        return undefined;
    }
}

/** Whether what was copied last has a place in the target or around it. */
export function canPasteInto(target: QelNode): boolean {
    const copied = getCopiedKind();
    return copied !== undefined && findPastePlace(target, copied.classInfo, copied.isSingleObject) !== undefined;
}

/** New objects of what was copied last, or of another such text, and the place for them in the target or around it. */
export function checkClipboard(store: ProjectStore, target: QelNode, text = projectClipboard().text): ClipboardCheck | undefined {
    const serializedData = text ? clipboardDataToObject(store, text) : undefined;
    if (!serializedData?.classInfo) return undefined;
    const pastePlace = findPastePlace(target, serializedData.classInfo, serializedData.object !== undefined);
    return pastePlace && { serializedData, pastePlace };
}

/** Pastes such a text into the target or around it; beside the target, where that was copied itself. Answers what now stands there. */
export function pasteText(store: ProjectStore, target: QelNode, text: string): QelObject[] {
    const copy = findCopyAround(text, target);
    const clipboard = checkClipboard(store, (copy && getParent(copy)) ?? target, text);
    const pasted = [pasteItem(copy ?? target, clipboard) ?? []].flat();
    rememberPasted(text, pasted);
    return pasted;
}

/** Tells each pasted object's class of the paste, with the target of the same place in the list. */
export function onAfterPaste(pasted: QelObject | QelObject[], targets: QelNode | QelNode[] | undefined): void {
    const targetList = Array.isArray(targets) ? targets : [targets];
    [pasted].flat().forEach((object, index) => getClassInfo(object).onAfterPaste?.(object, targetList[index]));
}
