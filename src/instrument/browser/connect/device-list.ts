import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import { mirror } from '../../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../../platform/common/application-info.ts';

/** What is plugged into the computer. All forms of the window share one list. */
export class DeviceList<Device> {
    /** Undefined until they were listed. */
    devices: readonly Device[] | undefined = undefined;
    /** Why the last try to list them has failed. */
    error: string | undefined = undefined;
    #wasAsked = false;

    /** `name` as in "The serial ports can't be listed". */
    constructor(
        private readonly name: string,
        private readonly ask: () => Promise<readonly Device[]>
    ) {
        makeObservable(this, { devices: observableRef, error: observable });
    }

    /** For a form that shows the list. On a Mac the user asks for it first. */
    async list(): Promise<void> {
        if (this.#wasAsked || mirror(applicationInfo).platform !== 'darwin') await this.refresh();
    }

    /** The same for lists that take long: only the first form of the window has to wait. */
    async listOnce(): Promise<void> {
        if (!this.#wasAsked) await this.list();
    }

    refresh = async (): Promise<void> => {
        this.#wasAsked = true;
        try {
            const devices = await this.ask();
            runInAction(() => Object.assign(this, { devices, error: undefined }));
        } catch (error) {
            runInAction(() => (this.error = `The ${this.name} can't be listed: ${describeFailure(error as Error)}`));
        }
    };
}

/** Some systems have no program that lists devices. */
function describeFailure({ message }: Error): string {
    const program = /^spawn (\S+) ENOENT$/.exec(message)?.[1];
    return program ? `this computer lacks the program "${program}".` : message;
}
