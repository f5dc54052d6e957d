import { type DatabaseInfo, databasesMirror, databasesService } from '../../common/database/databases.ts';
import { mainProcess, mirror } from '../messages/main-process.ts';

const state = mirror(databasesMirror);

/** The known database files as every window sees them. Changes are asked of the main process, which tells all windows. */
export const instrumentDatabases = {
    ...mainProcess.client(databasesService),

    get databases(): readonly DatabaseInfo[] {
        return state.databases;
    },

    /** The file that is open in this run; another active one takes effect at the next start. */
    get activeDatabasePath(): string {
        return state.activeDatabasePath;
    },

    get activeDatabase(): DatabaseInfo | undefined {
        return state.databases.find(database => database.isActive);
    },

    getDatabaseByFilePath(path: string): DatabaseInfo | undefined {
        return state.databases.find(database => database.filePath === path);
    }
};
