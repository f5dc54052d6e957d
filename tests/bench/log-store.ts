/*
 * Describes a log table twice, as SQL and as a store whose properties must keep to the columns of
 * that SQL, and makes the rows to fill it with. Two events let a page be told to write and let it
 * report back.
 */
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import { types } from '../../src/platform/common/database/property-types.ts';
import { createStore } from '../../src/platform/common/database/store.ts';
import { defineEvent } from '../../src/platform/common/messages/contract.ts';

/** A table like the one that holds what instruments say. */
export const CREATE_LOG = `
    CREATE TABLE log(id INTEGER PRIMARY KEY NOT NULL, date INTEGER NOT NULL, sid INTEGER, oid INTEGER, type TEXT NOT NULL,
        message TEXT NOT NULL, data BLOB, deleted INTEGER NOT NULL, temporary INTEGER NOT NULL);
    CREATE INDEX logByDate ON log(date);`;

export const logStore = createStore({
    storeName: 'log',
    versions: [CREATE_LOG],
    properties: {
        id: types.id,
        date: types.date,
        sid: types.foreign,
        oid: types.foreign,
        type: types.string,
        message: types.string,
        data: types.lazy(types.any),
        deleted: types.boolean,
        temporary: types.boolean
    },
    belongsTo: { owner: instrumentStore, rows: 'oid = ?' }
});

/** The page shall write all rows. */
export const fillEvent = defineEvent('bench/fill');

/** The page watches, or has received all rows. */
export const arrivedEvent = defineEvent('bench/arrived');

export const ROWS = 10_000;

/**
 * The dates lie one millisecond apart from a fixed start, so they are distinct and rise with the
 * index. Row 12 gets the message +3.30012E+00.
 */
export const createRecords = () =>
    Array.from({ length: ROWS }, (_, i) => ({ date: new Date(1.7e12 + i), oid: '12', type: 'instrument/answer', message: `+3.300${i}E+00` }));
