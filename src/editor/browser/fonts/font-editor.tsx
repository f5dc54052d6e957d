/*
 * Provides the editor of a font: a list of its characters on one side and the pixels of the chosen
 * one on the other. Both views share a FontEditorState, through which the list chooses and the
 * pixel view follows. Changes to pixels and deletions go through the project store. Characters can
 * be edited here while the project isn't running and isn't an LVGL project; for LVGL the list
 * offers a change of the recipe instead.
 */
import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type PointerEvent, useEffect, useMemo, useRef, useState } from 'react';
import { addCharacters } from '../../../assets/common/fonts/add-characters.ts';
import { Font } from '../../../assets/common/fonts/font.ts';
import { setPixel } from '../../../assets/common/fonts/glyph-bitmap.ts';
import { onEditGlyphs } from '../../../assets/common/fonts/lvgl/new-lvgl-font.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import { getAncestorOfType } from '../../../project/common/model/object-tree.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { useOwnLayout } from '../../../ui/browser/docking/use-own-layout.ts';
import { List, type ListNode } from '../../../ui/browser/list/list.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';
import { Panel } from '../panels/panel.tsx';
import { FontEditorState } from './font-editor-state.ts';
import { drawGlyphPicture, drawPixels } from './glyph-picture.ts';
import { replaceGlyph } from './select-characters.tsx';
import './font-editor.css';
import './font-rows.tsx';

const inkColor = () => (isDarkTheme() ? 'white' : 'black');

/** The characters of a font, and the chosen one pixel by pixel. */
const FontEditor = observer(function FontEditor({ editor }: { editor: Editor }) {
    const state = editor.state as FontEditorState;
    const { layoutModels, navigationStore } = useEditorSession();
    // What mountPanel returns becomes the effect's cleanup.
    useEffect(() => navigationStore.mountPanel(state), [navigationStore, state]);
    return (
        <div className="font-editor" tabIndex={-1} onFocus={() => navigationStore.setSelectedPanel(state)}>
            <DockingLayoutContainer
                model={useOwnLayout(layoutModels.fonts)}
                onModelChange={layoutModels.tellChange}
                factory={node => (node.getComponent() === 'glyphs' ? <Glyphs state={state} /> : <PixelEditor state={state} />)}
            />
        </div>
    );
});

registerEditorKind({
    find: (object, params) => {
        // The object may be the font or something inside it, such as a character; the editor opens
        // for the font and keeps the original as subObject.
        const font = getAncestorOfType(object, Font.classInfo);
        // LVGL's characters are made, not drawn: whoever chooses such a font wants its recipe, which stands in its properties.
        if (!font || (isLVGLProject(font) && !params?.forceOpenEditor)) return undefined;
        return { object: font, subObject: object, ...(params && { params }) };
    },
    View: FontEditor,
    createState: object => new FontEditorState(object as Font)
});

/** There may be tens of thousands: of each only the encoding is read before it is shown. */
class GlyphRow implements ListNode {
    /**
     * Copied once, so that sorting doesn't go through the glyph at each comparison. The id and the
     * label are getters, worked out when a row asks for them.
     */
    readonly encoding: number;

    constructor(
        readonly glyph: Glyph,
        readonly selected = false
    ) {
        this.encoding = glyph.encoding;
    }

    get id(): string {
        return this.glyph.objID;
    }

    get text(): string {
        return getLabel(this.glyph);
    }
}

/**
 * The map makes a new array, so the font's own order isn't touched by the sort.
 */
const listGlyphs = (font: Font): GlyphRow[] => font.glyphs.map(glyph => new GlyphRow(glyph)).sort((a, b) => a.encoding - b.encoding);

const Glyphs = observer(function Glyphs({ state }: { state: FontEditorState }) {
    const { store } = useEditorSession();
    const { font, glyph: selected } = state;
    const [searchText, setSearchText] = useState('');
    const isEditable = !store.runtime && !isLVGLProject(font);
    // Characters for LVGL are made of the font's recipe while somebody looks at them.
    const recipe = isLVGLProject(font) ? font._lvglExtractFontParams : undefined;
    // Runs again when the recipe is replaced. The void keeps the result from being taken for a
    // cleanup function.
    useEffect(() => void font.reloadLvglGlyphs(), [font, recipe]);
    // The computed value lives as long as the font is shown and is worked out again when the
    // characters or their encodings change, not when the selection does.
    const rows = useMemo(() => computed(() => listGlyphs(font)), [font]).get();
    const place = selected ? rows.findIndex(({ glyph }) => glyph === selected) : -1;
    // Choosing a character replaces one row in a copy of the array; the other row objects stay the
    // same, which matters with long lists. With no choice, or one that isn't in the list, the rows
    // are used as they are.
    const nodes = place < 0 ? rows : rows.with(place, new GlyphRow(selected!, true));
    const search = (text: string) => {
        setSearchText(text);
        const wanted = text.trim().toLowerCase();
        // The search doesn't shorten the list but chooses the first match, in the order of the
        // font and not of the rows. An empty text leaves the choice alone.
        const found = wanted && font.glyphs.find(glyph => getLabel(glyph).toLowerCase().includes(wanted));
        if (found) state.select(found);
    };
    const add = async () => {
        // When this fails, nothing is added and the choice stays.
        const added = await addCharacters(font).catch(() => undefined);
        if (added) state.select(added);
    };
    const remove = () => {
        // The place has to be read before the deletion, after which the next character stands
        // there. Of A, B and C, deleting B chooses C; deleting C finds nothing at 2 and takes the
        // last, B. When none is left the choice is cleared.
        const index = font.glyphs.indexOf(selected!);
        store.deleteObjects([selected!]);
        state.select(font.glyphs[index] ?? font.glyphs.at(-1));
    };
    return (
        <Panel
            title={<SearchInput searchText={searchText} onChange={event => search(event.currentTarget.value)} onClear={() => search('')} />}
            buttons={
                isEditable ? (
                    <>
                        <IconAction icon="material:add" iconSize={16} title="Add Characters" onClick={() => void add()} />
                        <IconAction icon="material:delete" iconSize={16} title="Delete Character" enabled={selected !== undefined} onClick={remove} />
                    </>
                ) : (
                    recipe && (
                        <IconAction icon="material:edit" iconSize={16} title="Add or Remove Characters" enabled={!store.runtime} onClick={() => void tellFailure(() => onEditGlyphs(font))} />
                    )
                )
            }
        >
            <List
                label="Characters"
                className="glyph-list"
                nodes={nodes}
                selectNode={({ glyph }) => state.select(glyph)}
                empty={font.lvglUseFreeType ? 'LVGL draws the characters of this font while it runs.' : undefined}
                onDoubleClick={isEditable ? ({ glyph }) => void replaceGlyph(glyph) : undefined}
                renderNode={({ glyph, text }) => (
                    <span className="glyph-row">
                        <GlyphImage glyph={glyph} />
                        <span className="row-text">{text}</span>
                    </span>
                )}
            />
        </Panel>
    );
});

/** The character as it stands on its line. */
const GlyphImage = observer(function GlyphImage({ glyph }: { glyph: Glyph }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    const { font, glyphBitmap, height, y } = glyph;
    const color = inkColor();
    // Without dependencies it draws after each render, as a canvas is blank again once its width
    // or height is set.
    useEffect(() => {
        const context = canvas.current!.getContext('2d')!;
        // A canvas that kept its size still holds the previous picture.
        context.clearRect(0, 0, canvas.current!.width, canvas.current!.height);
        // The ascent is the distance from the top to the base line, and y is where the character's
        // lower edge lies relative to it. With an ascent of 20, a height of 12 and y at -4, it
        // starts at row 12 and reaches 4 rows below the line.
        drawPixels(context, glyph, 0, font.ascent - (y + height), 1, color);
    });
    // The common width lets the labels begin at the same place. A character without a bitmap still
    // gets a canvas one pixel wide.
    return (
        <span className="glyph-image" style={{ width: font.maxDx }}>
            <canvas ref={canvas} width={glyphBitmap?.width || 1} height={font.height || 1} />
        </span>
    );
});

/**
 * Undefined or the pixel under the pointer, with the rectangle that marks it.
 */
type Hit = ReturnType<Glyph['editorImageHitTest']>;
type Pixel = { x: number; y: number };

/** Those that a straight line enters on its way. */
function getPixelsTo(end: Pixel, start?: Pixel): Pixel[] {
    if (!start) return [end];
    const [width, height] = [end.x - start.x, end.y - start.y];
    // The longer side decides, so no step moves further than one pixel in either direction. From
    // (0, 0) to (4, 2) there are 4 steps: (1, 1), (2, 1), (3, 2) and (4, 2). The start is left
    // out, because it was changed before; for equal ends there are no steps and nothing is changed
    // twice.
    const steps = Math.max(Math.abs(width), Math.abs(height));
    return Array.from({ length: steps }, (_, index) => ({
        x: start.x + Math.round((width * (index + 1)) / steps),
        y: start.y + Math.round((height * (index + 1)) / steps)
    }));
}

const PixelEditor = observer(function PixelEditor({ state: { glyph } }: { state: FontEditorState }) {
    // The key gives another character a fresh component, so neither the mark nor the last pixel of
    // a stroke carries over.
    return glyph?.glyphBitmap ? <Pixels key={glyph.objID} glyph={glyph} /> : <p className="font-editor-hint">Choose a character to see its pixels.</p>;
});

const Pixels = observer(function Pixels({ glyph }: { glyph: Glyph }) {
    const { store } = useEditorSession();
    const canvas = useRef<HTMLCanvasElement>(null);
    const [hit, setHit] = useState<Hit>();
    /** The pixel that was changed last while the button is held: it changes back only when the pointer has left it. */
    const last = useRef<Pixel>(undefined);
    const { glyphBitmap } = glyph;
    const color = inkColor();
    // Reading these while rendering makes the observer notice their changes, and as dependencies
    // they have the picture drawn again. Their number must stay fixed, as React requires of
    // dependencies.
    const measures = [glyph.x, glyph.y, glyph.width, glyph.height, glyph.dx, glyph.font.ascent, glyph.font.descent, glyph.font.height];
    useEffect(() => drawGlyphPicture(canvas.current!, glyph, color), [glyph, glyphBitmap, color, ...measures]);
    // Otherwise the canvas gets no pointer handlers, so there is neither drawing nor a mark.
    const isEditable = !store.runtime && !isLVGLProject(glyph);

    const find = ({ nativeEvent: { offsetX, offsetY } }: PointerEvent) => {
        const found = glyph.editorImageHitTest(offsetX, offsetY);
        setHit(found);
        return found;
    };
    const toggle = ({ x, y }: Pixel) => {
        // Any ink, also a grey level, turns to 0, and an empty pixel to 255.
        const value = glyph.getPixel(x, y) ? 0 : 255;
        // The bitmap is read from the glyph here and not taken from the render: a stroke changes
        // several pixels in a row, and each change has to build on the one before.
        store.updateObject(glyph, { glyphBitmap: setPixel(glyph.glyphBitmap, x, y, value, glyph.font.bpp) });
    };
    /** A stroke has no holes, however fast it is. */
    const strokeTo = (found: Hit) => {
        if (found) for (const pixel of getPixelsTo(found, last.current)) toggle(pixel);
        // Off the pixels this becomes undefined, so a stroke that comes back starts anew instead
        // of being joined across the gap.
        last.current = found;
    };
    const press = (event: PointerEvent) => {
        if (event.button !== 0) return;
        // A new press starts a stroke of its own; otherwise a line would run from the end of the
        // previous one, and a second click on the same pixel would change nothing.
        last.current = undefined;
        strokeTo(find(event));
    };
    const move = (event: PointerEvent) => {
        // A fast pointer is told once for several places that it has passed.
        const passed = event.buttons & 1 ? event.nativeEvent.getCoalescedEvents() : [];
        // The passed places are known by their client coordinates and are shifted into those of
        // the canvas: with the event at offset 50 and client 250, a place at client 240 lies at
        // offset 40.
        for (const { clientX, clientY } of passed) strokeTo(glyph.editorImageHitTest(event.nativeEvent.offsetX + clientX - event.clientX, event.nativeEvent.offsetY + clientY - event.clientY));
        const found = find(event);
        // If the last passed place was this same pixel, the line to it has no steps, so it isn't
        // changed back. When no passed places were reported, this draws the stroke.
        if (event.buttons & 1) strokeTo(found);
    };
    return (
        <div className="glyph-pixels" onContextMenu={event => event.preventDefault()}>
            <canvas ref={canvas} {...(isEditable && { onPointerDown: press, onPointerMove: move, onPointerLeave: () => setHit(undefined) })} />
            {hit && <span className="glyph-pixel-mark" style={hit.rect} />}
        </div>
    );
});
