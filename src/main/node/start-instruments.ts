/*
 * Connects pages to the history, the notebooks and the instruments of one database. The activity
 * log that the history brings is shared by history files, notebooks and connections, which is why
 * the history starts first and its log finishes last. The caller gets a single `close` and must
 * await it before closing the database.
 */
import { serveHistoryFiles } from '../../history/node/serve-history-files.ts';
import { servePlotter } from '../../history/node/serve-plotter.ts';
import { serveHistory } from '../../history/node/serve-history.ts';
import type { TransportFactories } from '../../instrument/node/connection/transport.ts';
import { InstrumentConnections } from '../../instrument/node/instrument-connections.ts';
import { serveRunningScripts } from '../../instrument/node/serve-running-scripts.ts';
import { TRANSPORTS } from '../../instrument/node/transports/transports.ts';
import { WebSimulatorInterface } from '../../instrument/node/transports/web-simulator/web-simulator-interface.ts';
import type { WebSimulators } from '../../instrument/node/transports/web-simulator/web-simulators.ts';
import '../../instrument-lists/common/lists-store.ts';
import { serveNotebooks } from '../../notebooks/node/serve-notebooks.ts';
import { serveDownloads } from '../../zarbo/node/serve-downloads.ts';
import type { SettingsState } from '../../platform/common/settings/settings-service.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { ExtensionsRegistry } from '../../platform/node/extensions/extensions-registry.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import type { ApplicationServer } from '../../platform/node/server/application-server.ts';

interface Surroundings {
    pages: Pages;
    server: ApplicationServer;
    database: ApplicationDatabase;
    extensions: ExtensionsRegistry;
    settings: MirrorSource<SettingsState>;
    simulators: WebSimulators;
}

/** Lets pages read and write the history and notebooks, and talk to instruments, which is recorded there. */
export function startInstruments({ pages, server, database, extensions, settings, simulators }: Surroundings): { close(): Promise<void> } {
    const history = serveHistory({ pages, routes: server.routes, database });
    servePlotter(pages, database);
    const closeFiles = serveHistoryFiles(pages, history.activityLog);
    // The name is looked up when it is needed, as an extension may be installed or removed later.
    // Without the extension it is `undefined`.
    serveNotebooks({ pages, database, activityLog: history.activityLog, findExtensionName: id => extensions.get(id)?.name });
    serveRunningScripts(pages);
    // Passed as a function, so that a changed setting counts without a restart.
    serveDownloads(pages, () => settings.state.zarboDownloads);
    // The web simulator needs the `simulators` of this start, which a fixed table can't hold. So
    // it is added to a copy, and `TRANSPORTS` stays as it is.
    const transports: TransportFactories = { ...TRANSPORTS, 'web-simulator': host => new WebSimulatorInterface(host, simulators) };
    const connections = new InstrumentConnections({ pages, database, activityLog: history.activityLog, transports });
    return {
        close: async () => {
            // Connections finish while the log and the history are still open, since their last
            // entries go there. Only then is everything closed, and the log gets time to finish
            // what it has begun.
            await connections.finish();
            connections.close();
            closeFiles();
            history.close();
            await history.activityLog.finish();
        }
    };
}
