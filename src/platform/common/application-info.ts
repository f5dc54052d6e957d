import { defineMirror } from './messages/contract.ts';

/** What every page may say about the running application. */
export interface ApplicationInfo {
    version: string;
    userDataFolder: string;
    /** The user's own folder. */
    homeFolder: string;
    /** The separator of paths here: "/" or "\". */
    pathSeparator: string;
    platform: 'linux' | 'darwin' | 'win32';
    isDev: boolean;
}

export const applicationInfo = defineMirror<ApplicationInfo>('application', {
    version: '',
    userDataFolder: '',
    homeFolder: '',
    pathSeparator: '/',
    platform: 'linux',
    isDev: false
});
