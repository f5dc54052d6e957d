/*
 * Builds the tree of records for the document of version 1, whose root has two lists: user widgets
 * and pages. Nothing has its address or bytes yet: `placeStructs` and then `writeStructs` see to
 * that, and the latter reports numbers out of range. The generator pauses after each page, so that
 * long work can be cut into slices.
 */
import { DataContext } from '../../../../flow/common/data-context.ts';
import type { Page } from '../../../../pages/common/pages/page.ts';
import { Struct } from '../struct.ts';
import { buildWidgetStruct, WidgetStruct } from '../widget-struct.ts';
import { findPageTransparentRectangles } from './transparent-rectangles.ts';
import type { Version1Assets } from './version1-assets.ts';
import { WIDGET_TYPE_CONTAINER } from './widgets.ts';

/** The user widgets, then the pages. */
export function* buildDocument(assets: Version1Assets): Generator<void, Struct> {
    const dataContext = new DataContext(assets.project);
    const [userWidgets, pages]: Struct[][] = [[], []];
    for (const page of assets.userWidgets) {
        // A user widget is just the list of its components. Unlike a page it has no container
        // record and no parts without widgets.
        userWidgets.push(new WidgetStruct(page, assets).widgets(page.components));
        yield;
    }
    for (const page of assets.pages) {
        pages.push(buildPage(assets, page, dataContext));
        yield;
    }
    return new Struct(assets.project, assets.format).list(userWidgets, 'user widgets').list(pages, 'pages');
}

function buildPage(assets: Version1Assets, page: Page, dataContext: DataContext): Struct {
    return buildWidgetStruct(assets, page, WIDGET_TYPE_CONTAINER, part => {
        // Edges may be negative, sizes may not. What doesn't fit is reported for the page.
        const transparent = findPageTransparentRectangles(page, dataContext).map(({ left, top, width, height }) =>
            new Struct(page, assets.format)
                .int16(left, 'left edge of a part without widgets')
                .int16(top, 'top edge of a part without widgets')
                .uint16(width, 'width of a part without widgets')
                .uint16(height, 'height of a part without widgets')
        );
        part.widgets(page.components)
            .list(transparent, 'parts without widgets')
            .uint8(page.closePageIfTouchedOutside ? 1 : 0);
    });
}
