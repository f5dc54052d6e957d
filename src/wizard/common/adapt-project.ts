import { guid } from '../../base/common/guid.ts';
import { isRecord } from '../../base/common/is-record.ts';
import type { ProjectOptions } from './new-projects-service.ts';
import { isForLvgl } from './template-files.ts';

type Json = Record<string, any>;

export interface Adaptation {
    /** The id of the built-in type; absent for examples. */
    type?: string;
    name: string;
    options?: ProjectOptions;
    /** As the project shall name it. */
    masterProject?: string;
}

/** Makes the text of a new project file out of its template, by what the user has chosen. */
export function adaptProject(project: unknown, { type, name, options, masterProject }: Adaptation): string {
    const general = isRecord(project) && isRecord(project.settings) && project.settings.general;
    if (!isRecord(general)) throw new Error('The file of the template holds no project');
    general.projectVersion = type === 'resource' ? options?.projectVersion : 'v3';
    if (masterProject !== undefined) general.masterProject = masterProject;
    if (isForLvgl(type)) general.lvglVersion = options?.lvglVersion;
    if (type === 'ZIDI') general.commandsProtocol = options?.commandsProtocol;
    if (type === 'applet') nameApplet(project as Json, name);
    if (type === 'resource') nameScript(project as Json, name);
    const text = JSON.stringify(project, undefined, 2);
    return type === 'ZIDI' ? fillPlaceholders(text, name) : text;
}

/** The widget on the start page that shows the project's name. */
const titleWidget = (project: Json): Json => (project.userPages ?? project.pages)?.[0]?.components?.[1]?.widgets?.[1] ?? {};

function nameApplet(project: Json, name: string): void {
    titleWidget(project).data = JSON.stringify(name);
}

function nameScript(project: Json, name: string): void {
    titleWidget(project).text = name;
    const { micropython } = project;
    if (typeof micropython?.code === 'string') micropython.code = micropython.code.replace('Scripts/resource.res', () => `Scripts/${name}.res`);
}

function fillPlaceholders(text: string, name: string): string {
    const values: Record<string, string> = {
        'zidi-name': name,
        'zidi-build-configuration': name,
        'zidi-extension-name': name,
        'zidi-guid': guid(),
        'zidi-sdl-friendly-name': ''
    };
    // Each stands inside a JSON text.
    return text.replace(/{{(zidi-[\w-]+)}}/g, (whole, key: string) => (key in values ? JSON.stringify(values[key]).slice(1, -1) : whole));
}
