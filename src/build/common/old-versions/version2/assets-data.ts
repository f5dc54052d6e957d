/*
 * Builds the uncompressed data of version 2: a table of offsets, then the regions. The order of
 * the steps matters, because building records is what fills the lists in Version2Assets: pages ask
 * for styles, and styles ask for fonts and colors. Each region is therefore built after those that
 * can add to it. The generators yield between items, so that a caller can do other work in
 * between. Fonts and bitmaps are packed into regions with a table of their own, and the whole
 * block is packed the same way.
 */
import { joinBytes } from '../../../../base/common/bytes.ts';
import type { Bitmap } from '../../../../assets/common/bitmaps/bitmap.ts';
import type { Theme } from '../../../../assets/common/colors/theme.ts';
import type { Page } from '../../../../pages/common/pages/page.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { Asset } from '../../../../project/common/model/collections.ts';
import { BuildException } from '../../build-exception.ts';
import { convertBitmap } from '../../image/bitmap-records.ts';
import { getFontData } from '../font-data.ts';
import { layOut, layOutInSteps, makeText, roundUp, Struct } from '../struct.ts';
import { buildWidgetStruct } from '../widget-struct.ts';
import { buildStyles } from './styles.ts';
import type { Version2Assets } from './version2-assets.ts';

const WIDGET_TYPE_CONTAINER = 1;
const CLOSE_PAGE_IF_TOUCHED_OUTSIDE = 2;
const OFFSET_SIZE = 4;
const NAMES_START = 8;

/** All that a device shows, in one block. When it is done, everything that is used has its number. */
export function* buildGuiAssetsData(assets: Version2Assets): Generator<void, Uint8Array<ArrayBuffer>> {
    // These are the live arrays, not copies: what is added to them while pages and styles are
    // built is seen below.
    const { hasMaster, fonts, bitmaps } = assets;
    const document = yield* buildDocument(assets);
    const styles = yield* buildStyles(assets);
    // With a master project the region is empty but still there, so the regions after it keep
    // their places in the table.
    const fontsData = yield* collect(hasMaster ? [] : fonts, font => getFontData(assets, font, assets.format).bytes);
    const bitmapsData = yield* collect(bitmaps, bitmap => buildBitmap(assets, bitmap));
    const names = hasMaster ? [assets.actions, assets.globalVariables].map(named => buildNames(assets, named)) : [];
    const regions = [yield* layOutInSteps(assets, document), yield* layOutInSteps(assets, styles), packRegions(fontsData), packRegions(bitmapsData)];
    // There are five regions: document, styles, fonts, bitmaps and colors. A master project adds
    // two more at the end, the names of the actions and then those of the variables.
    const data = packRegions([...regions, ...[buildColors(assets), ...names].map(root => layOut(assets, root))]);
    const { capacity } = assets.format;
    if (data.length > capacity) {
        const sizes = [...fontsData, ...bitmapsData].map(({ length }) => length);
        // Fonts and bitmaps are joined in the same order as their sizes, so a position in one list
        // is valid in the other. With neither, indexOf gives -1 and there is no object to point
        // to.
        const largest = [...(hasMaster ? [] : fonts), ...bitmaps][sizes.indexOf(Math.max(...sizes))];
        throw new BuildException(`The project needs ${data.length} bytes, and devices of version 2 hold ${capacity}. This is the largest part of it`, largest);
    }
    return data;
}

function* collect<T>(items: readonly T[], build: (item: T) => Uint8Array): Generator<void, Uint8Array[]> {
    const built: Uint8Array[] = [];
    for (const item of items) {
        built.push(build(item));
        yield;
    }
    return built;
}

/** Where each region begins, then the regions. */
function packRegions(regions: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
    const parts: Uint8Array[] = [];
    const table = new DataView(new ArrayBuffer(regions.length * OFFSET_SIZE));
    // Offsets count from the start of this table. Regions of 5 and 8 bytes need a table of 8: the
    // first begins at 8 and is padded to 8 bytes, the second begins at 16, and the whole has 24
    // bytes. In a nested block they count from the start of the inner table.
    let end = table.byteLength;
    for (const [index, region] of regions.entries()) {
        table.setUint32(index * OFFSET_SIZE, end, true);
        const size = roundUp(region.length, OFFSET_SIZE);
        parts.push(region, new Uint8Array(size - region.length));
        end += size;
    }
    return joinBytes([new Uint8Array(table.buffer), ...parts]);
}

function* buildDocument(assets: Version2Assets): Generator<void, Struct> {
    const pages: Struct[] = [];
    // User widgets that are named join the list meanwhile.
    for (const page of assets.pages) {
        // Building a page can append to assets.pages through getPageIndex. The loop runs over the
        // live array and so reaches the new pages too; over a copy, pages that already have a
        // number would get no record.
        pages.push(buildPage(assets, page));
        yield;
    }
    return new Struct(assets.project, assets.format).list(pages, 'pages');
}

const buildPage = (assets: Version2Assets, page: Page): Struct =>
    buildWidgetStruct(assets, page, WIDGET_TYPE_CONTAINER, part => {
        const overlay = 0;
        // The overlay takes its two bytes even though it is 0 here, because the flags come after
        // it.
        part.widgets(page.components)
            .uint16(overlay)
            .uint8(page.closePageIfTouchedOutside ? CLOSE_PAGE_IF_TOUCHED_OUTSIDE : 0);
    });

function buildBitmap(assets: Version2Assets, bitmap: Bitmap): Uint8Array {
    const { width, height, bpp, pixels } = convertBitmap(assets, bitmap);
    // Four numbers of 16 bits, 8 bytes in all, stand before the pixels.
    const struct = new Struct(bitmap, assets.format).int16(width, 'width').int16(height, 'height').int16(bpp).int16(0).bytes(pixels);
    return layOut(assets, struct);
}

/** The colours that themes change, and the others. */
function buildColors(assets: Version2Assets): Struct {
    const { hasMaster, project, format, otherColors } = assets;
    const toStruct = (text: string, owner: QelObject) => new Struct(owner, format, false).uint16(assets.toColor16(text, owner));
    const themes: readonly Theme[] = hasMaster ? [] : (project.themes ?? []);
    // A Map keeps the order of insertion, and each color got its place from the size of the map at
    // that time. This list is thus in the order that getColorIndex counts in, and must not be
    // sorted.
    const others = hasMaster ? [] : Array.from(otherColors, ([text, { style }]) => toStruct(text, style));
    const themeStructs = themes.map(theme =>
        new Struct(theme, format).pointer(makeText(assets, theme, theme.name, format)).list(theme.colors.map(color => toStruct(color, theme)), 'colors')
    );
    return new Struct(project, format).list(themeStructs, 'themes').list(others, 'colors');
}

/** How many there are, where their addresses begin, and those. */
function buildNames(assets: Version2Assets, named: readonly Asset[]): Struct {
    // The two numbers take 4 bytes each, so the addresses begin at 8, right after them.
    // NAMES_START has to change with anything written before them.
    const struct = new Struct(assets.project, assets.format).uint32(named.length).uint32(NAMES_START);
    // The order is that of the list in which getIndex finds its places, so a name stands where the
    // number in a record points.
    for (const asset of named) struct.pointer(makeText(assets, asset as QelObject, asset.name ?? '', assets.format));
    return struct;
}
