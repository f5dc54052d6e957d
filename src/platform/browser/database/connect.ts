import { setDatabaseBackend } from '../../common/database/database-backend.ts';
import { mainProcess } from '../messages/main-process.ts';
import { PageDatabase } from './page-database.ts';
import { PageNotifications } from './page-notifications.ts';

/** What the main process announces besides the tables, which are watched through their stores. */
export const notifications = new PageNotifications(mainProcess);

// Every page imports this module before it uses a store.
setDatabaseBackend(new PageDatabase(mainProcess, notifications));
