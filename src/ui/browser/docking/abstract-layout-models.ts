import { Actions, type IJsonModel, type Model, TabNode } from 'flexlayout-react';
import { isRecord } from '../../../base/common/is-record.ts';
import { layoutFromJson, layoutToJson } from './layout-json.ts';

/** Global options of every layout: empty borders hide, thin splitters, and names that the user cannot change. */
export const GLOBAL_OPTIONS = {
    borderEnableAutoHide: true,
    splitterSize: 4,
    splitterExtra: 4,
    legacyOverflowMenu: false,
    tabEnableRename: false
} as IJsonModel['global'];

export interface LayoutModelDescriptor {
    name: string;
    /** Raised when the default layout changes: a saved layout of another version is discarded. */
    version: number;
    /** The default layout. */
    json: IJsonModel;
    get(): Model;
    /** An observable change, so that views follow. */
    set(model: Model): void;
}

/** Per name of a model its version and its JSON. */
export type SavedLayouts = Record<string, { version: number; json: IJsonModel }>;

/** A named set of docking layouts that is saved and loaded as a whole. */
export abstract class AbstractLayoutModels {
    protected abstract readonly models: readonly LayoutModelDescriptor[];

    /** Takes every layout from the record when it is there in the present version and can be used, else the default. */
    load(saved: unknown): void {
        for (const descriptor of this.models) {
            const entry = isRecord(saved) ? saved[descriptor.name] : undefined;
            const isPresent = isRecord(entry) && entry.version === descriptor.version;
            descriptor.set((isPresent && open(descriptor.name, entry.json)) || layoutFromJson(descriptor.json));
        }
    }

    save(): SavedLayouts {
        const saved: SavedLayouts = {};
        for (const descriptor of this.models) {
            try {
                saved[descriptor.name] = { version: descriptor.version, json: layoutToJson(descriptor.get()) };
            } catch (error) {
                console.error(descriptor, error);
            }
        }
        return saved;
    }

    /** Brings a tab to the front of its tab set or border. An id that the layout lacks changes nothing. */
    selectTab(model: Model, tabId: string): void {
        const tab = model.getNodeById(tabId);
        if (tab instanceof TabNode && !tab.isSelected()) model.doAction(Actions.selectTab(tabId));
    }
}

function open(name: string, json: unknown): Model | undefined {
    try {
        const model = layoutFromJson(json as IJsonModel);
        // Nothing leads out of a layout without any tab.
        return isUsable(model) ? model : undefined;
    } catch (error) {
        console.warn(`The saved layout "${name}" cannot be used.`, error);
        return undefined;
    }
}

/** The views of a layout take its names as they are, and fail at anything else than texts. */
function isUsable(model: Model): boolean {
    const texts: unknown[] = [];
    let hasTab = false;
    model.visitNodes(node => {
        texts.push(node.getId());
        if (!(node instanceof TabNode)) return;
        hasTab = true;
        texts.push(node.getName(), node.getComponent(), node.getIcon() ?? '');
    });
    return hasTab && texts.every(text => typeof text === 'string');
}
