import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { messageOf } from '../../../base/common/error-message.ts';
import { validators, type Values } from '../../../base/common/validators.ts';
import { formatEncoding } from '../../../assets/common/fonts/encodings.ts';
import { createFontExtract, type ExtractFont, type GlyphProperties } from '../../../assets/common/fonts/extraction/font-extract.ts';
import { fontFileFilters, GlyphSource } from '../../../assets/common/fonts/font-source.ts';
import { getPixel, pixelToAlpha } from '../../../assets/common/fonts/glyph-bitmap.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import { registerDialogField } from '../../../project/browser/connect-project-dialogs.tsx';
import { ProjectContext } from '../../../project/browser/project-context.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import type { FieldComponentProps } from '../../../ui/browser/generic-dialog/field-component.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';
import './select-characters.css';

const CELL = { width: 128, height: 100 };

/** Lets the user choose a character of a font file. Rejects when the dialog is closed. */
async function browseGlyph(glyph: Glyph): Promise<GlyphProperties> {
    const { font, source } = glyph;
    const { values } = await showGenericDialog(getProjectStore(glyph), {
        dialogDefinition: {
            title: 'Select Characters',
            fields: [
                { name: 'filePath', displayName: 'Font', type: 'relative-file', options: { filters: fontFileFilters(false) }, validators: [validators.required] },
                {
                    name: 'renderingEngine',
                    displayName: 'Rendering engine',
                    type: 'enum',
                    enumItems: [
                        { id: 'freetype', label: 'FreeType' },
                        { id: 'opentype', label: 'OpenType' }
                    ]
                },
                { name: 'size', type: 'number', validators: [validators.required, validators.rangeInclusive(6, 100)] },
                { name: 'threshold', type: 'number', validators: [validators.required, validators.rangeInclusive(1, 255)], visible: () => font.bpp === 1 },
                ...['bpp', 'encoding'].map(name => ({ name, type: 'number', visible: () => false })),
                { name: 'glyph', type: 'glyph-select', validators: [validators.required] }
            ]
        },
        values: {
            filePath: source?.filePath || font.source?.filePath,
            renderingEngine: font.renderingEngine,
            size: source?.size ?? font.source?.size,
            threshold: font.threshold ?? 128,
            bpp: font.bpp,
            encoding: source?.encoding ?? glyph.encoding
        },
        modal: false,
        opts: { floatingPanel: { id: 'select-glyph', title: 'Select Characters', width: 1200, height: 720 } }
    });
    return values.glyph;
}

/** Another character of a font file takes the place of this one, if the user chooses one. */
export async function replaceGlyph(glyph: Glyph): Promise<void> {
    const chosen = await browseGlyph(glyph).catch(() => undefined);
    const store = getProjectStore(glyph);
    if (chosen && isObjectExists(glyph)) store.updateObject(glyph, { ...chosen, source: newObject(store, GlyphSource, chosen.source) });
}

/** All characters of the font file that the other fields name. */
function GlyphSelect({ values, onChange, onOk, fieldProperties }: FieldComponentProps) {
    const engine = useEngine(values);
    const selected: number | undefined = values[fieldProperties.name]?.encoding ?? values.encoding;
    if (typeof engine === 'string') return <p className="glyph-select-message">{engine}</p>;
    return <GlyphGrid engine={engine} selected={selected} select={code => onChange(engine.getGlyph?.(code))} onOk={onOk} />;
}
registerDialogField('glyph-select', GlyphSelect);

/** The engine for these settings, or why there is none. It is released with the settings. */
function useEngine({ filePath, renderingEngine, size, threshold, bpp }: Values): ExtractFont | string {
    const store = useContext(ProjectContext);
    const [state, setState] = useState<ExtractFont | string>('');
    const isValid = filePath && size >= 6 && size <= 100 && threshold >= 1 && threshold <= 255;
    const used = bpp === 1 ? threshold : 128;
    useEffect(() => {
        if (!isValid) return setState('');
        let engine: ExtractFont | undefined;
        let isWanted = true;
        setState('Loading...');
        const start = async () => {
            engine = await createFontExtract({ absoluteFilePath: store.getAbsoluteFilePath(filePath), relativeFilePath: filePath, renderingEngine, bpp, size: Number(size), threshold: Number(used) });
            await engine.start();
            if (isWanted) setState(engine);
            else engine.freeResources();
        };
        start().catch(reason => {
            engine?.freeResources();
            if (isWanted) setState(messageOf(reason));
        });
        return () => {
            isWanted = false;
            engine?.freeResources();
        };
    }, [store, isValid, filePath, renderingEngine, size, used, bpp]);
    return state;
}

interface GlyphGridProps {
    engine: ExtractFont;
    selected: number | undefined;
    select: (code: number) => void;
    onOk: () => void;
}

/** Only the cells in view are there: files hold tens of thousands of characters. */
function GlyphGrid({ engine, selected, select, onOk }: GlyphGridProps) {
    const area = useRef<HTMLDivElement>(null);
    const [view, setView] = useState({ columns: 1, first: 0, count: 0 });
    const [searchText, setSearchText] = useState('');
    const codes = engine.allEncodings;
    const look = () => {
        const { clientWidth, clientHeight, scrollTop } = area.current!;
        setView({ columns: Math.max(Math.floor(clientWidth / CELL.width), 1), first: Math.floor(scrollTop / CELL.height), count: Math.ceil(clientHeight / CELL.height) + 1 });
    };
    useLayoutEffect(() => {
        const observer = new ResizeObserver(look);
        observer.observe(area.current!);
        return () => observer.disconnect();
    }, []);
    // What is chosen comes into view.
    const place = selected === undefined ? -1 : codes.indexOf(selected);
    useEffect(() => {
        const { clientHeight, scrollTop } = area.current!;
        const top = Math.floor(place / view.columns) * CELL.height;
        if (place >= 0 && (top < scrollTop || top + CELL.height > scrollTop + clientHeight)) area.current!.scrollTop = top;
    }, [place, view.columns]);
    const search = (text: string) => {
        setSearchText(text);
        const wanted = text.trim().toLowerCase();
        const found = wanted && codes.find(code => formatEncoding(code).toLowerCase().includes(wanted));
        if (found) select(found);
    };
    const { columns, first, count } = view;
    return (
        <div className="glyph-select">
            <SearchInput searchText={searchText} onChange={event => search(event.currentTarget.value)} onClear={() => search('')} />
            <div ref={area} className="glyph-grid" role="listbox" aria-label="Characters of the file" onScroll={look}>
                <div style={{ height: Math.ceil(codes.length / columns) * CELL.height }}>
                    {codes.slice(first * columns, (first + count) * columns).map((code, index) => (
                        <div
                            key={code}
                            role="option"
                            aria-selected={code === selected}
                            className={classNames('glyph-cell', code === selected && 'selected')}
                            style={{ ...CELL, left: (index % columns) * CELL.width, top: (first + Math.floor(index / columns)) * CELL.height }}
                            onClick={() => select(code)}
                            onDoubleClick={onOk}
                        >
                            <DrawnGlyph engine={engine} code={code} />
                            <span>{formatEncoding(code)}</span>
                        </div>
                    ))}
                </div>
            </div>
        </div>
    );
}

const DrawnGlyph = observer(function DrawnGlyph({ engine, code }: { engine: ExtractFont; code: number }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    const ink = isDarkTheme() ? 255 : 0;
    useEffect(() => {
        const glyph = engine.getGlyph?.(code);
        const { width, height } = glyph?.glyphBitmap ?? { width: 0, height: 0 };
        Object.assign(canvas.current!, { width: width || 1, height: height || 1 });
        if (!width || !height) return;
        const context = canvas.current!.getContext('2d')!;
        const image = context.createImageData(width, height);
        const { bpp } = engine.fontProperties;
        for (let y = 0; y < height; y++)
            for (let x = 0; x < width; x++) image.data.set([ink, ink, ink, pixelToAlpha(getPixel(glyph!.glyphBitmap, x, y, bpp), bpp)], (y * width + x) * 4);
        context.putImageData(image, 0, 0);
    }, [engine, code, ink]);
    return <canvas ref={canvas} />;
});
