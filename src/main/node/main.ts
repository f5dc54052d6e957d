import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { serveFiles } from '../../platform/node/files/files.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { ApplicationServer } from '../../platform/node/server/application-server.ts';
import { Settings } from '../../platform/node/settings/settings.ts';
import { openUserDataFolder } from '../../platform/node/user-data.ts';

const folder = dirname(fileURLToPath(import.meta.url));
const pages = new Pages();
const settings = new Settings(openUserDataFolder());
settings.serve(pages);
serveFiles(pages);

const server = await ApplicationServer.listen({ pages, pagesFolder: join(folder, 'pages'), withPort: true });
console.log(`Open ${server.createEntrance()}`);
