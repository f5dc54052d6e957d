/*
 * Holds what a window knows and shows of the documentation. Creating the model starts the loading,
 * and the watcher for changed help files is set up once that has succeeded. The search text
 * narrows `allComponents`, from which the lists per project type are taken, while
 * `allComponentsNoSearchFilter` stays whole. The two grouping switches are read from the view
 * state and written back when they change.
 */
import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { messageOf } from '../../base/common/error-message.ts';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { readViewText, writeViewText } from '../../ui/browser/view-state.ts';
import type { ComponentInfo } from '../common/component-info.ts';
import { documentationService, helpFilesChanged } from '../common/documentation-service.ts';
import { DocumentedComponents } from '../common/documented-components.ts';

export const documentation = mainProcess.client(documentationService);

/** Whoever works on the application sees what is missing, and writes files. */
export const isDev = (): boolean => mirror(applicationInfo).isDev;

export type NodeData =
    | { readonly id: string; readonly kind: 'component'; readonly componentInfo: ComponentInfo }
    | { readonly id: string; readonly kind: 'group' | 'section' | 'project-type' };

const SHOW_GROUPS = 'DocumentationBrowser.showGroups';
const GROUP_BY_PROJECT_TYPE = 'DocumentationBrowser.groupByProjectType';

/** The documentation as a window shows it. It stays while the browser is closed. */
export class Model extends DocumentedComponents {
    documentationBrowserClosed = true;
    selectedNode: NodeData | undefined = undefined;
    /**
     * On when nothing is stored yet, whereas `groupByProjectType` is off then.
     */
    showGroups = (readViewText(SHOW_GROUPS) ?? 'true') === 'true';
    groupByProjectType = readViewText(GROUP_BY_PROJECT_TYPE) === 'true';
    searchText = '';
    /** Why nothing can be shown. */
    problem: string | undefined = undefined;

    /**
     * Ends the subscription. It is set only while there is one, so it also tells whether the model
     * is watching.
     */
    #stopWatching: (() => void) | undefined;

    constructor() {
        super(documentation);
        makeObservable(this, {
            selectedNode: observableRef,
            showGroups: observable,
            groupByProjectType: observable,
            searchText: observable,
            problem: observable,
            allComponents: computed
        });
        // A reaction runs on later changes only, so the value just read isn't written back at
        // once.
        reaction(() => this.showGroups, show => writeViewText(SHOW_GROUPS, String(show)));
        reaction(() => this.groupByProjectType, group => writeViewText(GROUP_BY_PROJECT_TYPE, String(group)));
        // Not awaited: the model can be used while it still loads, and `load` handles its own
        // errors.
        void this.load();
    }

    async load(): Promise<void> {
        try {
            await this.loadModel();
            this.setupMarkdownWatcher();
        } catch (error) {
            console.error(error);
            runInAction(() => (this.problem = messageOf(error)));
        }
    }

    /** What the search finds. */
    get allComponents(): ComponentInfo[] {
        // An empty search text finds everything, since each name includes the empty string.
        const searched = this.searchText.toLowerCase();
        return this.allComponentsNoSearchFilter.filter(({ name }) => name.toLowerCase().includes(searched));
    }

    /**
     * Built on the searched list, so the search applies here too. A component with several of the
     * flags is in several of these lists.
     */
    get dashboardComponents(): ComponentInfo[] {
        return this.allComponents.filter(({ isDashboardComponent }) => isDashboardComponent);
    }

    get qelguiComponents(): ComponentInfo[] {
        return this.allComponents.filter(({ isQelGuiComponent }) => isQelGuiComponent);
    }

    get lvglComponents(): ComponentInfo[] {
        return this.allComponents.filter(({ isLVGLComponent }) => isLVGLComponent);
    }

    /** Texts that are being written are shown as soon as they are saved. */
    setupMarkdownWatcher(): void {
        // A second call while watching does nothing, so a change never leads to two reloads.
        if (!isDev() || this.#stopWatching) return;
        this.#stopWatching = mainProcess.on(helpFilesChanged, () => {
            console.log('Markdown file changed.');
            void this.reloadMarkdown();
        });
        // Asked for after subscribing, so that no change is reported before someone listens.
        void documentation.watchHelpFiles();
    }

    /**
     * Unsubscribes before waiting for the service, so no reload starts in between. Clearing the
     * field lets `setupMarkdownWatcher` subscribe again.
     */
    async stopMarkdownWatcher(): Promise<void> {
        this.#stopWatching?.();
        this.#stopWatching = undefined;
        await documentation.unwatchHelpFiles();
    }
}

let model: Model | undefined;

/** The window's, made when it is first asked for. */
export const getModel = (): Model => (model ??= new Model());
