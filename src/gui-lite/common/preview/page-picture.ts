/*
 * Compiles a page of the editor anew for each picture, writes it into a module of its own and lets
 * that module draw it. While drawing, the module asks back for texts and flags by number, and the
 * answers come from the properties of the latest `draw`. The order in `draw` matters: compiling
 * fills looks and properties, `clear` empties the memory, then looks, colours and page are
 * written, and only then is the page started and shown. Events are ignored and the clock stands at
 * 0, so time changes nothing in the picture.
 */
import type { ExpressionScope } from '../../../flow/common/expression/expression-scope.ts';
import { getExpressionScope } from '../../../flow/common/expression/object-scope.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { SelectWidget } from '../../../widgets/common/containers/select.ts';
import { LiteModule } from '../module/lite-module.ts';
import { writeColors, writeLooks, WrittenPage } from '../module/write-program.ts';
import { compilePage, type LiteWidget } from '../program/pages.ts';
import { Problems } from '../program/problems.ts';
import { Properties } from '../program/properties.ts';
import { Looks } from '../program/styles.ts';
import { type Code, textLiteral } from '../values/code.ts';
import { compileExpression } from '../values/compile-expression.ts';
import { evaluateCode } from '../values/evaluate-code.ts';

/** Draws a page as the device would, while it is edited. No flow runs: an expression that isn't constant stands there as it is written. */
export class PagePicture {
    private readonly module: LiteModule;
    /**
     * Replaced by each `draw`, and needed as long as the module may ask for values, since the
     * numbers in its memory are places in this list.
     */
    private properties = new Properties();

    constructor(
        compiled: object,
        private readonly page: Page
    ) {
        // Looks up `this.properties` and `this.module` at the time of the call: the list changes
        // with each `draw`, and the module is assigned only after its constructor has returned.
        // Number 1 is the first of the list. Variables read as 0, and formatting goes back into
        // the same module.
        const read = (number: number) => evaluateCode(this.properties.list[number - 1]!.value, { read: () => 0, formatText: (format, values) => this.module.formatText(format, values) });
        const host = { getText: (number: number) => String(read(number)), getFlag: (number: number) => Boolean(read(number)), onEvent: () => {}, getTick: () => 0 };
        this.module = new LiteModule(compiled, host, page.width, page.height);
    }

    /**
     * In whole pixels, as the module took it when this object was made: 240.4 gives 240, and 0
     * gives 1. A later change of the page's width doesn't reach it.
     */
    get width(): number {
        return this.module.width;
    }

    /** Reads all of the project that the picture depends on. */
    draw(flowContext: FlowContext): Uint8ClampedArray<ArrayBuffer> | undefined {
        const { module, page } = this;
        const project = getProject(page);
        const problems = new Problems();
        const looks = new Looks(project, problems);
        this.properties = new Properties();
        // What comes from the palette is there before the page has it.
        const { dragComponent } = flowContext.viewState;
        const components = dragComponent ? [...page.components, dragComponent] : page.components;
        const compiled = compilePage(page, { looks, properties: this.properties, problems, compile: compileForEditor }, components);
        // Left before `clear`, so the module keeps what it had. The caller gets undefined here
        // just as when there is no new picture.
        if (looks.styles.length === 0) return undefined;
        module.clear();
        writeLooks(module, looks);
        const colors = writeColors(module, looks);
        // Without a match this is -1, which becomes 0 below: the first theme, and LiteColors makes
        // sure that there is one.
        const theme = looks.colors.themes.findIndex(({ name }) => name === getProjectStore(project).currentTheme?.name);
        module.functions._setColors!(colors[Math.max(theme, 0)]!, looks.colors.list.length);
        const widgets = arrange(compiled.widgets, flowContext);
        // The arranged copies are what gets written, so `show` can find them. The properties must
        // be the list that `read` uses, or the numbers would lead to other values.
        const written = WrittenPage.write(module, { ...compiled, widgets }, this.properties);
        written.start();
        written.show(({ widget }) => (widget as SelectWidget).getSelectedIndex(flowContext));
        return module.takePicture();
    }
}

/** As they stand while the user moves some of them, without those that the editor hides. */
function arrange(widgets: readonly LiteWidget[], { viewState }: FlowContext): LiteWidget[] {
    const { dragOffset } = viewState;
    const arrangeOne = (widget: LiteWidget): LiteWidget => {
        const { kind, children, place } = widget;
        // What is inside of a moving one goes with it.
        if (dragOffset && viewState.isObjectIdSelected(getId(widget.widget))) return { ...widget, place: { ...place, x: place.x + Math.round(dragOffset.x), y: place.y + Math.round(dragOffset.y) } };
        // The children of a select are not filtered, because the selected index counts all of
        // them. If the first were left out for being hidden, index 1 would show the third child
        // instead of the second.
        return { ...widget, children: kind === 'select' ? children.map(arrangeOne) : arrangeAll(children) };
    };
    const arrangeAll = (all: readonly LiteWidget[]) => all.filter(({ widget }) => !widget.hiddenInEditor).map(arrangeOne);
    return arrangeAll(widgets);
}

/** What can be seen later can be seen here, and what can be pressed looks like that. */
function compileForEditor(widget: Widget, propertyName: string, text: string): Code | undefined {
    if (propertyName === 'visible') return { kind: 'literal', type: 'boolean', value: true };
    const scope: ExpressionScope = getExpressionScope(widget);
    try {
        return compileExpression(scope, () => undefined, text);
    } catch {
        if (propertyName === 'enabled') return { kind: 'literal', type: 'boolean', value: true };
        const isText = !(widget instanceof SelectWidget) && 'text' in widget;
        // For a widget with a text, `counter` becomes the text {counter}. Elsewhere, and for a
        // select in any case, it is 0, which `getFlag` answers as false.
        return isText ? textLiteral(`{${text}}`) : { kind: 'literal', type: 'integer', value: 0 };
    }
}
