import type { IconDescription } from '../../ui/browser/icon/icon.tsx';

/** Something that a new project can begin with. */
export interface ProjectTypeEntry {
    /** Built-in types have fixed ids, template repositories their clone address, examples the address of their project file. */
    id: string;
    /** As users read it. */
    projectType?: string | undefined;
    image?: IconDescription | undefined;
    projectName: string;
    /** The name that a new project is proposed. */
    defaultProjectName?: string;
    description?: string | undefined;
    /** Of built-in types: the template file, or one for each LVGL version or commands protocol. */
    projectFileUrl?: string | Record<string, string>;
    /** Words separated by blanks. */
    keywords?: string | undefined;
    displayWidth?: number | undefined;
    displayHeight?: number | undefined;
    /** In Markdown. */
    targetPlatform?: string | undefined;
    targetPlatformLink?: string | undefined;
    repository?: string | undefined;
    qelProjectPath?: string;
    /** Where an example is listed, with "/" between folders. */
    folder?: string;
    resourceFiles?: readonly string[] | undefined;
    author?: string | undefined;
    authorLink?: string | undefined;
}
