import { getArrayAndObjectProperties, valueOf } from '../../../project/common/model/visit-objects.ts';
import { isObjectList, rawElements } from '../../../project/common/model/object-list.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { Widget } from '../widgets/widget.ts';
import type { Page } from './page.ts';
import { isPageWidget } from './page-widget.ts';

/** More than one inside the other, and what draws them has no room left on its stack. */
const DEEPEST = 200;

/** Of those that other pages bring along: ten pages that each show the one before ten times are billions. */
const MOST_SHOWN = 20_000;

interface Extent {
    depth: number;
    /** Its own ones, and those that it shows. */
    widgets: number;
    shown: number;
}

/** A file of a few kilobytes can hold a page that nobody lives to see drawn. Throws for such a one, with what the user should know. */
export function checkDrawable(page: Page): void {
    const { depth, shown } = measure(page, new Map());
    if (depth > DEEPEST) throw new Error(`The page "${page.name}" isn't drawn: more than ${DEEPEST} of its widgets are inside each other.`);
    if (shown > MOST_SHOWN) throw new Error(`The page "${page.name}" isn't drawn: the pages that it shows have more than ${MOST_SHOWN} widgets together.`);
}

/** A page that is inside itself isn't drawn there. */
function measure(page: Page, known: Map<Page, Extent>): Extent {
    const extent = { depth: 0, widgets: 0, shown: 0 };
    known.set(page, extent);
    let [depth, own, others] = [0, 0, 0];
    for (const [widget, level] of visitWidgets(page)) {
        const inner = isPageWidget(widget) && widget.shownPage;
        const inside = inner ? (known.get(inner) ?? measure(inner, known)) : undefined;
        depth = Math.max(depth, level + (inside?.depth ?? 0));
        own++;
        others += inside?.widgets ?? 0;
    }
    return Object.assign(extent, { depth, widgets: own + others, shown: others });
}

/** Each widget, and how many are around it, itself included. */
function* visitWidgets(page: Page): Generator<[widget: Widget, level: number]> {
    const waiting = rawElements(page.components).map((component): [QelObject, number] => [component, 1]);
    for (let next = waiting.pop(); next; next = waiting.pop()) {
        const [widget, level] = next;
        if (!(widget instanceof Widget)) continue;
        yield [widget, level];
        for (const property of getArrayAndObjectProperties(widget)) {
            const value = valueOf(widget, property);
            // A list has a single one, which it repeats.
            for (const child of isObjectList(value) ? rawElements(value) : [value]) if (child instanceof Widget) waiting.push([child, level + 1]);
        }
    }
}
