/*
 * Adds the scripts page to an instrument's tab: pagesOf builds it from an appStore, which its
 * editor and its toolbar buttons then share.
 */
import { PAGE_IDS } from '../navigation/navigation-store.ts';
import { registerInstrumentPages } from '../navigation/pages.ts';
import { ScriptsEditor, ScriptsTools } from './scripts-page.tsx';

registerInstrumentPages({
    order: 50,
    pagesOf: appStore => [
        {
            id: PAGE_IDS.scripts,
            icon: 'material:code',
            title: 'Scripts',
            renderContent: () => <ScriptsEditor appStore={appStore} />,
            renderToolbarButtons: () => <ScriptsTools appStore={appStore} />
        }
    ]
});
