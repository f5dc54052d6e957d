import { makeObservable, observableRef, runInAction } from 'mobx';
import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../../platform/common/application-info.ts';
import { connectionService, type SerialPortInfo } from '../../common/connection-service.ts';

const service = mainProcess.client(connectionService);

/** The serial ports of the computer. All forms of the window share one list. */
class SerialPorts {
    /** Undefined until they were listed. */
    ports: readonly SerialPortInfo[] | undefined = undefined;
    #wasAsked = false;

    constructor() {
        makeObservable(this, { ports: observableRef });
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
            runInAction(() => (this.ports = ports));
        } catch (error) {
            console.error('The serial ports could not be listed:', error);
        }
    };
}

export const serialPorts = new SerialPorts();

/** The path, and what is known of the device. */
export const describeSerialPort = ({ path, manufacturer, productId }: SerialPortInfo): string =>
    [path, manufacturer, productId].filter(Boolean).join(' - ');
