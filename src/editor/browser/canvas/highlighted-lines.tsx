/*
 * Draws the given lines above the canvas as three SVG paths: enabled lines, disabled lines and the
 * heads of both. With no visible line it renders nothing.
 */
import { observer } from 'mobx-react-lite';
import { headOf } from '../../../pages/browser/canvas/connection-lines.tsx';
import type { Transform } from '../../../pages/common/drawing/transform.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { getLineOpacity } from '../../../pages/common/flows/find-line.ts';
import { ViewOverlay } from './view/view-overlay.tsx';

interface Props {
    /**
     * A function, so that what it reads is tracked by this component and not by the one that
     * passes it.
     */
    getLines: () => readonly ConnectionLine[];
    transform: Transform;
}

/** Selected lines, or those under the pointer. However many they are, they are one path, and the lines below aren't drawn again. */
export const HighlightedLines = observer(function HighlightedLines({ getLines, transform }: Props) {
    // The opacity itself is the test: a line with 0 is dropped.
    const lines = getLines().filter(getLineOpacity);
    if (!lines.length) return null;
    // A line without a disabled flag counts as enabled. The shapes are joined as text, so each has
    // to begin with its own move command.
    const pathOf = (areDisabled: boolean) =>
        lines.filter(({ disabled = false }) => disabled === areDisabled).map(({ shape }) => shape.lineShape).join('');
    // The group scales with the page, while the non-scaling stroke keeps the lines equally thick
    // at each zoom.
    return (
        <ViewOverlay transform={transform} className="highlighted-lines">
            {scale => (
                <svg>
                    <g transform={`scale(${scale})`}>
                        <path d={pathOf(false)} vectorEffect="non-scaling-stroke" />
                        <path d={pathOf(true)} vectorEffect="non-scaling-stroke" className="disabled" />
                        <path d={lines.map(({ shape }) => headOf(shape)).join('')} className="heads" />
                    </g>
                </svg>
            )}
        </ViewOverlay>
    );
});
