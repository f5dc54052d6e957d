/*
 * Shows the selected objects in one property grid with a search field above it. The selection
 * comes from the navigation store, while the search text is the panel's own state and so stays
 * when the selection changes.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { getLabel } from '../../../project/common/model/labels.ts';
import { getClassInfo, getId } from '../../../project/common/model/object-tree.ts';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { useEditorSession } from '../editor-session.ts';
import { PropertyGrid } from '../grid/property-grid.tsx';
import { registerPanel } from './panel-registry.ts';
import './properties-panel.css';

/** What is selected, with everything that can be changed of it. */
const PropertiesPanel = observer(function PropertiesPanel() {
    const { navigationStore } = useEditorSession();
    const [searchText, setSearchText] = useState('');
    const objects = navigationStore.propertyGridObjects;
    const [first] = objects;
    if (!first) return <p className="properties-panel-empty">Nothing selected</p>;
    // Three objects give "3 objects". For a single one, a label made by its class goes first, and
    // the general label steps in when there is none.
    const title = objects.length > 1 ? `${objects.length} objects` : (getClassInfo(first).propertiesPanelLabel?.(first) ?? getLabel(first));
    // The grid's key joins the ids of the objects, so another selection mounts a new grid.
    return (
        <div className="properties-panel">
            <header>
                <strong title={title}>{title}</strong>
                <SearchInput searchText={searchText} onChange={event => setSearchText(event.currentTarget.value)} onClear={() => setSearchText('')} />
            </header>
            <PropertyGrid key={objects.map(getId).join()} objects={objects} searchText={searchText} />
        </div>
    );
});
registerPanel('propertiesPanel', PropertiesPanel);
