import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../../platform/common/application-info.ts';
import { connectionService, type SerialPortInfo } from '../../common/connection-service.ts';

const service = mainProcess.client(connectionService);

/** The serial ports of the computer. All forms of the window share one list. */
class SerialPorts {
    /** Undefined until they were listed. */
    ports: readonly SerialPortInfo[] | undefined = undefined;
    /** Why the last try to list them has failed. */
    error: string | undefined = undefined;
    #wasAsked = false;

    constructor() {
        makeObservable(this, { ports: observableRef, error: observable });
    }

    /** Until the ports are known, every one may be there. */
    isListed(path: string): boolean {
        return !this.ports || this.ports.some(port => port.path === path);
    }

    /** For the first form of the window. On a Mac the user asks for the list. */
    async listOnce(): Promise<void> {
        if (this.#wasAsked || mirror(applicationInfo).platform === 'darwin') return;
        await this.refresh();
    }

    refresh = async (): Promise<void> => {
        this.#wasAsked = true;
        try {
            const ports = await service.serialPorts();
            runInAction(() => Object.assign(this, { ports, error: undefined }));
        } catch (error) {
            runInAction(() => (this.error = `The serial ports can't be listed: ${describeFailure(error as Error)}`));
        }
    };
}

export const serialPorts = new SerialPorts();

/** Some systems have no program that lists devices. */
function describeFailure({ message }: Error): string {
    const program = /^spawn (\S+) ENOENT$/.exec(message)?.[1];
    return program ? `this computer lacks the program "${program}".` : message;
}

/** The path, and what is known of the device. */
export const describeSerialPort = ({ path, manufacturer, productId }: SerialPortInfo): string =>
    [path, manufacturer, productId].filter(Boolean).join(' - ');
