import { provided } from '../../../base/common/provided.ts';
import type { ServiceClient, ServiceContract } from '../../../platform/common/messages/contract.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';

/** The main process, as actions need it: files, programs and sockets are there. */
export interface MainProcess {
    client<Contract extends ServiceContract<any>>(contract: Contract): ServiceClient<Contract>;
    openStream(): ByteStream;
}

/** Provided by the page in which flows run. */
export const [mainProcess, provideMainProcess] = provided<MainProcess>('Flows that run here can reach neither files nor networks');
