/*
 * Turns the names that objects hold in their properties into the numbers that version 1 records
 * store. The public methods choose the list to search, and getIndex does the search: 0 means none,
 * and a name that isn't found is reported and gives 0 as well. Styles go their own way, because a
 * property can hold a Style object instead of a name. Building a widget passes this object on, so
 * that the writers can ask it for numbers.
 */
import type { Page } from '../../../../pages/common/pages/page.ts';
import { Style } from '../../../../pages/common/styles/style.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { propertyNotFoundMessage } from '../../../../project/common/messages/property-messages.ts';
import { getProperty } from '../../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { Asset } from '../../../../project/common/model/collections.ts';
import { OldAssets } from '../old-assets.ts';
import type { Format, Struct } from '../struct.ts';
import { buildWidget } from './widgets.ts';

const DEFAULT_STYLE = 'default';

/** Everything is named by its place in the project, counted from 1. Other projects and configurations don't count. */
export class Version1Assets extends OldAssets {
    /**
     * Addresses of 2 bytes reach no further than 0xffff, so the capacity and addressSize belong
     * together. An index has one byte, which holds numbers up to 255.
     */
    readonly format: Format = { version: 1, addressSize: 2, countSize: 1, indexSize: 1, alignment: 1, capacity: 0xffff };

    get userWidgets(): readonly Page[] {
        return this.project.pages.filter(({ isUsedAsUserWidget }) => isUsedAsUserWidget);
    }

    get pages(): readonly Page[] {
        return this.project.pages.filter(({ isUsedAsUserWidget }) => !isUsedAsUserWidget);
    }

    getGlobalVariableIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.project.variables?.globalVariables, object, propertyName);
    }

    getActionIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.project.actions, object, propertyName);
    }

    getPageIndex(object: QelObject, propertyName: string): number {
        // The position counts among user widgets only: after two ordinary pages, the first user
        // widget still has number 1.
        return this.getIndex(this.userWidgets, object, propertyName);
    }

    getFontIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.project.fonts, object, propertyName);
    }

    getBitmapIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.project.bitmaps, object, propertyName);
    }

    private getIndex(assets: readonly Asset[] = [], object: QelObject, propertyName: string): number {
        const wanted: unknown = getProperty(object, propertyName);
        if (!wanted) return 0;
        // The first asset of that name wins. When there is none, findIndex gives -1, and adding 1
        // below makes that the 0 for "none".
        const position = assets.findIndex(({ name }) => name === wanted);
        if (position < 0) this.report(propertyNotFoundMessage(object, propertyName));
        return position + 1;
    }

    /** Widgets name a style of the project, and have no values of their own. */
    getStyleIndex(object: QelObject, propertyName: string): number {
        const style: Style | string | undefined = getProperty(object, propertyName);
        // Only the main style falls back to the default one; other style properties may stay empty
        // and then give 0.
        if (!style) return propertyName === 'style' ? this.defaultStyleIndex : 0;
        if (!(style instanceof Style)) return this.getIndex(this.project.allStyles, object, propertyName);
        const { parentStyle } = style;
        // A style without a parent isn't in the list either: indexOf gives -1, and the number
        // becomes 0.
        const index = this.project.allStyles.indexOf(parentStyle!) + 1;
        // A parent that is named but not found is reported by itself. Otherwise a style that
        // differs from its parent, or has none, is reported because the record can carry only the
        // parent's number, which is returned all the same.
        if (style.useStyle && index === 0) this.report(propertyNotFoundMessage(style, 'useStyle'));
        else if (!parentStyle || !style.compareTo(parentStyle))
            this.reportPropertyError(object, propertyName, 'Devices of version 1 know only the styles of the project: what this widget sets itself is lost');
        return index;
    }

    private get defaultStyleIndex(): number {
        // Gives 0 when the project has no style of that name.
        return this.project.allStyles.findIndex(({ name }) => name === DEFAULT_STYLE) + 1;
    }

    buildWidget(widget: Widget): Struct {
        return buildWidget(this, widget);
    }
}
