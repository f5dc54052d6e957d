import {
    Children,
    type CSSProperties,
    type FocusEventHandler,
    type KeyboardEvent,
    type KeyboardEventHandler,
    type ReactNode,
    useCallback,
    useLayoutEffect,
    useReducer,
    useRef,
    useState
} from 'react';
import { flushSync } from 'react-dom';
import { classNames } from '../class-names.ts';
import { Draggable } from '../drag/draggable.ts';
import { readViewText, writeViewText } from '../view-state.ts';
import { dragThumb, hasThumb, layOutPanes, type Pane, panesText, readPanes } from './pane-sizes.ts';
import './splitter.css';

export const SPLITTER_SIZE = 8;

/** How far an arrow key moves a thumb. */
const KEY_STEP = 16;

export interface SplitterProps {
    /** "horizontal": children side by side; "vertical": one above the other. */
    type: 'horizontal' | 'vertical';
    /**
     * One entry per child, joined by "|": "240px" keeps its pixels, "100%" shares what the fixed children leave,
     * "30px!" is collapsed to that length.
     */
    sizes: string;
    /** Where the lengths that the user chooses are kept. Without it they last until the next new properties. */
    persistId?: string | undefined;
    splitterSize?: number | undefined;
    resizeable?: boolean | undefined;
    /** One of "auto", "visible" and "hidden" per child, joined by "|". */
    childrenOverflow?: string | undefined;
    overflow?: string | undefined;
    style?: CSSProperties | undefined;
    className?: string | undefined;
    tabIndex?: number | undefined;
    onFocus?: FocusEventHandler | undefined;
    onKeyDown?: KeyboardEventHandler | undefined;
    children?: ReactNode;
}

/** Divides an area among its children, with thumbs between them that the user drags. */
export function Splitter(props: SplitterProps) {
    const { type, persistId, splitterSize = SPLITTER_SIZE, resizeable = true, childrenOverflow, overflow = 'hidden' } = props;
    const horizontal = type === 'horizontal';
    const area = useRef<HTMLDivElement>(null);
    const { panes, layOut } = usePanes(props, area, horizontal, splitterSize);
    const children = Children.toArray(props.children);
    const overflows = childrenOverflow?.split('|') ?? [];

    const move = (thumb: number, position: number) => {
        if (!dragThumb(panes, thumb, position)) return;
        if (persistId) writeViewText(persistId, panesText(panes));
        layOut();
    };
    const place = (offset: number, size: number): CSSProperties =>
        horizontal ? { left: offset, width: Math.max(0, size) } : { top: offset, height: Math.max(0, size) };

    return (
        <div
            ref={area}
            className={classNames('splitter', `splitter-${type}`, props.className)}
            style={{ overflow, ...props.style }}
            tabIndex={props.tabIndex}
            onFocus={props.onFocus}
            onKeyDown={props.onKeyDown}
        >
            {children.flatMap((child, index) => {
                const pane = panes[index];
                if (!pane) return [];
                const end = pane.offset + pane.size;
                return [
                    <div
                        key={`pane-${index}`}
                        className="splitter-pane"
                        style={{ ...place(pane.offset, pane.size), overflow: (overflows[index] as CSSProperties['overflow']) ?? 'auto' }}
                    >
                        {child}
                    </div>,
                    hasThumb(panes, index) && (
                        <SplitterThumb
                            key={`thumb-${index}`}
                            horizontal={horizontal}
                            resizeable={resizeable}
                            style={place(end, splitterSize)}
                            position={() => panes[index + 1].offset - splitterSize / 2}
                            percent={Math.round((100 * end) / Math.max(1, lengthOf(panes)))}
                            onMove={position => move(index, position)}
                        />
                    )
                ];
            })}
        </div>
    );
}

const lengthOf = (panes: readonly Pane[]): number => panes[panes.length - 1].offset + panes[panes.length - 1].size;

/** The panes, read anew with every new set of properties and laid out anew when the area changes. */
function usePanes(props: SplitterProps, area: React.RefObject<HTMLDivElement | null>, horizontal: boolean, splitterSize: number) {
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const state = useRef<{ props?: SplitterProps; panes: Pane[]; width: number; height: number }>({ panes: [], width: 0, height: 0 }).current;
    const layOut = useCallback(() => {
        layOutPanes(state.panes, horizontal ? state.width : state.height, splitterSize);
        redraw();
    }, [horizontal, splitterSize]);

    if (state.props !== props) {
        state.props = props;
        state.panes = readPanes(props.sizes, props.persistId && readViewText(props.persistId));
        layOutPanes(state.panes, horizontal ? state.width : state.height, splitterSize);
    }

    useLayoutEffect(() => {
        const measure = () => {
            const { clientWidth: width, clientHeight: height } = area.current!;
            if (width === state.width && height === state.height) return;
            Object.assign(state, { width, height });
            layOut();
        };
        measure();
        const observer = new ResizeObserver(() => flushSync(measure));
        observer.observe(area.current!);
        return () => observer.disconnect();
    }, [layOut]);

    return { panes: state.panes, layOut };
}

interface SplitterThumbProps {
    horizontal: boolean;
    resizeable: boolean;
    style: CSSProperties;
    percent: number;
    /** Where the middle of the thumb stands now. */
    position: () => number;
    onMove: (position: number) => void;
}

/** What is dragged, or moved with the arrow keys. */
export function SplitterThumb(props: SplitterThumbProps) {
    const { horizontal, resizeable, style, percent } = props;
    const latest = useRef(props);
    latest.current = props;
    const [draggable] = useState(
        () =>
            new Draggable<number | undefined>({
                // The other buttons move nothing.
                onDragStart: event => (event.button === 0 ? latest.current.position() : undefined),
                onDragMove: (_event, dx, dy, start) => start !== undefined && latest.current.onMove(start + (latest.current.horizontal ? dx : dy))
            })
    );
    draggable.cursor = horizontal ? 'col-resize' : 'row-resize';
    const attach = useCallback((element: HTMLElement | null) => draggable.attach(element), [draggable]);
    const onKeyDown = (event: KeyboardEvent) => {
        const step = { [horizontal ? 'ArrowLeft' : 'ArrowUp']: -1, [horizontal ? 'ArrowRight' : 'ArrowDown']: 1 }[event.key];
        if (!step) return;
        event.preventDefault();
        event.stopPropagation();
        // A thumb's place counts from its middle, the length of a pane from its edge.
        props.onMove(props.position() - (style[horizontal ? 'width' : 'height'] as number) / 2 + step * KEY_STEP);
    };
    return (
        <div
            ref={resizeable ? attach : undefined}
            role="separator"
            aria-label="Resize"
            aria-orientation={horizontal ? 'vertical' : 'horizontal'}
            aria-valuenow={percent}
            tabIndex={resizeable ? 0 : undefined}
            className={classNames('splitter-thumb', resizeable && 'splitter-thumb-live', 'qel-flow-editor-not-capture-pointers')}
            style={style}
            onKeyDown={resizeable ? onKeyDown : undefined}
        />
    );
}
