import { provided } from '../../../base/common/provided.ts';

export interface HostSystem {
    /** As Node names it: "linux", "darwin", "win32". */
    platform: string;
    /** As Node names it: "x64", "arm64". */
    architecture: string;
}

/** Provided by a process or page that starts: shared code can't ask the computer itself. */
export const [getHostSystem, provideHostSystem] = provided<HostSystem>({ platform: 'linux', architecture: 'x64' });
