import { rawFileAddress } from './sources.ts';

/** An example as catalogs describe it. */
export interface ExampleEntry {
    /** The web address of the repository that holds it. Absent for what comes with the application. */
    repository?: string;
    /** The project file in the repository, or in the folder of the shipped examples. */
    qelProjectPath: string;
    /** Where the wizard lists it, with "/" between folders. */
    folder: string;
    /** A key of `PROJECT_TYPE_NAMES`. */
    projectType: string;
    projectName: string;
    description?: string;
    image?: string;
    keywords?: string;
    displayWidth?: number;
    displayHeight?: number;
    /** In Markdown. */
    targetPlatform?: string;
    targetPlatformLink?: string;
    /** Further files, relative to the folder of the project file. */
    resourceFiles?: string[];
    author?: string;
    authorLink?: string;
    minBrivonVersion?: string;
}

/** Where pages get the whole catalog, a list of `ExampleEntry`. */
export const EXAMPLES_ADDRESS = '/wizard/examples/';

/** Where the project file of an example is read; it also tells examples apart. */
export const downloadAddress = ({ repository, qelProjectPath }: ExampleEntry): string =>
    repository ? rawFileAddress(repository, qelProjectPath) : qelProjectPath;
