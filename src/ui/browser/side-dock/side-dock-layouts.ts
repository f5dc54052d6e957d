/*
 * Builds the default layouts of the side docks as plain JSON for flexlayout-react, from a set of
 * shared tabs and three small helpers. The variants of a dock differ in the tabs they offer:
 * historyViewModel1 has all five history tabs, while historyViewModel2 does without the sessions.
 * The keys are also the field names in LayoutModels, so the two must be changed together. A change
 * to a shared tab alters every layout that holds it, and each of those needs a higher version.
 */
import type { IJsonModel } from 'flexlayout-react';
import { GLOBAL_OPTIONS } from '../docking/abstract-layout-models.ts';
import { fixedTabSet, type LayoutChild, tab, type Tab } from '../docking/layout-parts.ts';

/**
 * Ids are compared exactly, so this one is not the same as the title "Sessions".
 */
export const HISTORY_VIEW_SESSIONS_TAB_ID = 'sessions';

/**
 * The title comes first, then the id by which a tab is found and selected. One object stands in
 * several layouts, so nothing may write to it.
 */
export const HISTORY_VIEW_SEARCH_RESULTS = tab('Search results', 'SearchResults', 'SearchResults');
export const HISTORY_VIEW_CALENDAR = tab('Calendar', 'Calendar', 'Calendar');
export const HISTORY_VIEW_SESSIONS = tab('Sessions', HISTORY_VIEW_SESSIONS_TAB_ID, 'Sessions');
export const HISTORY_VIEW_FILTERS = tab('Filters', 'Filters', 'Filters');
export const HISTORY_VIEW_SCRAPBOOK = tab('Scrapbook', 'Scrapbook', 'Scrapbook');
/**
 * Options and Help are in all four chart layouts, Rulers in the first two, and Bookmarks in the
 * first and third.
 */
export const CHARTS_VIEW_OPTIONS = tab('View Options', 'ViewOptions', 'ViewOptions');
export const CHARTS_VIEW_RULERS = tab('Rulers', 'Rulers', 'Rulers');
export const CHARTS_VIEW_BOOKMARKS = tab('Bookmarks', 'Bookmarks', 'Bookmarks');
export const CHARTS_VIEW_HELP = tab('Help', 'Help', 'Help');
/**
 * Gets a tab set of its own, and only in the two layouts with rulers.
 */
export const CHARTS_VIEW_MEASUREMENTS = tab('Measurements', 'Measurements', 'Measurements');

/**
 * No selection is given, so the first tab is the one shown at the start: the order of the
 * arguments matters.
 */
const tabSet = (...children: Tab[]): LayoutChild => ({ type: 'tabset', children });

const layout = (...children: LayoutChild[]): IJsonModel => ({ global: GLOBAL_OPTIONS, borders: [], layout: { type: 'row', children } });

/**
 * FlexLayout changes direction with each nested row. The extra row therefore sets its children
 * across the direction they would have directly in layout, as the two parts of the scrapbook do.
 */
const stacked = (...children: LayoutChild[]): IJsonModel => layout({ type: 'row', children });

/** The default layouts by name. Raise a version when its layout changes; what users have saved of it is discarded then. */
export const SIDE_DOCK_LAYOUTS = {
    historyViewModel1: {
        version: 1,
        json: layout(tabSet(HISTORY_VIEW_SEARCH_RESULTS, HISTORY_VIEW_CALENDAR, HISTORY_VIEW_SESSIONS, HISTORY_VIEW_FILTERS, HISTORY_VIEW_SCRAPBOOK))
    },
    historyViewModel2: {
        version: 1,
        json: layout(tabSet(HISTORY_VIEW_SEARCH_RESULTS, HISTORY_VIEW_CALENDAR, HISTORY_VIEW_FILTERS, HISTORY_VIEW_SCRAPBOOK))
    },
    historyViewModel3: {
        version: 1,
        json: layout(tabSet(HISTORY_VIEW_CALENDAR, HISTORY_VIEW_SESSIONS, HISTORY_VIEW_FILTERS, HISTORY_VIEW_SCRAPBOOK))
    },
    historyViewModel4: { version: 1, json: layout(tabSet(HISTORY_VIEW_CALENDAR, HISTORY_VIEW_FILTERS, HISTORY_VIEW_SCRAPBOOK)) },
    deletedHistoryViewModel1: { version: 1, json: layout(tabSet(HISTORY_VIEW_SEARCH_RESULTS, HISTORY_VIEW_CALENDAR)) },
    deletedHistoryViewModel2: { version: 1, json: layout(tabSet(HISTORY_VIEW_CALENDAR)) },
    chartsViewModel1: {
        version: 1,
        json: stacked(tabSet(CHARTS_VIEW_OPTIONS, CHARTS_VIEW_RULERS, CHARTS_VIEW_BOOKMARKS, CHARTS_VIEW_HELP), tabSet(CHARTS_VIEW_MEASUREMENTS))
    },
    chartsViewModel2: {
        version: 1,
        json: stacked(tabSet(CHARTS_VIEW_OPTIONS, CHARTS_VIEW_RULERS, CHARTS_VIEW_HELP), tabSet(CHARTS_VIEW_MEASUREMENTS))
    },
    chartsViewModel3: { version: 1, json: layout(tabSet(CHARTS_VIEW_OPTIONS, CHARTS_VIEW_BOOKMARKS, CHARTS_VIEW_HELP)) },
    chartsViewModel4: { version: 1, json: layout(tabSet(CHARTS_VIEW_OPTIONS, CHARTS_VIEW_HELP)) },
    scrapbook: {
        version: 1,
        json: layout(
            fixedTabSet(33, tab('Items', undefined, 'items')),
            fixedTabSet(67, tab('Selected Item Info', undefined, 'item-details'))
        )
    }
} satisfies Record<string, { version: number; json: IJsonModel }>;
