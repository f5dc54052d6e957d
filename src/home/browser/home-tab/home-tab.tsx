/*
 * Draws the Home tab: buttons for the registered pages, the selected page and a line about the
 * user's data. A click goes to homeTabStore.select, which changes the observed id, and Home then
 * draws the page that activePage finds. Pages registered later appear in the same way, because
 * homePages is observable. When the application closes, the tab stores the layouts of its pages.
 */
import { observer } from 'mobx-react-lite';
import { isCompactDatabaseAdvisable } from '../../../platform/common/database/databases.ts';
import { instrumentDatabases } from '../../../platform/browser/database/instrument-databases.ts';
import { mirror } from '../../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../../platform/common/application-info.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { BaseTab } from '../../../ui/browser/tabs/base-tab.ts';
import { ContentView } from '../content-view.tsx';
import { homePages } from '../home-pages.ts';
import { homeLayoutModels } from './home-layout-models.ts';
import { homeTabStore } from './home-tab-store.ts';
import './home-tab.css';

const info = mirror(applicationInfo);

/** The pages of the Home tab: a row of them above the selected one. */
const Home = observer(function Home() {
    // Read once, so that the marked button and the page below agree. If the remembered page isn't
    // registered, this is the first one; it is undefined only while there are no pages.
    const selected = homeTabStore.activePage;
    // The page's id is the key of ContentView, so another page gets a new one: an error caught on
    // one page doesn't stay on the screen for the next. The attention mark is told twice, by the
    // icon and in words for screen readers.
    return (
        <div className="home">
            <nav className="home-pages" aria-label="Home">
                {homePages.map(page => (
                    <button
                        key={page.id}
                        type="button"
                        title={page.tooltip}
                        aria-current={page === selected ? 'page' : undefined}
                        aria-description={page.needsAttention?.() ? 'Needs your attention' : undefined}
                        onClick={() => homeTabStore.select(page.id)}
                    >
                        <Icon icon={page.icon} size={18} attention={page.needsAttention?.()} />
                        <span>{page.label}</span>
                    </button>
                ))}
            </nav>
            <div className="home-page">{selected && <ContentView key={selected.id} title={selected.label} content={selected} />}</div>
            <StatusLine />
        </div>
    );
});

/** Where the user's data is, at a glance. */
const StatusLine = observer(function StatusLine() {
    // Without an active database, the advice to compact is left out and the path stands alone.
    const { activeDatabase, activeDatabasePath } = instrumentDatabases;
    return (
        <footer className="home-status">
            <span>Brivon {info.version}</span>
            <span title="The folder of your settings, extensions and databases">{info.userDataFolder}</span>
            <span title="The database in use">
                {activeDatabasePath}
                {activeDatabase && isCompactDatabaseAdvisable(activeDatabase) && ' (compacting advised)'}
            </span>
        </footer>
    );
});

export class HomeTab extends BaseTab {
    /**
     * Other modules rely on this id: WorkSession looks at the active page only for 'home', and
     * main.tsx chooses another page when the window hung with this tab.
     */
    readonly id = 'home';
    readonly title = 'Home';
    readonly dragDisabled = true;

    override get icon() {
        return 'material:home';
    }

    render() {
        return <Home />;
    }

    /**
     * It never objects to closing, and uses the question as the moment to save. A tab of the
     * user's own browser isn't asked; there main.tsx saves the same layouts on pagehide.
     */
    async beforeAppClose(): Promise<boolean> {
        homeLayoutModels.saveToLocalStorage();
        return true;
    }
}
