/*
 * Adds the settings to the home pages and ties the theme command to the settings controller. Both
 * happen as the module loads, so importing it is enough.
 */
import { instrumentDatabases } from '../../../platform/browser/database/instrument-databases.ts';
import { isCompactDatabaseAdvisable } from '../../../platform/common/database/databases.ts';
import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { settingsController } from '../../../ui/browser/settings/settings-controller.ts';
import { registerHomePage } from '../home-pages.ts';
import { Settings } from './settings-page.tsx';

registerHomePage({
    id: 'settings',
    order: 60,
    label: 'Settings',
    tooltip: 'Global user settings',
    icon: 'material:settings',
    // Without an active database there is nothing to compact, so the page asks for no attention.
    needsAttention: () => {
        const { activeDatabase } = instrumentDatabases;
        return activeDatabase !== undefined && isCompactDatabaseAdvisable(activeDatabase);
    },
    render: () => <Settings />
});

onWindowCommand('switch-theme', () => settingsController.switchTheme(!settingsController.isDarkTheme));
