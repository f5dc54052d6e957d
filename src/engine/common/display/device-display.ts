import type { Point } from '../../../base/common/geometry.ts';
import type { DrawnBitmap } from '../../../pages/common/device-drawing/drawn.ts';
import { setProject } from '../../../pages/common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { DeviceImage } from '../image/device-image.ts';
import type { PageData } from '../image/widget-image.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowState } from '../run/flow-state.ts';
import './all-widgets.ts';
import { contains, Damage } from './damage.ts';
import type { DisplayInput } from './display-input.ts';
import { DisplayUser } from './display-user.ts';
import { ShownWidget, type WidgetScreen } from './shown-widget.ts';
import { WidgetStyles } from './widget-styles.ts';
import type { ReportError } from './widget-values.ts';

export interface DisplayOptions {
    readonly width: number;
    readonly height: number;
    readonly reportError: ReportError;
    /** The number of the flow that a page with this name has; -1: there is none. The image has no names of pages. */
    findPage(name: string): number;
    /** Where the picture is drawn; absent: in memory of its own. */
    readonly picture?: Uint8ClampedArray<ArrayBuffer> | undefined;
}

/** The display of a device: it draws the pages of a built project, and lets the user work with them. */
export class DeviceDisplay implements WidgetScreen {
    readonly width: number;
    readonly height: number;
    readonly styles: WidgetStyles;
    readonly damage: Damage;
    readonly reportError: ReportError;
    private readonly surface: Surface;
    readonly layers: ShownWidget[] = [];
    private readonly user = new DisplayUser(this);
    private readonly pages = new Map<FlowState, ShownWidget>();
    private page: ShownWidget | undefined;
    /** Where the user goes back to by touching what is beside a small page. */
    private pageBefore: ShownWidget | undefined;
    private lastFrame: number;

    constructor(
        readonly engine: Engine,
        private readonly image: DeviceImage,
        private readonly options: DisplayOptions
    ) {
        const { width, height, reportError } = options;
        this.width = width;
        this.height = height;
        this.reportError = reportError;
        this.styles = new WidgetStyles(image.resources, engine.context);
        this.damage = new Damage({ left: 0, top: 0, width, height });
        this.surface = new Surface(width, height, options.picture);
        this.lastFrame = engine.clock.now();
    }

    /** As it was last drawn: red, green, blue and opacity of each pixel. */
    get picture(): Uint8ClampedArray<ArrayBuffer> {
        return this.surface.data;
    }

    /** Nothing is shown of a project that has no such page. */
    showPage(flowIndex: number): void {
        if (this.image.pages[flowIndex]) this.engine.pages.show(flowIndex);
    }

    /** Takes what the user has done and lets time go on. Answers the picture, always in the same place, if it has changed. */
    showFrame(input: DisplayInput): Uint8ClampedArray<ArrayBuffer> | undefined {
        this.turnToPage();
        this.user.take(input);
        // The user may have turned to another one.
        this.turnToPage();
        const now = this.now();
        const elapsed = now - this.lastFrame;
        this.lastFrame = now;
        if (this.styles.refresh(now)) this.damage.addAll();
        if (this.page) {
            this.layers.splice(0, Infinity, this.page);
            this.page.show(this.page.data, elapsed);
        }
        return this.draw() ? this.picture : undefined;
    }

    private turnToPage(): void {
        const state = this.engine.pages.shown;
        if (!state || state === this.page?.state) return;
        const data = this.image.pages[state.flowIndex];
        if (!data) return;
        this.user.forget();
        this.page?.hide();
        this.pageBefore = this.page;
        let page = this.pages.get(state);
        if (!page) this.pages.set(state, (page = new ShownWidget(this, data, state, [])));
        this.page = page;
        this.damage.addAll();
    }

    private draw(): boolean {
        const areas = this.damage.take();
        // Colours of an image fit the display already.
        if (areas.length > 0) setProject(undefined);
        for (const area of areas) this.drawArea(area);
        return areas.length > 0;
    }

    private drawArea(area: ObjectRect): void {
        this.surface.part(area.left, area.top, area.width, area.height).clear();
        for (const layer of this.layers) layer.paint(this.surface, area);
    }

    // For the user

    now(): number {
        return this.engine.clock.now();
    }

    *under(point: Point): Generator<ShownWidget> {
        for (const layer of [...this.layers].reverse()) yield* layer.under(point);
    }

    *eachWidget(widgets: readonly ShownWidget[] = this.page?.inside ?? []): Generator<ShownWidget> {
        for (const widget of widgets) {
            if (!widget.isShown) continue;
            yield widget;
            yield* this.eachWidget(widget.inside);
        }
    }

    onPressOutside(point: Point): void {
        const { page, pageBefore } = this;
        if (page && pageBefore && (page.data as PageData).closesIfTouchedOutside && !contains(page.rect, point)) this.engine.pages.show(pageBefore.state.flowIndex);
    }

    // For widgets

    get pressed(): ShownWidget | undefined {
        return this.user.pressed;
    }

    get focused(): ShownWidget | undefined {
        return this.user.focused;
    }

    get isFocusVisible(): boolean {
        return this.user.isFocusVisible;
    }

    getBitmap(bitmap: unknown): DrawnBitmap | undefined {
        const { resources } = this.image;
        return resources.getBitmap(typeof bitmap === 'string' ? resources.findBitmap(bitmap) : Number(bitmap));
    }

    getPage(page: unknown): { page: PageData; flowIndex: number } | undefined {
        const flowIndex = typeof page === 'string' ? this.options.findPage(page) : Number(page) - 1;
        const found = this.image.pages[flowIndex];
        return found && { page: found, flowIndex };
    }
}
