/*
 * Joins the instruments to the home window when it loads: their page, their creation dates from
 * the history, files dropped on an instrument's tab, and the command that adds an instrument. The
 * handlers ask for the active tab or the window's tabs only when they run.
 */
import { importDlog } from '../../../history/browser/files/import-dlog.ts';
import { InstrumentTab } from '../../../instrument-tab/browser/instrument-tab.tsx';
import { importScript } from '../../../instrument-tab/browser/scripts/import-script.ts';
import { showAddInstrumentDialog } from '../../../instrument/browser/add/add-instrument-dialog.tsx';
import { provideCreationDates } from '../../../instrument/browser/page/deleted-instruments.ts';
import { INSTRUMENT_ICON } from '../../../instrument/browser/page/instrument-card.tsx';
import { Instruments } from '../../../instrument/browser/page/instruments-page.tsx';
import { defaultInstrumentsStore } from '../../../instrument/browser/page/instruments-store.ts';
import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { registerFileDrop } from '../../../ui/browser/file-drop/file-drop.ts';
import { getTabs } from '../../../ui/browser/tabs/window-tabs.ts';
import { registerHomePage } from '../home-pages.ts';
import { readCreationDate } from './read-creation-date.ts';

provideCreationDates(readCreationDate);

registerHomePage({
    id: 'instruments',
    order: 40,
    label: 'Instruments',
    tooltip: 'Instruments manager',
    icon: INSTRUMENT_ICON,
    render: () => <Instruments store={defaultInstrumentsStore} size="M" />
});

registerFileDrop(async (path, { activeTab }) => {
    // The imports need the editor of an instrument, which no other kind of tab offers here.
    if (!(activeTab instanceof InstrumentTab)) return false;
    // The file is tried as a script first; importDlog gets it only if importScript didn't take it,
    // so it isn't imported twice.
    return (await importScript(activeTab.editor, path)) || importDlog(activeTab.editor, path);
});

onWindowCommand('add-instrument', () =>
    showAddInstrumentDialog(id => {
        // Selected first, so that the page opens with the new instrument. 'instruments' is the id
        // of a page of the Home tab, for which main.tsx gives Tabs the select method of
        // homeTabStore.
        defaultInstrumentsStore.select(id);
        getTabs().openTabById('instruments', true);
    })
);
