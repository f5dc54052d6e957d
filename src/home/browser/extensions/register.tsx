/*
 * Joins the extensions to the home window when it loads. The catalog is read or loaded at once,
 * while the page, the layout and the import command are only handed over and run when they are
 * asked for.
 */
import { extensionsCatalog } from '../../../extensions/browser/extensions-catalog.ts';
import { provideExtensionsLayout } from '../../../extensions/browser/extensions-list.tsx';
import { ExtensionsManager } from '../../../extensions/browser/extensions-manager.tsx';
import { extensionsManagerStore } from '../../../extensions/browser/extensions-manager-store.ts';
import '../../../instrument/browser/extension-properties.tsx';
import { destroyExtensions } from '../../../platform/browser/extensions/extensions.ts';
import { shownInWindow } from '../../../platform/browser/messages/window-address.ts';
import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { homeLayoutModels } from '../home-tab/home-layout-models.ts';
import { registerHomePage } from '../home-pages.ts';

// A function rather than the model itself: homeLayoutModels can put another model in its place.
provideExtensionsLayout(() => homeLayoutModels.extensionManager);
// A window that shows one instrument leaves it to the others to look for a newer catalog.
if (shownInWindow) void extensionsCatalog.readCatalog();
else extensionsCatalog.load();
// This event comes also when the page is loaded again, not just when the window closes.
addEventListener('pagehide', destroyExtensions);
// The wizard's module is loaded with the first such command; later ones get the same module again.
onWindowCommand('importInstrumentDefinitionFile', async filePath =>
    (await import('../../../wizard/browser/import-instrument-definition.ts')).importInstrumentDefinition(filePath)
);

// With 50 it stands after the instruments, which have 40, whichever module loads first.
registerHomePage({
    id: 'extensions',
    order: 50,
    label: 'Extensions',
    tooltip: 'Extensions manager',
    icon: 'material:extension',
    needsAttention: () => extensionsManagerStore.newVersionsInAllSections.length > 0,
    render: () => <ExtensionsManager />
});
