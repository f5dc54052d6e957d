import { checkProject, openProject } from '../../../flow/common/testing/open-project.ts';
import type { Component } from '../components/component.ts';
import './test-components.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** A line from its ends: "a.out -> b.in"; without names it leads from "@seqout" to "@seqin". */
export function line(text: string, number = 0) {
    const [[source, output = '@seqout'], [target, input = '@seqin']] = text.split(' -> ').map(end => end.split('.')) as [string[], string[]];
    return { objID: `line-${number}-${text}`, source, output, target, input };
}

/** A project with one page, in an editor of its own. Components are found by their ids. */
export function openPage({ lines = [], ...page }: { lines?: string[]; [key: string]: unknown }, project: Parameters<typeof openProject>[0] = {}) {
    const opened = openProject({
        userPages: [{ objID: 'page', name: 'Main', left: 0, top: 0, width: 400, height: 300, connectionLines: lines.map(line), ...page }],
        ...project
    });
    const store = getProjectStore(opened);
    return {
        project: opened,
        store,
        page: opened.userPages[0]!,
        find: <T extends Component = Component>(id: string) => opened._objectsMap.get(id) as T,
        /** The lines of the page as they can be given to it. */
        lines: () =>
            opened.userPages[0]!.connectionLines.map(({ source, output, target, input }) => `${source}.${output} -> ${target}.${input}`),
        check: () => checkProject(opened)
    };
}
