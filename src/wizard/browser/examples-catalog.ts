import { observableRef, makeObservable, runInAction } from 'mobx';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { OnlineCatalog } from '../../ui/browser/online-catalog/online-catalog.ts';
import { type ExampleEntry, EXAMPLES_ADDRESS } from '../common/examples.ts';
import { newProjectsService } from '../common/new-projects-service.ts';

const settings = mirror(settingsMirror);

/** The examples that come with the application and those of an online catalog. */
export class ExamplesCatalog extends OnlineCatalog<ExampleEntry> {
    /** What was there when this window first looked: all else is new. */
    catalogAtStart: readonly ExampleEntry[] | undefined = undefined;

    constructor() {
        super({
            name: 'qel-project examples',
            address: EXAMPLES_ADDRESS,
            service: mainProcess.client(newProjectsService),
            isOnline: () => settings.examplesRepository !== ''
        });
        makeObservable(this, { catalogAtStart: observableRef });
    }

    override async readCatalog(): Promise<void> {
        await super.readCatalog();
        // Those that come with the application are always there, unless reading has failed.
        if (this.catalog.length > 0) runInAction(() => (this.catalogAtStart ??= this.catalog));
    }
}

export const examplesCatalog = new ExamplesCatalog();
