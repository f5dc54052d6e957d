/*
 * Starts searches on the store's current search and passes their events on to sections of the
 * output. The search by pattern and the search by object share one callback maker and differ in
 * the section they fill.
 */
import { MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { objectToString } from '../../../project/common/model/labels.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { SearchCallback } from '../../../project/common/search/current-search.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { EditorSession } from './editor-session.ts';
import { TABS } from './layout/tabs.ts';

/** Searches anew with what the Search panel says now. */
export function startSearch({ store, uiState }: EditorSession): void {
    const { replaceEnabled, searchParameters } = uiState;
    const { replace, ...parameters } = searchParameters;
    // The `replace` key is there only while replacing is enabled; otherwise the replace text stays
    // in the UI state and doesn't reach the search.
    store.currentSearch.startNewSearch({
        type: 'pattern',
        ...parameters,
        ...(replaceEnabled && { replace }),
        searchCallback: writeTo(store, Section.SEARCH)
    });
}

/** Lists every place that names the object, and shows the list. */
export function findAllReferences({ store, layoutModels }: EditorSession, object: QelObject): void {
    layoutModels.selectTab(layoutModels.root, TABS.REFERENCES);
    store.currentSearch.startNewSearch({ type: 'object', object, searchCallback: writeTo(store, Section.REFERENCES) });
}

/**
 * An event of type 'start' turns the loading mark on, and one that is neither 'start', 'clear' nor
 * 'value' turns it off. A value becomes a tree entry that keeps the found object beside its text.
 */
function writeTo({ outputSectionsStore: sections }: ProjectStore, section: Section): SearchCallback {
    return event => {
        if (event.type === 'clear') sections.clear(section);
        else if (event.type !== 'value') sections.setLoading(section, event.type === 'start');
        else sections.writeAsTree(section, MessageType.SEARCH_RESULT, objectToString(event.valueObject), event.valueObject);
    };
}
