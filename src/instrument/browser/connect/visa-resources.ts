import { makeAutoObservable, runInAction } from 'mobx';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { connectionService } from '../../common/connection-service.ts';

const service = mainProcess.client(connectionService);

/** What can be reached by VISA. All forms of the window share one list. */
class VisaResources {
    /** Undefined until they were listed, null where no VISA library is installed. */
    names: readonly string[] | null | undefined = undefined;
    isSearching = false;

    constructor() {
        makeAutoObservable(this);
    }

    /** For the first form that shows them. Whoever has just installed a library finds it here. */
    async listOnce(): Promise<void> {
        if (!this.names && !this.isSearching) await this.search(false);
    }

    async search(searchesNetwork: boolean): Promise<void> {
        this.isSearching = true;
        const names = await service.visaResources(searchesNetwork).catch(() => null);
        runInAction(() => Object.assign(this, { names, isSearching: false }));
    }
}

export const visaResources = new VisaResources();
