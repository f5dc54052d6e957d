/*
 * Registers the editor's panels with the gallery as soon as the module is imported. The property
 * grid and the tree go through AtEachWidth, while the docked panels appear once and fill the width
 * they get.
 */
import type { ReactNode } from 'react';
import { addToGallery } from '../gallery.ts';
import { DockedPanels } from './docked-panels.tsx';
import { ProjectTree } from './project-tree.tsx';
import { PropertyGrid } from './property-grid.tsx';

/** Panels have to serve at each of these widths. */
const WIDTHS = [240, 360, 800];

/**
 * The children are mounted once per width, so the copies share no state: a row opened in one tree
 * stays closed in the other two.
 */
const AtEachWidth = ({ height, children }: { height: number; children: ReactNode }) => (
    <div className="gallery-row" style={{ alignItems: 'flex-start' }}>
        {WIDTHS.map(width => (
            <div key={width} data-width={width} style={{ width, height, overflow: 'auto', outline: '1px solid var(--border)' }}>
                {children}
            </div>
        ))}
    </div>
);

addToGallery({
    title: 'Panels of an editor',
    states: {
        'Property grid': () => (
            <AtEachWidth height={900}>
                <PropertyGrid />
            </AtEachWidth>
        ),
        'Docked panels': () => <DockedPanels />,
        'Tree of 20,000 nodes': () => (
            <AtEachWidth height={400}>
                <ProjectTree />
            </AtEachWidth>
        )
    }
});
