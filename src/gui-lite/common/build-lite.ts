/*
 * Turns a lite project into the two C sections of its build, declarations and definitions. Pages
 * and actions are first filtered by the build configuration, then compiled into a program that
 * both sections are printed from.
 */
import { takenBy } from '../../build/common/assets/asset-lists.ts';
import { BuildException } from '../../build/common/build-exception.ts';
import type { BuildLiteSections } from '../../build/common/lite-sections.ts';
import { partsOf } from '../../project/common/project/project-parts.ts';
import { checkNames } from './c-code/names.ts';
import { SectionPrinter } from './c-code/sections.ts';
import { compileProgram, reportProblems } from './program/program.ts';

export const buildLiteSections: BuildLiteSections = (project, configuration) => {
    const isUsed = takenBy(configuration);
    const program = compileProgram(project, { pages: project.userPages.filter(isUsed), actions: (partsOf(project).actions ?? []).filter(isUsed) });
    // Adds its findings to the program's problems, so it must run before they are reported and
    // decide whether anything is printed.
    checkNames(program);
    if (!reportProblems(program)) throw new BuildException('Nothing is written: the code would not be what the project says');
    const printer = new SectionPrinter(program);
    return new Map([
        ['QEL_GUI_LITE_DECL', printer.buildDecl()],
        ['QEL_GUI_LITE_DEF', printer.buildDef()]
    ]);
};
