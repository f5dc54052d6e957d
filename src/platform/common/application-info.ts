import { defineMirror } from './messages/contract.ts';

/** Something that went differently at start than the user may expect. */
export interface StartNotice {
    kind: 'info' | 'warning' | 'error';
    text: string;
}

/** What every page may say about the running application. */
export interface ApplicationInfo {
    version: string;
    userDataFolder: string;
    /** The separator of paths here: "/" or "\". */
    pathSeparator: string;
    platform: 'linux' | 'darwin' | 'win32';
    isDev: boolean;
    startNotices: readonly StartNotice[];
}

export const applicationInfo = defineMirror<ApplicationInfo>('application', {
    version: '',
    userDataFolder: '',
    pathSeparator: '/',
    platform: 'linux',
    isDev: false,
    startNotices: []
});
