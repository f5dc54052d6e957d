import type { Project } from '../../../project/common/project/project.ts';
import { isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import type { BuildOption } from '../assets/asset-lists.ts';
import { UsedParts } from '../assets/used-parts.ts';
import type { BuiltConfiguration } from '../build-configuration.ts';
import { BuildException } from '../build-exception.ts';
import { buildScpiCommandsDecl } from '../code/scpi-commands.ts';
import { buildVersion1 } from './version1/sections.ts';
import { buildVersion2 } from './version2/sections.ts';

/** For devices that were made when projects had the versions 1 and 2. */
export const isOfOldVersion = (project: Project): boolean => !isV3OrNewerProject(project);

/** Builds a configuration in the form that such devices read. */
export function* buildOldVersion(project: Project, option: BuildOption, configuration: string | undefined, names: ReadonlySet<string>): Generator<void, BuiltConfiguration> {
    const { settings, scpi, projectTypeTraits } = project;
    const isFirst = settings.general.projectVersion === 'v1';
    if (!projectTypeTraits.isFirmware || projectTypeTraits.hasFlowSupport)
        throw new BuildException(`Version ${isFirst ? 1 : 2} is for QEL-GUI projects without flows. This one needs version 3`, settings.general);
    const built = isFirst ? { sections: yield* buildVersion1(project, option, names) } : yield* buildVersion2(project, option, configuration, names);
    if (scpi && names.has('SCPI_COMMANDS_DECL')) built.sections.set('SCPI_COMMANDS_DECL', buildScpiCommandsDecl(project));
    return { ...built, usedParts: new UsedParts() };
}
