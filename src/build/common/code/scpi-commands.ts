import { escapeCString } from '../../../base/common/c-strings.ts';
import { camelize } from '../../../base/common/text.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { TAB } from './code-text.ts';

/** A macro that lists all commands, each with the function that the firmware has for it. */
export function buildScpiCommandsDecl(project: Project): string {
    const commands = project.scpi?.subsystems.flatMap(({ commands }) => commands) ?? [];
    const entries = commands.map(({ name }) => {
        const text = name.replace(/\[<n>\]|<n>/g, '#');
        return `${TAB}SCPI_COMMAND(${escapeCString(text)}, ${nameHandler(text)})`;
    });
    return `#define SCPI_COMMANDS \\\n${entries.join(' \\\n')}`;
}

/** "SYST:CPU:FIRM?" is answered by "scpi_cmd_systCpuFirmQ". */
function nameHandler(command: string): string {
    const words = command.replaceAll('*', 'core_').replaceAll(':', '_').replace(/[[\]#]/g, '').replace('?', '_Q');
    return `scpi_cmd_${camelize(words.toLowerCase()).replace(/[^A-Za-z0-9_]/g, '')}`;
}
