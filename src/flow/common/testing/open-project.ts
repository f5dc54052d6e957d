/*
 * Lets a test build a project from a small JSON object and read back the messages that the project
 * gathers. Opening makes a new store for each project and puts the loaded project into it. The two
 * readers are handed only the project and find that store again through it, so nothing is shared
 * here between projects.
 */
import { backgroundCheck } from '../../../project/common/checks/background-check.ts';
import { eachMessage, type Message } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import '../register-flow-language.ts';

/**
 * Whatever isn't named here passes through the index signature and becomes a top-level part of the
 * project.
 */
export interface ProjectJson {
    projectType?: string;
    flowSupport?: boolean;
    general?: object;
    build?: object;
    globalVariables?: object[];
    structures?: object[];
    enums?: object[];
    [part: string]: unknown;
}

/** A project in an editor of its own, made of what a test cares about. */
export function openProject(json: ProjectJson): Project {
    // Named keys are sorted into `settings` and `variables`, and the rest is spread last. So `{
    // flowSupport: true, userPages: [] }` gives a dashboard project with `userPages` beside its
    // settings, while a `settings` key would replace the whole block built here. Likewise a
    // `projectType` inside `general` wins over the outer one.
    const { projectType = 'dashboard', flowSupport, general, build, globalVariables = [], structures = [], enums = [], ...parts } = json;
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, {
        settings: { general: { projectType, flowSupport, ...general }, build: build ?? {} },
        variables: { globalVariables, structures, enums },
        ...parts
    });
    store.setProject(project, undefined);
    return project;
}

/** What stands in the Output section, such as all that a build has told. */
export const getOutput = (project: Project): Message[] => [...eachMessage(getProjectStore(project).outputSectionsStore.getSection(Section.OUTPUT).messages.messages)];

/** What a check of the whole project reports. */
export async function checkProject(project: Project): Promise<string[]> {
    const store = getProjectStore(project);
    // The section is read only after this has completed; without the wait, messages of the check
    // could be missing.
    await backgroundCheck(store);
    const { messages } = store.outputSectionsStore.getSection(Section.CHECKS);
    return [...eachMessage(messages.messages)].map(({ text }) => text);
}
