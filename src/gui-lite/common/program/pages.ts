/*
 * Turns the widgets of a page into a tree of plain records, with style numbers, rounded places and
 * registered properties. compilePage makes a PageCompiler for each page, which goes down through
 * containers and selects, and then counts how many widgets can show at once. Expressions are
 * compiled by the function in the tools, converted to the kind the property needs and added to the
 * shared Properties. Problems are reported along the way and don't stop the work.
 */
import type { Component } from '../../../pages/common/components/component.ts';
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { getUsedOutputs } from '../../../pages/common/components/used-connectors.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { ContainerWidget } from '../../../widgets/common/containers/container.ts';
import { SelectWidget } from '../../../widgets/common/containers/select.ts';
import { ButtonWidget } from '../../../widgets/common/device/button.ts';
import { RectangleWidget } from '../../../widgets/common/device/rectangle.ts';
import { SwitchWidget } from '../../../widgets/common/device/switch.ts';
import { TextWidget } from '../../../widgets/common/device/text.ts';
import { type Code, defaultOf } from '../values/code.ts';
import { convertTo } from '../values/convert-code.ts';
import type { Problems } from './problems.ts';
import type { LiteProperty, Properties, PropertyKind } from './properties.ts';
import type { Looks } from './styles.ts';

export type WidgetKind = 'text' | 'button' | 'rectangle' | 'switch' | 'select' | 'container';

export interface LiteWidget {
    readonly widget: Widget;
    readonly kind: WidgetKind;
    readonly name: string;
    readonly isClickable: boolean;
    /** In what it stands in. */
    readonly place: { readonly x: number; readonly y: number; readonly w: number; readonly h: number };
    /** Number of its style. */
    readonly style: number;
    /** By their names in the library's header. A missing one means visible, enabled, off or empty. */
    readonly properties: { readonly is_visible?: LiteProperty; readonly text?: LiteProperty; readonly is_enabled?: LiteProperty; readonly is_checked?: LiteProperty };
    /**
     * Present only for a button that has an expression for enabled.
     */
    readonly disabledStyle?: number;
    /** Chooses the child that is shown. */
    readonly selected?: LiteProperty;
    readonly children: readonly LiteWidget[];
}

export interface LitePage {
    readonly page: Page;
    readonly style: number;
    readonly widgets: readonly LiteWidget[];
}

/** The code of an expression in a property of a widget, and what stands there when it has none. */
export type CompileProperty = (widget: Widget, propertyName: string, text: string) => Code | undefined;

/** The library has room for so many widgets at once, and for containers in so many others. */
const MAX_SHOWN = 87;
const MAX_DEPTH = 15;
/** Places and sizes have 16 bits. */
const FARTHEST = 0x7fff;

interface PageTools {
    readonly looks: Looks;
    readonly properties: Properties;
    readonly problems: Problems;
    readonly compile: CompileProperty;
}

/**
 * The first class that the widget is an instance of decides, so a subclass of a listed class would
 * have to stand before it.
 */
const KINDS: readonly [kind: WidgetKind, widgetClass: new () => Widget][] = [
    ['text', TextWidget],
    ['button', ButtonWidget],
    ['rectangle', RectangleWidget],
    ['switch', SwitchWidget],
    ['select', SelectWidget],
    ['container', ContainerWidget]
];

export function compilePage(page: Page, tools: PageTools, components: readonly Component[] = page.components): LitePage {
    const style = tools.looks.getStyleNumber(page.styleObject);
    // A new compiler for each page, so the numbers in the widgets' names start at 1 again.
    const widgets = new PageCompiler(tools).compileAll(components, 0);
    const shown = countShown(widgets);
    if (shown > MAX_SHOWN) tools.problems.report(page, `The page can show ${shown} widgets at once, and the device has room for ${MAX_SHOWN}`);
    return { page, style, widgets };
}

/** Of a select only one child counts. */
function countShown(widgets: readonly LiteWidget[]): number {
    // A select with a text and a container of two texts counts 1 + max(1, 3) = 4. The 0 covers a
    // select without children. Visibility is not looked at, so a widget that may be hidden counts
    // in full.
    const count = ({ kind, children }: LiteWidget): number => 1 + (kind === 'select' ? Math.max(0, ...children.map(count)) : countShown(children));
    return widgets.reduce((sum, widget) => sum + count(widget), 0);
}

class PageCompiler {
    private readonly counts = new Map<WidgetKind, number>();

    constructor(private readonly tools: PageTools) {}

    compileAll(components: readonly Component[], depth: number): LiteWidget[] {
        // Components that are no widgets are passed over silently; a widget without a kind is
        // reported in compile and left out together with its children.
        return components.flatMap(component => (component instanceof Widget ? (this.compile(component, depth) ?? []) : []));
    }

    private compile(widget: Widget, depth: number): LiteWidget | undefined {
        const [kind] = KINDS.find(([, widgetClass]) => widget instanceof widgetClass) ?? [];
        if (!kind) return void this.tools.problems.report(widget, `The device has no ${getComponentName(widget.type)}`);
        const { looks } = this.tools;
        const isHolder = widget instanceof SelectWidget || widget instanceof ContainerWidget;
        // Depth 0 is the page itself, so holders at depths 0 to 14 make the 15 that are allowed,
        // and one at depth 15 is reported.
        if (isHolder && depth >= MAX_DEPTH) this.tools.problems.report(widget, `More than ${MAX_DEPTH} containers are inside of each other`);
        const number = (this.counts.get(kind) ?? 0) + 1;
        // Counted before the children are compiled, so an outer container is container_1 and the
        // one inside it container_2. Names are unique within the page because each kind has its
        // own count.
        this.counts.set(kind, number);
        const { visible } = widget;
        const isSwitchable = widget instanceof ButtonWidget && Boolean(widget.enabled);
        // An expression that isn't there leaves its key out, instead of registering a constant
        // property for it. Only text and button always have the text key, which is undefined when
        // addText finds nothing.
        const properties = {
            ...(visible && { is_visible: this.addProperty(widget, 'visible', visible, 'boolean') }),
            ...((kind === 'text' || kind === 'button') && { text: this.addText(widget) }),
            ...(isSwitchable && { is_enabled: this.addProperty(widget, 'enabled', widget.enabled!, 'boolean') }),
            ...(kind === 'switch' && widget.data && { is_checked: this.addProperty(widget, 'data', widget.data, 'boolean') })
        };
        const [x, y, w, h] = [widget.left, widget.top, widget.width, widget.height].map(Math.round) as [number, number, number, number];
        // Checked after rounding and without regard to the sign, so 32767 and -32767 pass and
        // -32768 is reported.
        if ([x, y, w, h].some(value => Math.abs(value) > FARTHEST)) this.tools.problems.report(widget, `The device has no room for places and sizes beyond ${FARTHEST}`);
        return {
            widget,
            kind,
            place: { x, y, w, h },
            name: `${kind}_${number}`,
            isClickable: kind === 'switch' || isHandled(widget),
            style: looks.getStyleNumber(widget.style),
            properties,
            ...(isSwitchable && { disabledStyle: looks.getStyleNumber(widget.disabledStyle) }),
            ...(kind === 'select' && { selected: this.addProperty(widget, 'data', widget.data || '0', 'integer') }),
            children: isHolder ? this.compileAll(widget.widgets, depth + 1) : []
        };
    }

    private addText(widget: Widget & { text?: string }): LiteProperty | undefined {
        // A widget's text goes before its data. The name is passed on, so that the expression is
        // compiled under the property it was read from.
        const name = widget.text ? 'text' : 'data';
        const text = widget[name];
        return text ? this.addProperty(widget, name, text, 'string') : undefined;
    }

    private addProperty(widget: Widget, propertyName: string, text: string, kind: PropertyKind): LiteProperty {
        const value = this.tools.compile(widget, propertyName, text);
        // Two failures end in the default of the kind: an expression that gave no code, and one
        // that can't be converted. Only the second is reported here. The property exists in both
        // cases, so callers always get one.
        const converted = value && convertTo(value, kind);
        if (value && !converted) this.tools.problems.report(widget, 'The expression must give a number');
        return this.tools.properties.add(kind, converted ?? defaultOf(kind));
    }
}

/** Whether something happens at an event of the widget. */
function isHandled(widget: Widget): boolean {
    const outputs = getUsedOutputs(widget);
    // An action handler is enough by itself; any other kind of handler counts only if its event's
    // output is in use.
    return widget.eventHandlers.some(({ handlerType, eventName }) => handlerType === 'action' || outputs.has(eventName));
}
