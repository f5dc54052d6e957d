import { takenBy } from '../../build/common/assets/asset-lists.ts';
import { BuildException } from '../../build/common/build-exception.ts';
import { provideLiteSections } from '../../build/common/lite-sections.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { partsOf } from '../../project/common/project/project-parts.ts';
import type { Project } from '../../project/common/project/project.ts';
import { checkNames } from './c-code/names.ts';
import { SectionPrinter } from './c-code/sections.ts';
import { compileProgram, type Program } from './program/program.ts';

/** Everything that is wrong with the program is told, each at its place. Answers whether it can run. */
export function reportProblems({ project, problems }: Program): boolean {
    for (const { type, text, object } of problems.messages) project._store!.outputSectionsStore.write(Section.OUTPUT, type, text, object);
    return problems.messages.length === 0;
}

provideLiteSections((project: Project, configuration: string | undefined) => {
    const isUsed = takenBy(configuration);
    const program = compileProgram(project, { pages: project.userPages.filter(isUsed), actions: (partsOf(project).actions ?? []).filter(isUsed) });
    checkNames(program);
    if (!reportProblems(program)) throw new BuildException('Nothing is written: the code would not be what the project says');
    const printer = new SectionPrinter(program);
    return new Map([
        ['QEL_GUI_LITE_DECL', printer.buildDecl()],
        ['QEL_GUI_LITE_DEF', printer.buildDef()]
    ]);
});
