/*
 * Offers buttons that bring the selected components into line or spread them at equal distances.
 * Two tables, built once when the module loads, pair a title and an icon with a direction and a
 * function from spans to new starts. A click reduces the components' drawn rectangles to spans of
 * that direction, lets the function place them, and writes the results back as positions within
 * the parents. The arithmetic is left to arrange-boxes.ts, which knows nothing of components.
 */
import type { ReactElement } from 'react';
import type { Component } from '../../../pages/common/components/component.ts';
import { getDrawnRect } from '../../../pages/common/drawing/drawn-rect.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { PropertySection } from '../../../ui/browser/property/property-form.tsx';
import { align, distribute, type Edge, type Span } from './arrange-boxes.ts';
import './align-panel.css';

type Direction = 'horizontal' | 'vertical';

interface Arrangement {
    /**
     * Also the React key of the button, so no two in one table may share it.
     */
    title: string;
    icon: string | ReactElement;
    direction: Direction;
    /**
     * Has to answer with one start for each span, in the order given: results are matched with
     * components by index.
     */
    arrange: (spans: readonly Span[]) => number[];
}

const alignment = (title: string, icon: string, direction: Direction, edge: Edge): Arrangement => ({
    title,
    icon: `material:${icon}`,
    direction,
    arrange: spans => align(spans, edge)
});

const ALIGNMENTS = [
    alignment('Align left edges', 'align_horizontal_left', 'horizontal', 'start'),
    alignment('Center on vertical axis', 'align_horizontal_center', 'horizontal', 'center'),
    alignment('Align right edges', 'align_horizontal_right', 'horizontal', 'end'),
    alignment('Align top edges', 'align_vertical_top', 'vertical', 'start'),
    alignment('Center on horizontal axis', 'align_vertical_center', 'vertical', 'center'),
    alignment('Align bottom edges', 'align_vertical_bottom', 'vertical', 'end')
];

/**
 * The icon elements are created while the module loads, before the code further down has run.
 * DistributeIcon can be used here because function declarations are hoisted; a const would not be
 * initialised yet.
 */
const distribution = (title: string, direction: Direction, by: Edge | 'gap'): Arrangement => ({
    title,
    icon: <DistributeIcon direction={direction} by={by} />,
    direction,
    arrange: spans => distribute(spans, by)
});

const DISTRIBUTIONS = [
    distribution('Distribute left edges equidistantly', 'horizontal', 'start'),
    distribution('Distribute centers equidistantly horizontally', 'horizontal', 'center'),
    distribution('Distribute right edges equidistantly', 'horizontal', 'end'),
    distribution('Make horizontal gaps equal', 'horizontal', 'gap'),
    distribution('Distribute top edges equidistantly', 'vertical', 'start'),
    distribution('Distribute centers equidistantly vertically', 'vertical', 'center'),
    distribution('Distribute bottom edges equidistantly', 'vertical', 'end'),
    distribution('Make vertical gaps equal', 'vertical', 'gap')
];

/** Lines up the selected components, or spreads them evenly, wherever on their page they stand. */
export const AlignPanel = ({ components }: { components: readonly Component[] }) => (
    <>
        <PropertySection title="Align">
            <Buttons arrangements={ALIGNMENTS} components={components} />
        </PropertySection>
        {components.length > 2 && (
            <PropertySection title="Distribute">
                <Buttons arrangements={DISTRIBUTIONS} components={components} />
            </PropertySection>
        )}
    </>
);

const Buttons = ({ arrangements, components }: { arrangements: readonly Arrangement[]; components: readonly Component[] }) => (
    <div className="align-buttons">
        {arrangements.map(arrangement => (
            <IconAction key={arrangement.title} icon={arrangement.icon} iconSize={18} title={arrangement.title} onClick={() => arrange(components, arrangement)} />
        ))}
    </div>
);

/** In one undo step. Each component keeps its place in the other direction. */
function arrange(components: readonly Component[], { direction, arrange }: Arrangement): void {
    // The rectangles go by side and size, the parent's origin by axis, so one direction needs all
    // three names.
    const [axis, side, size] = direction === 'horizontal' ? (['x', 'left', 'width'] as const) : (['y', 'top', 'height'] as const);
    // Drawn rectangles give components of different parents a common measure. Two that start at 0
    // and are 10 and 21 wide get the starts 6 and 0 when centred: (21 - 10) * 0.5 is 5.5, which is
    // rounded.
    const starts = arrange(components.map(getDrawnRect).map(rect => ({ start: rect[side], size: rect[size] })));
    // All places are known before the first component moves, since one may stand in another.
    const places = components.map((component, index) => starts[index]! - component.parentOrigin[axis]);
    // The group is opened in the store of the first component, so the list must not be empty and
    // all of it must belong to one project.
    getProjectStore(components[0]!).undoManager.inGroup(() =>
        components.forEach((component, index) => getClassInfo(component).setRect!(component, { [side]: places[index] }))
    );
}

/** Two boxes, and lines at what is equally far apart. */
function DistributeIcon({ direction, by }: { direction: Direction; by: Edge | 'gap' }) {
    // The boxes begin at 3 and 15 and are 6 wide, so 'center' draws lines at 6 and 18, and 'end'
    // at 9 and 21. For 'gap' they stand at the facing edges, 9 and 15, with a stroke between them.
    const lines = by === 'gap' ? [9, 15] : [3, 15].map(left => left + { start: 0, center: 3, end: 6 }[by]);
    return (
        <svg viewBox="0 0 24 24" style={{ rotate: direction === 'vertical' ? '90deg' : undefined }}>
            <path d="M3 7h6v10H3zM15 9h6v6h-6z" fill="currentColor" opacity={0.45} />
            <path d={lines.map(x => `M${x} 3v18`).join('') + (by === 'gap' ? 'M9 12h6' : '')} stroke="currentColor" strokeWidth={2} />
        </svg>
    );
}
