/*
 * Runs one project command, picked by name from the lists of the areas. Its result becomes the
 * exit code; an error that it throws gives 1, and an unknown name or a wrong number of arguments
 * prints all commands and gives 2.
 */
import { buildCommands } from '../../build/node/cli.ts';
import { helpTextCommands } from '../../documentation/node/cli.ts';
import { flowCommands } from '../../flow/node/cli.ts';
import { type ProjectCommand, projectCommands } from '../../project/node/cli.ts';
import './project-parts.ts';

/** What `npm run project` can do; the areas bring their commands. */
const commands: ProjectCommand[] = [...projectCommands, ...flowCommands, ...buildCommands, ...helpTextCommands];

const [name, ...args] = process.argv.slice(2);
const command = commands.find(command => command.name === name);
/**
 * With the parameters "folder [target]", two are known and one is required, so one or two
 * arguments are accepted.
 */
const parameters = command?.parameters.split(' ') ?? [];
const required = parameters.filter(parameter => !parameter.startsWith('['));
if (command && args.length >= required.length && args.length <= parameters.length) {
    try {
        process.exitCode = await command.run(...args);
    } catch (error) {
        console.error(error instanceof Error ? error.message : error);
        process.exitCode = 1;
    }
} else {
    console.error(commands.map(({ name, parameters, description }) => `npm run project -- ${name} ${parameters}\n    ${description}`).join('\n'));
    process.exitCode = 2;
}
