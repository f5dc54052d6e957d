/*
 * Shows the side dock in the gallery open with a header, open without one, and closed. Each dock
 * has its own persistId, so that they don't share a width or an open state.
 */
import { useState } from 'react';
import { addToGallery } from '../gallery/gallery.ts';
import { SearchInput } from '../property/search-input.tsx';
import { LayoutModels } from './layout-models.ts';
import { SideDock2 } from './side-dock.tsx';

function Dock({ persistId, header }: { persistId: string; header?: boolean }) {
    // Made once for each mounted dock, so that a new render doesn't throw away the user's changes
    // to the layout.
    const [models] = useState(() => new LayoutModels());
    return (
        <div style={{ display: 'flex', height: 260, border: '1px solid var(--border)' }}>
            <SideDock2
                persistId={persistId}
                layoutModel={models.getHistoryViewModel(true, true)}
                width={420}
                factory={node => <div style={{ padding: 'var(--space-3)' }}>{node.getName()}</div>}
                header={header && <SearchInput searchText="voltage" onChange={() => {}} onClear={() => {}} />}
            >
                <div style={{ padding: 'var(--space-3)' }}>The main content</div>
            </SideDock2>
        </div>
    );
}

addToGallery({
    title: 'Side docks',
    states: {
        'Open, with a header': () => <Dock persistId="gallery/dock" header />,
        'Open, without a header': () => <Dock persistId="gallery/plain-dock" />,
        'Closed': () => {
            // Must be stored before the dock is rendered, because the dock takes its open state
            // from this key; 0 means closed.
            localStorage.setItem('gallery/closed-dock/is-open', '0');
            return <Dock persistId="gallery/closed-dock" />;
        }
    }
});
