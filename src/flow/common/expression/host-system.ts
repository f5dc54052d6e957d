export interface HostSystem {
    /** As Node names it: "linux", "darwin", "win32". */
    platform: string;
    /** As Node names it: "x64", "arm64". */
    architecture: string;
}

let hostSystem: HostSystem = { platform: 'linux', architecture: 'x64' };

export const getHostSystem = (): HostSystem => hostSystem;

/** Called once by a process or page that starts: shared code can't ask the computer itself. */
export function provideHostSystem(provided: HostSystem): void {
    hostSystem = provided;
}
