import { decodeEscapes } from '../../../base/common/text.ts';
import { NotFoundComponent } from '../../../pages/common/actions/not-found-component.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { humanizePropertyName } from '../../../project/common/model/labels.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { OldAssets } from './old-assets.ts';
import { makeText, Struct } from './struct.ts';

/** A record of a widget or page. Its fields are what properties of that say. */
export class WidgetStruct extends Struct {
    constructor(
        owner: QelObject,
        readonly assets: OldAssets
    ) {
        super(owner, assets.format);
    }

    /** The number of a global variable. */
    data(propertyName: string): this {
        return this.index(this.assets.getGlobalVariableIndex(this.owner, propertyName), this.describe(propertyName));
    }

    /** The number of a style. That of another property can take its place where there is none. */
    style(propertyName: string, otherProperty?: string): this {
        const index = this.assets.getStyleIndex(this.owner, propertyName);
        if (index === 0 && otherProperty) return this.style(otherProperty);
        return this.index(index, this.describe(propertyName));
    }

    action(propertyName: string): this {
        return this.index(this.assets.getActionIndex(this.owner, propertyName), this.describe(propertyName));
    }

    page(propertyName: string): this {
        return this.index(this.assets.getPageIndex(this.owner, propertyName), this.describe(propertyName));
    }

    bitmap(propertyName: string): this {
        return this.index(this.assets.getBitmapIndex(this.owner, propertyName), this.describe(propertyName), 1);
    }

    /** The address of a text, in which "\n" and the like stand for the characters that they name. */
    text(propertyName: string, defaultText = ''): this {
        const text = String(getProperty(this.owner, propertyName) ?? defaultText);
        return this.pointer(makeText(this.assets, this.owner, decodeEscapes(text), this.format));
    }

    widgets(components: readonly Component[]): this {
        for (const component of components)
            if (component instanceof NotFoundComponent) this.assets.reportError(component, `The widget is left out: nothing is known of the type "${component.type}"`);
        const widgets = components.filter(component => component instanceof Widget);
        return this.list(widgets.map(widget => this.assets.buildWidget(widget)), 'widgets');
    }

    /** What a list or a grid repeats. */
    itemWidget(widget: Widget | undefined, missing: string): this {
        if (!widget) this.assets.reportError(this.owner, missing);
        return this.pointer(widget && this.assets.buildWidget(widget));
    }

    private describe(propertyName: string): string {
        return `number of what "${humanizePropertyName(this.owner, propertyName)}" names`;
    }
}

export type WritePart = { write(part: WidgetStruct, widget: Widget): unknown }['write'];

/** The record of a widget or page: what all have, then the address of the part that only its type has. */
export function buildWidgetStruct(assets: OldAssets, object: Widget | Page, type: number, writePart?: (part: WidgetStruct) => unknown): Struct {
    const struct = new WidgetStruct(object, assets).uint8(type);
    if (object instanceof Widget) struct.data('data').action('action');
    else struct.index(0, '').index(0, '');
    const { left, top, width, height } = object;
    struct.int16(left, 'left position').int16(top, 'top position');
    // Only the first version could have more than 32767.
    const writeSize = (size: number | undefined, name: string) => (assets.format.version === 1 ? struct.uint16(size, name) : struct.int16(size, name));
    writeSize(width, 'width');
    writeSize(height, 'height');
    struct.style('style');
    const part = writePart && new WidgetStruct(object, assets);
    if (part) writePart(part);
    return struct.pointer(part);
}
