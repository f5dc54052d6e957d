/*
 * Draws the page of projects that were opened before, or some first steps when there are none. One
 * store, made when the module loads, holds the selection, the search text and the order. The
 * header, the list and the side panel read it while they are drawn and change it through its
 * methods, and `observer` draws them again. Editing and running take the store's selected path and
 * go out as window commands. While the page is shown, it also fetches the code that editing or
 * making a project will need.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useEffect } from 'react';
import { loadProjectParts } from '../../../editor/browser/project-tab/project-editor-tab.tsx';
import { INSTRUMENT_ICON } from '../../../instrument/browser/page/instrument-card.tsx';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import type { RecentFile } from '../../../platform/common/settings/settings-service.ts';
import { ButtonAction, IconAction } from '../../../ui/browser/action/actions.tsx';
import { nothingCalled } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { draw } from '../../../ui/browser/icon/named-icons.tsx';
import { getProjectIcon } from '../../../ui/browser/icon/project-icons.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { homeTabStore } from '../home-tab/home-tab-store.ts';
import { describeFile, OpenProjectsStore } from './open-projects-store.ts';
import { loadWizard } from './new-projects.tsx';
import './projects-page.css';

/**
 * An A above a Z with an arrow down, for the order by name. The header shows the icon of the order
 * in force, and a click changes to the other one.
 */
const ALPHABETICAL_ICON = draw(<path d="M4 11 7 4l3 7M5 9h4M4.5 14H10l-5.5 6H10M16 5v14M12.5 15.5 16 19l3.5-3.5" />);
/**
 * A clock, for the order by last use.
 */
const RECENT_ICON = draw(
    <>
        <circle cx="12" cy="12" r="8.5" />
        <path d="M12 7v5l3.5 2" />
    </>
);

/**
 * It lives outside the components, so the selection and the search text are still there when the
 * page is left and drawn again. `Projects` and `ProjectInfo` share it without passing it on.
 */
const store = new OpenProjectsStore();

/** The window has started by then, in milliseconds. */
const SETTLED = 1000;

/** Whoever looks at projects will open or make one: the code for that is loaded while nothing else is to be done. */
function loadProjectsAhead(): () => void {
    // Stays 0 until the timer has fired. No idle callback has that number, so cancelling it early
    // does nothing.
    let idle = 0;
    // Two waits in a row: first a second for the window, then a moment when the browser is idle. A
    // failure is only logged, because nobody has asked for the code yet. `loadWizard` keeps the
    // module that it got, so a later call has it at once.
    const timer = setTimeout(() => (idle = requestIdleCallback(() => void Promise.all([loadProjectParts(), loadWizard()]).catch(console.warn))), SETTLED);
    return () => {
        // The page can be left in either wait, so both are ended here. A load that has already
        // begun runs on.
        clearTimeout(timer);
        cancelIdleCallback(idle);
    };
}

/** The projects that were opened before: edited again, run, or forgotten. */
export const Projects = observer(function Projects() {
    // Typing selects the first match in the store, so Enter in the search field opens that one
    // without a click in the list.
    const openSelected = (event: KeyboardEvent) => event.key === 'Enter' && store.editProject();
    useEffect(loadProjectsAhead, []);
    // This asks for the whole list, not for what the search leaves of it: a search without a match
    // keeps the page and its search field, and the list shows its own empty state. It has to stay
    // below the effect, since React needs the same hooks in each run.
    if (store.mru.length === 0) return <FirstSteps />;
    // The file path is the id of a row, so a click hands it straight to `select`. The marked row
    // is derived from the store as well, and so follows a selection that the search has made. The
    // actions of the menu and the double click name no project: they work on the selected path.
    return (
        <div className="projects-page">
            <header>
                <SearchInput searchText={store.searchText} onChange={event => store.search(event.currentTarget.value)} onKeyDown={openSelected} onClear={() => store.search('')} />
                <IconAction
                    icon={store.sortAlphabetically ? ALPHABETICAL_ICON : RECENT_ICON}
                    title={store.sortAlphabetically ? 'Sort alphabetically' : 'Show most recent first'}
                    onClick={() => store.toggleSort()}
                />
                <OpenProject className="button-primary" />
            </header>
            <div className="projects-page-body">
                <div className="projects-list">
                    <List
                        label="Recent projects"
                        empty={nothingCalled(store.searchText, () => store.search(''))}
                        nodes={store.shown.map(entry => ({ id: entry.filePath, entry, selected: entry.filePath === store.selectedPath, text: describeFile(entry.filePath).baseName }))}
                        renderNode={({ entry }) => <ProjectRow entry={entry} />}
                        selectNode={({ id }) => store.select(id)}
                        onDoubleClick={() => store.editProject()}
                        onContextMenu={({ entry }, event) =>
                            showContextMenu(event, [
                                { text: 'Edit Project', onClick: () => store.editProject() },
                                ...(entry.hasFlowSupport ? [{ text: 'Run Project', onClick: () => store.runProject() }] : []),
                                { text: 'Copy Project Path', onClick: () => store.copyProjectPath() },
                                { text: 'Remove From List', onClick: () => store.removeFromList() }
                            ])
                        }
                    />
                </div>
                <ProjectInfo />
            </div>
        </div>
    );
});

function ProjectRow({ entry: { filePath, projectType, hasFlowSupport } }: { entry: RecentFile }) {
    // For example, "/work/pump.qel-project" gives the bold name "pump", then ".qel-project" in
    // plain type, and the folder below. The whole path is in the tooltip.
    const { baseName, extension, dirName } = describeFile(filePath);
    return (
        <div className="projects-row" title={filePath}>
            {getProjectIcon(filePath, projectType, 32, hasFlowSupport)}
            <span>
                <strong>{baseName}</strong>
                {extension}
                <small>{dirName}</small>
            </span>
        </div>
    );
}

/**
 * Used twice: the header passes a class that makes it the primary button, the first steps leave it
 * plain. It only sends the command, and doesn't wait for a choice.
 */
const OpenProject = ({ className }: { className?: string }) => (
    <ButtonAction className={className} text="Open Project" title="Open a local Brivon Project" icon="material:folder_open" onClick={() => runWindowCommand({ window: 'choose-project' })} />
);

/**
 * Each `page` is the id of a home page, as given to `registerHomePage`: "examples" and "create"
 * are registered in new-projects.tsx. An id that is changed there has to be changed here too.
 */
const FIRST_STEPS = [
    { page: 'examples', icon: 'material:slideshow', title: 'Look at an example', text: 'Dashboards and device screens that run at once' },
    { page: 'instruments', icon: INSTRUMENT_ICON, title: 'Talk to an instrument', text: 'Connect it, send commands, keep all answers' },
    { page: 'create', icon: 'material:note_add', title: 'Begin a project', text: 'A dashboard, or a screen for your device' }
];

/** The first thing that a new user sees. */
const FirstSteps = () => (
    <div className="first-steps">
        <h1>What would you like to do?</h1>
        <div>
            {FIRST_STEPS.map(({ page, icon, title, text }) => (
                <button key={page} type="button" onClick={() => homeTabStore.select(page)}>
                    <Icon icon={icon} size={32} />
                    <strong>{title}</strong>
                    <span>{text}</span>
                </button>
            ))}
        </div>
        <p>
            You have a project already? <OpenProject />
        </p>
    </div>
);

/** What can be done with the selected project. */
export const ProjectInfo = observer(function ProjectInfo() {
    // Empty when nothing is selected, and also when the selected path is no longer in the list, as
    // after "Remove From List".
    if (!store.selectedMruItem) return <aside />;
    const action = (text: string, icon: string, onClick: () => void, className?: string) => (
        <ButtonAction text={text} title={text} icon={icon} onClick={onClick} className={className} />
    );
    // Whether "Run Project" is offered can change while the panel is open. At first the store
    // answers with what the recent list says; when the project has stayed selected for half a
    // second, its file is read, and that answer wins.
    return (
        <aside aria-label={describeFile(store.selectedMruItem.filePath).baseName}>
            {action('Edit Project', 'material:edit', () => store.editProject(), 'button-primary')}
            {store.hasFlowSupport && action('Run Project', 'material:play_arrow', () => store.runProject())}
            {action('Copy Project Path', 'material:content_copy', () => store.copyProjectPath())}
            {action('Remove From List', 'material:close', () => store.removeFromList(), 'button-danger')}
        </aside>
    );
});
