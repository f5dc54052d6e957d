/*
 * Turns each page into a static structure of its widgets, a function that passes them to the
 * library, and an event handler if the page has events. The structure is flat, with nested widgets
 * beside their parents, while the calls in the page function follow the tree. The declaration has
 * to be written before the function, which takes addresses in the structure. What happens on an
 * event is left to the shared `StepPrinter`, which also writes the structure of local variables
 * through its `VariablePrinter`.
 */
import type { Build } from '../../../build/common/code/code-text.ts';
import type { LiteWidget } from '../program/pages.ts';
import type { EventSteps, ProgramPage } from '../program/program.ts';
import type { Names } from './names.ts';
import type { StepPrinter } from './print-steps.ts';

/** The widget and all inside of it. */
const withChildren = (widget: LiteWidget): LiteWidget[] => [widget, ...widget.children.flatMap(withChildren)];

/** Writes pages as structures, which stay in the memory for programs, and functions that show them. */
export class PagePrinter {
    constructor(
        private readonly names: Names,
        private readonly steps: StepPrinter
    ) {}

    writeDeclaration(build: Build, { page: { name }, widgets, locals }: ProgramPage): void {
        // Members and values are both written from this one list. As nested widgets land in the
        // same structure, a widget name may occur just once on a page, however deep it lies.
        const all = widgets.flatMap(withChildren);
        build.line(`// Page ${name}`);
        build.blockStart('static const struct {');
        for (const widget of all) build.line(`qelgui_${widget.kind}_t ${widget.name};`);
        // Standard C has no structure without members, so a page without widgets gets one, with
        // the 0 below as its value.
        if (all.length === 0) build.line('char unused;');
        // Steps back so that the brace that ends the type and the one that opens the values share
        // a line: `} main_widgets = {`.
        build.unindent();
        build.blockStart(`} ${name}_widgets = {`);
        for (const widget of all) this.writeWidget(build, widget);
        if (all.length === 0) build.line('0');
        build.blockEnd('};');
        if (locals.length > 0) {
            build.line('');
            this.steps.variables.writeStructure(build, 'static struct', `${name}_page_local_vars`, locals);
        }
        build.line('');
        // Announced here because the `show_page_` functions and the steps that show a page name
        // this function before its body is written.
        build.line(`static void ${name}_page(qelgui_ctx_t *ctx);`);
        build.line('');
    }

    /**
     * `is_visible` is taken out of the properties because it belongs into `.base`, while the
     * others are fields of the widget's own type.
     */
    private writeWidget(build: Build, { name, place: { x, y, w, h }, isClickable, style, properties: { is_visible: visible, ...own }, disabledStyle }: LiteWidget): void {
        build.blockStart(`.${name} = {`);
        build.blockStart('.base = {');
        if (isClickable) build.line('.flags = QELGUI_WIDGET_FLAG_CLICKABLE,');
        build.line(`.x = ${x}, .y = ${y}, .w = ${w}, .h = ${h},`);
        build.line(`.style = ${this.names.styles[style]},`);
        if (visible) build.line(`.is_visible = ${visible.name},`);
        build.blockEnd('},');
        // The field gets the constant of the property, not its value; the accessors look the value
        // up while the program runs. A property that isn't set is left out, and C fills the field
        // with 0, which is `_PROP_NONE`.
        for (const [field, property] of Object.entries(own)) if (property) build.line(`.${field} = ${property.name},`);
        if (disabledStyle !== undefined) build.line(`.disabled_style = ${this.names.styles[disabledStyle]},`);
        build.blockEnd('},');
    }

    writeFunction(build: Build, { page: { name }, style, widgets, events }: ProgramPage): void {
        // The handler is a static function without a prototype, so its body has to come before the
        // page function that passes it on. A page without events passes NULL.
        const handler = events.length > 0 ? `${name}_page_on_event` : 'NULL';
        build.line(`// Page ${name}`);
        if (events.length > 0) {
            build.line('');
            build.blockStart(`static void ${handler}(qelgui_event_info_t *event) {`);
            for (const event of events) this.writeEvent(build, name, event);
            build.blockEnd('}');
        }
        build.line('');
        build.blockStart(`static void ${name}_page(qelgui_ctx_t *ctx) {`);
        build.line(`qelgui_start_page(ctx, &${name}_widgets, ${this.names.styles[style]}, ${handler});`);
        for (const widget of widgets) writeCall(build, name, widget);
        build.line('qelgui_end_page(ctx);');
        build.blockEnd('}');
        build.line('');
    }

    private writeEvent(build: Build, page: string, { widget, events, steps }: EventSteps): void {
        // With several events the `||` chain gets parentheses, since `&&` binds more tightly in C:
        // without them, the second event would match on whichever widget it happened.
        const types = events.map(event => `event->type == QELGUI_EVENT_${event}`).join(' || ');
        build.blockStart(`if (event->widget == &${page}_widgets.${widget.name}.base && ${events.length > 1 ? `(${types})` : types}) {`);
        this.steps.write(build, steps);
        build.blockEnd('}');
    }
}

/**
 * A `select` or `container` is enclosed by a begin and an end call, with its children in between;
 * for other kinds a single call is enough.
 */
function writeCall(build: Build, page: string, widget: LiteWidget): void {
    const { kind, name, children, selected } = widget;
    const place = `&${page}_widgets.${name}`;
    if (kind !== 'select' && kind !== 'container') return build.line(`qelgui_${kind}(ctx, ${place});`);
    // The block keeps `selected` local. Two of these widgets side by side would otherwise declare
    // the same variable twice.
    if (kind === 'select') build.blockStart('{');
    build.line(`qelgui_${kind}_begin(ctx, ${place});`);
    if (kind === 'container') {
        build.blockStart('{');
        for (const child of children) writeCall(build, page, child);
        build.blockEnd('}');
    } else if (children.length > 0) {
        // Read once before the comparisons, and not declared at all without children, where
        // nothing would use it. A widget with children must have its `selected` property.
        build.line(`int selected = ctx->get_int_prop(${selected!.name});`);
        for (const [position, child] of children.entries()) {
            if (position > 0) build.unindent();
            // The position of a child is the number that shows it. With three children, 0 to 2
            // each show one, and another number shows none.
            build.blockStart(`${position > 0 ? '} else ' : ''}if (selected == ${position}) {`);
            writeCall(build, page, child);
        }
        build.blockEnd('}');
    }
    build.line(`qelgui_${kind}_end(ctx, ${place});`);
    if (kind === 'select') build.blockEnd('}');
}
