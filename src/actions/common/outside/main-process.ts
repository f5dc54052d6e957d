import type { ServiceClient, ServiceContract } from '../../../platform/common/messages/contract.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';

/** The main process, as actions need it: files, programs and sockets are there. */
export interface MainProcess {
    client<Contract extends ServiceContract<any>>(contract: Contract): ServiceClient<Contract>;
    openStream(): ByteStream;
}

let connected: MainProcess | undefined;

/** Called by the page in which flows run. */
export function provideMainProcess(mainProcess: MainProcess): void {
    connected = mainProcess;
}

export function mainProcess(): MainProcess {
    if (!connected) throw new Error('Flows that run here can reach neither files nor networks');
    return connected;
}
