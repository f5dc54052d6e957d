import Database from 'better-sqlite3';
import { describeOpenError } from './database-errors.ts';
import { checkFile } from './foreign-files.ts';

interface FileUse extends Pick<Database.Options, 'readonly' | 'timeout'> {
    /** What errors call the file. */
    name?: string;
}

/** Works on a database file, which anybody may have made, through a connection of its own. */
export function withDatabaseFile<Result>(path: string, { name = path, ...options }: FileUse, work: (file: Database.Database) => Result): Result {
    try {
        checkFile(path);
        const file = new Database(path, { ...options, fileMustExist: true });
        try {
            return work(file);
        } finally {
            file.close();
        }
    } catch (error) {
        throw describeOpenError(name, error);
    }
}
