/*
 * Shows the properties of what is selected and keeps up with quick changes of the selection. The
 * outer component chooses between the current selection and the deferred one, and covers the panel
 * while the older one is still on show. The inner one reduces that list to what can be edited
 * here, then builds the title, the search, the align buttons and the grid from it. Lists keep
 * their identity while their contents stay the same, and scroll positions are remembered for each
 * selection.
 */
import { compareShallow } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback, useDeferredValue, useLayoutEffect, useRef, useState } from 'react';
import { Component } from '../../../pages/common/components/component.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import { getLabel, getObjectIcon } from '../../../project/common/model/labels.ts';
import { getAncestorOfType, getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { Settings } from '../../../project/common/project/settings/settings.ts';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { PropertyForm, PropertySection } from '../../../ui/browser/property/property-form.tsx';
import { AlignPanel } from './align-panel.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { isHighlightedProperty } from '../grid/check-marks.ts';
import { groupFolds } from '../grid/property-folds.ts';
import { PropertyGrid } from '../grid/property-grid.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { TABS } from '../session/layout/tabs.ts';
import { getScrollPosition, setScrollPosition } from '../panels/scroll-positions.ts';
import './properties-panel.css';

/**
 * Whoever goes quickly through a list sees first where he is, and then what it has. An empty panel is filled at once, as when a project opens,
 * and so is one that the user comes to: until then it is covered, because he would change what was selected before.
 */
const PropertiesPanel = observer(function PropertiesPanel() {
    const { navigationStore } = useEditorSession();
    const { propertyGridObjects } = navigationStore;
    // While the selection changes, React first renders with the list of before, and then again
    // with the new one at lower priority.
    const before = useDeferredValue(propertyGridObjects);
    const [wanted, setWanted] = useState<readonly QelObject[]>();
    // The selection is read when this is called, not when it is created. So the function stays the
    // same from one selection to the next, and Properties, which observer memoises, is not
    // rendered again just because of it.
    const showNow = useCallback(() => setWanted(navigationStore.propertyGridObjects), [navigationStore]);
    // Lists are compared by identity. Once the user has asked for exactly this list, it no longer
    // counts as behind; the next selection is a different list and may be deferred again.
    const isBehind = before.length > 0 && before !== propertyGridObjects && wanted !== propertyGridObjects;
    return (
        <>
            <Properties selected={isBehind ? before : propertyGridObjects} onUse={showNow} />
            {isBehind && <div className="properties-panel-cover" onPointerMove={showNow} onPointerDown={showNow} />}
        </>
    );
});
registerPanel('propertiesPanel', PropertiesPanel, { id: TABS.PROPERTIES, name: 'Properties', icon: 'svg:properties' });

/** What is selected, with everything that can be changed of it. The settings have an editor of their own. */
const Properties = observer(function Properties({ selected, onUse }: { selected: readonly QelObject[]; onUse: () => void }) {
    const { store } = useEditorSession();
    const [searchText, setSearchText] = useState('');
    // Objects may have been deleted while a deferred list still holds them, so they are checked at
    // each render.
    const objects = useSameList(withoutLines(selected.filter(object => isObjectExists(object) && !getAncestorOfType(object, Settings.classInfo))));
    const components = useSameList(objects.filter(object => object instanceof Component));
    // Names the selection for its scroll position: the same objects in another order count as
    // another selection.
    const key = objects.map(({ objID }) => objID).join();
    const body = useRef<HTMLDivElement>(null);
    // Runs before the browser paints, so the panel doesn't show the old position first. Typing in
    // the search leaves the key as it is, and so doesn't move the panel.
    useLayoutEffect(() => {
        if (body.current) body.current.scrollTop = getScrollPosition(key);
    }, [key]);
    // Stands below the hooks, since React needs them called in the same order at every render,
    // also when nothing is selected.
    if (!objects.length) return <EmptyState text="Nothing selected" />;
    const readOnly = store.runtime !== undefined;
    // Only a page that is selected alone shows its screen object in a section of its own.
    const screen = objects.length === 1 && objects[0] instanceof Page ? objects[0].lvglScreenWidget : undefined;
    // The cover stops the pointer but not the keyboard: focus or a key that reaches the panel
    // therefore asks for the current selection too. The handlers work in the capture phase, before
    // those of the fields inside.
    return (
        <div className="properties-panel" onFocusCapture={onUse} onKeyDownCapture={onUse}>
            <header>
                <Title objects={objects} />
                <SearchInput searchText={searchText} onChange={event => setSearchText(event.currentTarget.value)} onClear={() => setSearchText('')} />
            </header>
            <div ref={body} data-first-focus className="properties-panel-body" onScroll={({ currentTarget }) => setScrollPosition(key, currentTarget.scrollTop)}>
                {components.length > 1 && components.length === objects.length && !readOnly && !searchText && (
                    <PropertyForm dense>
                        <AlignPanel components={components} />
                    </PropertyForm>
                )}
                <PropertyGrid objects={objects} readOnly={readOnly} searchText={searchText} />
                {screen && (
                    <PropertyForm dense>
                        <PropertySection title="Screen object" id="screen-object" folds={groupFolds} startsFolded isKeptOpen={searchText !== '' || isHighlighted(screen)}>
                            <PropertyGrid key={screen.objID} objects={[screen]} readOnly={readOnly} searchText={searchText} />
                        </PropertySection>
                    </PropertyForm>
                )}
            </div>
        </div>
    );
});

/** A message has led the user to one of its properties. */
const isHighlighted = (object: QelObject): boolean => getClassInfo(object).properties.some(info => isHighlightedProperty(object, info));

/** The list of before while it holds the same: whoever shows it needn't look at thousands of objects again. */
function useSameList<T>(list: readonly T[]): readonly T[] {
    const kept = useRef(list);
    // A new array with the same entries is dropped in favour of the kept one, so what depends on
    // its identity sees no change.
    if (!compareShallow(kept.current, list)) kept.current = list;
    return kept.current;
}

/** Lines are selected together with what they connect, and share nothing with it. */
function withoutLines(objects: readonly QelObject[]): readonly QelObject[] {
    // Two widgets and the line between them give the two widgets, which can then be aligned. If
    // only lines are selected, they stay.
    const others = objects.filter(object => !(object instanceof ConnectionLine));
    return others.length ? others : objects;
}

const Title = observer(function Title({ objects }: { objects: readonly QelObject[] }) {
    const [first] = objects;
    if (objects.length > 1) return <strong>Multiple objects selected</strong>;
    // A class may have no label of its own for this panel, or give none for this object; then the
    // general one is used.
    const title = getClassInfo(first!).propertiesPanelLabel?.(first) ?? getLabel(first!);
    const icon = getObjectIcon(first!);
    return (
        <>
            {icon && <Icon icon={icon} size={16} />}
            <strong title={title}>{title}</strong>
        </>
    );
});
