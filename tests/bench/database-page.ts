import { autorun } from 'mobx';
import '../../src/platform/browser/database/connect.ts';
import { mainProcess } from '../../src/platform/browser/messages/main-process.ts';
import { createStoreObjectsCollection } from '../../src/platform/common/database/objects-collection.ts';
import { transaction } from '../../src/platform/common/database/transaction.ts';
import { arrivedEvent, createRecords, fillEvent, logStore, ROWS } from './log-store.ts';

// The page of the database figures: it watches the log, tells when all rows are in its collection, and starts anew.
const log = createStoreObjectsCollection();
const records = createRecords();
await logStore.watch(log).ready;
mainProcess.on(fillEvent, () => void transaction('Fill', writer => writer.createAll(logStore, records)));
mainProcess.emit(arrivedEvent, null);
autorun(() => {
    if (log.objects.size < ROWS) return;
    mainProcess.emit(arrivedEvent, null);
    log.objects.clear();
});
