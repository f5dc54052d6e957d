/*
 * Registers the page for lists when it is loaded, with its content and toolbar buttons bound to
 * the store of the instrument that is asked about.
 */
import { PAGE_IDS } from '../navigation/navigation-store.ts';
import { registerInstrumentPages } from '../navigation/pages.ts';
import { ListsButtons, ListsEditor } from './lists-page.tsx';

registerInstrumentPages({
    order: 70,
    // An instrument without `listsProperty` gets an empty array and so no such page.
    pagesOf: appStore =>
        appStore.instrument.listsProperty
            ? [
                  {
                      id: PAGE_IDS.lists,
                      icon: 'material:timeline',
                      title: 'Lists',
                      renderContent: () => <ListsEditor appStore={appStore} />,
                      renderToolbarButtons: () => <ListsButtons appStore={appStore} />
                  }
              ]
            : []
});
