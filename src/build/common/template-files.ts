/*
 * Turns the file templates of a project into finished sources. findSectionNames collects which
 * sections the templates ask for, and fillTemplates puts the built text of those sections in place
 * of the placeholders. It is a generator that yields between its steps, so its caller decides when
 * work goes on, and the files come as its return value. A placeholder that can't be filled stays
 * in the text, and an error in the output section of the project's store tells why.
 */
import { MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { propertyNotSetMessage } from '../../project/common/messages/property-messages.ts';
import type { Project } from '../../project/common/project/project.ts';
import type { BuildFile } from '../../project/common/project/settings/build.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import type { BuiltConfiguration } from './build-configuration.ts';
import type { FileContent } from './build-folder.ts';
import { cleanupWithLastLineBreak } from './cleanup/cleanup-source-file.ts';

/** "//${brivon SECTION}", or with the name of a configuration behind it. */
const PLACEHOLDER = /\/\/\$\{brivon (\w*)\s*(\w*)\}/g;

/** In the name of a file, it stands for each configuration in turn. */
const CONFIGURATION = '<configuration>';

export interface GeneratedFile {
    path: string;
    content: FileContent;
}

/** What was built, by the names of the configurations. */
type BuiltSections = ReadonlyMap<string, Pick<BuiltConfiguration, 'sections'>>;

/** The sections that the templates of a project name. */
export function findSectionNames({ settings }: Project): ReadonlySet<string> {
    const names = new Set<string>();
    for (const file of settings.build.files)
        for (const [, name = ''] of (file.template ?? '').matchAll(PLACEHOLDER)) names.add(name);
    return names;
}

/** The project's own files, filled with what was built. */
export function* fillTemplates(project: Project, built: BuiltSections, selected: string): Generator<void, GeneratedFile[]> {
    const files: GeneratedFile[] = [];
    for (const file of project.settings.build.files) {
        // A file without a name is reported and skipped; the remaining files are still filled.
        if (!file.fileName) {
            getProjectStore(file).outputSectionsStore.getSection(Section.OUTPUT).messages.push(propertyNotSetMessage(file, 'fileName'));
            continue;
        }
        // With configurations A and B, "ui-<configuration>.c" gives ui-A.c and ui-B.c, and no file
        // at all when the project has no configurations. A plain "ui.c" is filled once, for the
        // selected one.
        const configurations = file.fileName.includes(CONFIGURATION) ? (project.settings.build.configurations ?? []).map(({ name }) => name) : [selected];
        for (const configuration of configurations) {
            const text = fillTemplate(file, built, configuration);
            yield;
            // A function as the replacement keeps a "$&" or "$1" in the name from being read as a
            // pattern.
            const path = file.fileName.replace(CONFIGURATION, () => configuration);
            files.push({ path, content: tidySource(project, path, text) });
            yield;
        }
    }
    return files;
}

function fillTemplate(file: BuildFile, built: BuiltSections, configuration: string): string {
    return (file.template ?? '').replace(PLACEHOLDER, (placeholder: string, name: string, other: string) => {
        // The second word is an empty string when the placeholder has none, hence || and not ??.
        // With one, that configuration is used whichever is being filled.
        const text = built.get(other || configuration)?.sections.get(name);
        // An empty section is a valid result and removes the placeholder; undefined alone means
        // that it is missing.
        if (text !== undefined) return text;
        const problem = built.has(other || configuration) ? `There is no section "${name}"` : `There is no configuration "${other || configuration}"`;
        getProjectStore(file).outputSectionsStore.write(Section.OUTPUT, MessageType.ERROR, `${problem}: ${placeholder}`, file);
        return placeholder;
    });
}

const CLEANED = /\.[ch]$/i;
const SOURCE = /\.(c|h|cpp|hpp|cc|cxx|hh|hxx)$/i;

function tidySource({ settings, projectTypeTraits: { hasFlowSupport } }: Project, path: string, text: string): string {
    if (!SOURCE.test(path)) return text;
    const [defines, undefines] = hasFlowSupport ? [['QEL_FOR_LVGL'], []] : [[], ['QEL_FOR_LVGL']];
    const includePrefixes = hasFlowSupport && settings.build.generateSourceCodeForQelFramework ? ['qel/'] : [];
    // These patterns have no g flag, so test() keeps no position between calls.
    const isCleaned = CLEANED.test(path) && !/(^|\/)qel-flow\.h$/i.test(path);
    const cleaned = isCleaned ? cleanupWithLastLineBreak(text, defines, undefines, includePrefixes) : text;
    // Both "\r\n" and a lone "\r" become "\n". Files that aren't sources returned above and keep
    // their line breaks.
    return cleaned.includes('\r') ? cleaned.replace(/\r\n?/g, '\n') : cleaned;
}
