import type { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** "check" writes nothing, "buildAssets" makes one configuration for the simulator, "buildFiles" makes files. */
export type BuildOption = 'check' | 'buildAssets' | 'buildFiles';

export interface BuildScope {
    project: Project;
    /** The name of the configuration that is built; nothing when the project has none. */
    configuration: string | undefined;
    option: BuildOption;
    warn(text: string, object: QelNode | undefined): void;
}

export interface Usable extends Asset {
    usedIn?: string[];
    alwaysBuild?: boolean;
}

/** Finds what a configuration takes. Without one, everything is taken. */
export const takenBy =
    (configuration: string | undefined) =>
    ({ usedIn }: Pick<Usable, 'usedIn'>): boolean =>
        !configuration || !usedIn || usedIn.includes(configuration);

const hasId = ({ id }: Asset): boolean => id !== undefined && id !== null;

/** The project and everything that it imports, each once. */
export function collectProjects(project: Project, found: Project[] = []): Project[] {
    if (found.includes(project)) return found;
    found.push(project);
    for (const { project: imported } of project.settings.general.imports) if (imported) collectProjects(imported, found);
    return found;
}

/** What a build begins with. Whatever is referred to later joins these lists. */
export class AssetLists {
    readonly projects: readonly Project[];
    /** Gaps are pages that are missing between others with ids. */
    readonly pages: (Page | undefined)[];
    /** Pages, then user actions that are flows. */
    readonly flows: (Page | Action | undefined)[];
    readonly nativeGlobalVariables: Variable[];
    readonly globalVariables: Variable[];
    readonly actions: Action[];
    readonly styles: Style[];
    readonly fonts: Asset[];
    readonly bitmaps: Asset[];

    constructor(private readonly scope: BuildScope) {
        const { project, option } = scope;
        const { hasFlowSupport, isDashboard } = project.projectTypeTraits;
        const isForFiles = option === 'buildFiles';
        const isForSimulator = option === 'buildAssets';
        const own = partsOf(project);
        this.projects = collectProjects(project);

        this.pages = this.orderById(this.usable(({ pages }) => pages), () => true, 'page', project.pages);
        const actions = this.usable(({ actions }) => actions ?? []);
        const flowActions = actions.filter(action => action.implementationType === 'flow' || (isForSimulator && !hasId(action)));
        this.flows = [...this.pages, ...flowActions];

        const variables = this.usable(({ variables }) => variables?.globalVariables ?? []);
        // What has an id is called by it from the device's own code; what has none lives there only in a build of files.
        const isInFlow = (isNative: boolean, asset: Asset) => hasFlowSupport && (!isNative || (!isForFiles && !hasId(asset)));
        const isNativeVariable = ({ native }: Variable) => !hasFlowSupport || Boolean(native);
        this.nativeGlobalVariables = this.fillGaps(
            this.orderById(variables.filter(isNativeVariable), () => isForFiles, 'global variable', own.variables?.globalVariables)
        );
        this.globalVariables = [...variables.filter(variable => isInFlow(Boolean(variable.native), variable)), ...this.nativeGlobalVariables];

        const isNativeAction = ({ implementationType }: Action) => !hasFlowSupport || implementationType === 'native';
        const nativeActions = this.orderById(actions.filter(isNativeAction), () => isForFiles, 'action', own.actions);
        this.actions = [
            ...actions.filter(action => isInFlow(action.implementationType === 'native', action)),
            ...this.fillGaps(nativeActions)
        ];

        const isAlwaysBuilt = ({ alwaysBuild }: Usable) => Boolean(alwaysBuild);
        this.styles = this.fillGaps(this.orderById(this.all(({ allStyles }) => allStyles), isAlwaysBuilt));
        this.fonts = this.fillGaps(this.orderById(this.all(({ fonts }) => fonts ?? []), isAlwaysBuilt, 'font', own.fonts));
        const bitmaps = this.all(({ bitmaps }) => bitmaps ?? []);
        this.bitmaps = this.fillGaps(this.orderById(bitmaps, bitmap => isDashboard || isAlwaysBuilt(bitmap), 'bitmap', own.bitmaps));
    }

    private all<T>(assetsOf: (parts: ReturnType<typeof partsOf> & Project) => readonly T[]): T[] {
        return this.projects.flatMap(project => assetsOf(project as ReturnType<typeof partsOf> & Project));
    }

    private usable<T extends Usable>(assetsOf: (parts: ReturnType<typeof partsOf> & Project) => readonly T[]): T[] {
        const { project } = this.scope;
        // Dashboards don't let users choose: all that they hold belongs to them, whatever an old file says.
        const configuration = project.projectTypeTraits.isDashboard ? undefined : this.scope.configuration;
        return this.all(assetsOf).filter(takenBy(configuration));
    }

    /** Assets with ids stand where those say, counted from 1, the first of several with the same id; the others that are admitted follow. */
    private orderById<T extends Asset>(assets: readonly T[], isAdmitted: (asset: T) => boolean, kind?: string, owner?: unknown): (T | undefined)[] {
        const placed: (T | undefined)[] = [];
        for (const asset of assets) if (hasId(asset)) placed[asset.id! - 1] ??= asset;
        const list = Array.from(placed);
        if (kind)
            for (const [position, asset] of list.entries())
                if (!asset) this.scope.warn(`Missing ${kind} with ID = ${position + 1}`, owner as QelNode | undefined);
        return [...list, ...assets.filter(asset => !hasId(asset) && isAdmitted(asset))];
    }

    private fillGaps<T>(list: readonly (T | undefined)[]): T[] {
        const first = list.find(asset => asset !== undefined)!;
        return list.map(asset => asset ?? first);
    }
}
