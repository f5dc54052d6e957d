import { autorun } from 'mobx';
import '../../src/platform/browser/database/connect.ts';
import { mainProcess } from '../../src/platform/browser/messages/main-process.ts';
import { createStoreObjectsCollection } from '../../src/platform/common/database/objects-collection.ts';
import { arrivedEvent, logStore } from './log-store.ts';

// The page of the database figures: it watches the log and tells how many rows have reached its collection.
const log = createStoreObjectsCollection();
await logStore.watch(log).ready;
autorun(() => mainProcess.emit(arrivedEvent, log.objects.size));
