import { provided } from '../../../base/common/provided.ts';

/** The kind of agreement that a dashboard may run. */
export const DASHBOARD = 'dashboard';

/** The kind that says that the user has made a project, changed it or let it run where he edits it. */
export const OWN_PROJECT = 'own project';

/** What the user has agreed to, as far as the document asks for it. Files are known by the digests of their contents. */
export interface Agreements {
    /** Of dashboards that may run. */
    has(digest: string): Promise<boolean>;
    add(digest: string): Promise<void>;
    /** What the user has agreed to for the first content holds for the second one too. */
    follow(before: string, after: string): Promise<void>;
    /** Whether a project that is edited is the user's own. Absent where whatever is built is taken for that, as on the command line. */
    isOwn?(digest: string, path: string): Promise<boolean>;
    keepOwn?(digest: string): Promise<void>;
    /** What only this user's applications know: the mark of what they have written. Absent where nothing runs unasked. */
    getSecret?(): Promise<string>;
}

export const [agreements, provideAgreements] = provided<Agreements>({ has: async () => false, add: async () => {}, follow: async () => {} });

export const getSecret = async (): Promise<string | undefined> => agreements().getSecret?.();
