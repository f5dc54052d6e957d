import { findBitmap, findFont } from '../../../project/common/project/assets.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { CodeGenerator } from '../../../lvgl-widgets/common/code/lvgl-code.ts';
import { getLvglIdentifiers } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import { getObjectTable, ObjectTable, setObjectTable } from '../../../lvgl-widgets/common/names/object-table.ts';
import { escapeCString } from '../../../lvgl-widgets/common/properties/c-strings.ts';
import { BUILT_IN_FONTS } from '../../../lvgl-widgets/common/styles/catalog.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { Build } from '../code/code-text.ts';
import { BuildLVGLCode } from './build-lvgl-code.ts';
import { toColorExpression } from './colors.ts';
import { LvglNames, toVariableName } from './lvgl-names.ts';
import { type InnerState, StateVariables } from './page-state.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';

type Write = () => void;

/** A part of an object that is kept for later changes, such as the needle of a meter. */
export interface StateVariable {
    id: string;
    type: string;
    name: string;
}

export interface PageCode {
    events: string;
    create: string;
    tick: string;
}

/**
 * Writes the C code that makes the screens of a project. Code that runs later reaches objects through the table `objects`. Which ones it
 * reaches is known only when everything has been written, so all pages are written twice: first to find that out.
 */
export class LVGLBuild implements CodeGenerator {
    readonly names: LvglNames;
    readonly code: BuildLVGLCode;
    readonly pages: readonly Page[];
    currentPage!: Page;
    readonly stateVariables = new Map<Page, StateVariables>();
    /** As far as they are known: only after the first pass those are all. */
    readonly innerStates = new Map<Page, readonly InnerState[]>();
    /** What a change of the theme sets again: in the widget of a page, or in a named style. */
    readonly colorUpdates: { page: Page | undefined; widget: LVGLWidget | undefined; write: Write }[] = [];
    readonly animations = new Map<string, { name: string; settings: [name: string, value: number][] }>();
    /** Names of the functions that the code needs beside those of LVGL. */
    readonly helpers = new Set<string>();
    readonly pageCodes = new Map<Page, PageCode>();
    /** The images that widgets, styles and flows name. */
    readonly shownImages = new Set<Bitmap>();
    private readonly reached = new Set<LVGLWidget>();
    private readonly watched = new Set<LVGLWidget>();
    private isFirstPass = true;
    private output = new Build();
    private ticks: Write[] = [];
    private afterPage: Write[] = [];
    private eventHandlers = new Map<LVGLWidget, { eventName: string; write: Write }[]>();
    /** What the objects of a page call for one of their events alone. */
    callbacks: { name: string; write: Write }[] = [];

    constructor(readonly assets: Assets) {
        this.output.startBuild();
        this.pages = getLvglIdentifiers(assets.project).pages;
        this.names = new LvglNames(assets.project);
        this.code = new BuildLVGLCode(this);
    }

    get project(): Project {
        return this.assets.project;
    }

    get hasFlowSupport(): boolean {
        return this.project.projectTypeTraits.hasFlowSupport;
    }

    get version(): LvglVersion {
        return getLvglVersion(this.project);
    }

    get table(): ObjectTable {
        return getObjectTable(this.assets, this.project);
    }

    /** Finds out what code reaches. To be called before anything asks for the numbers of objects. */
    *findReachedObjects(writePage: (build: LVGLBuild, page: Page) => PageCode): Generator<void> {
        for (const page of this.pages) {
            writePage(this, page);
            yield;
        }
        this.isFirstPass = false;
        this.innerStates.clear();
        setObjectTable(this.assets, new ObjectTable(this.project, this.reached, this.watched));
    }

    *writePages(writePage: (build: LVGLBuild, page: Page) => PageCode): Generator<void> {
        for (const page of this.pages) {
            this.pageCodes.set(page, writePage(this, page));
            yield;
        }
    }

    // Text

    line(text = ''): void {
        if (text) this.output.line(text);
        else this.output.text('\n');
    }

    /** The name of something: it stays in its line. C can read "??/" as a backslash. */
    comment(text: string): void {
        this.line(`// ${text.replace(/[\r\n\\]|\?\?\//g, ' ')}`);
    }

    /** As it stands, with its indentation. */
    text(text: string): void {
        this.output.text(text);
    }

    block(start: string, write: Write, end = '}'): void {
        this.output.blockStart(start);
        write();
        this.output.blockEnd(end);
    }

    /** Writes what uses the widget's object: LVGL may have deleted it, as when the user closes a message box. */
    ifThere(widget: LVGLWidget, write: Write): void {
        this.block(`if (${this.getLvglObjectAccessor(widget)}) {`, write);
    }

    indent(): void {
        this.output.indent();
    }

    unindent(): void {
        this.output.unindent();
    }

    /** What is written meanwhile, apart from everything else. */
    capture(write: Write, levels = 0): string {
        const { output } = this;
        this.output = new Build();
        this.output.startBuild();
        for (let level = 0; level < levels; level++) this.output.indent();
        try {
            write();
            return this.output.result;
        } finally {
            this.output = output;
        }
    }

    // What pages collect

    beginPage(page: Page): void {
        this.currentPage = page;
        this.ticks = [];
        this.afterPage = [];
        this.eventHandlers = new Map();
        this.callbacks = [];
    }

    addTickCallback(write: Write): void {
        this.ticks.push(write);
    }

    writeTicks(): void {
        for (const write of this.ticks) write();
    }

    postBuildAdd(write: Write): void {
        this.afterPage.push(write);
    }

    postBuildEnd(): void {
        for (const write of this.afterPage) write();
    }

    addEventHandler(widget: LVGLWidget, eventName: string, write: Write): void {
        const handlers = this.eventHandlers.get(widget) ?? [];
        handlers.push({ eventName, write });
        this.eventHandlers.set(widget, handlers);
    }

    addCallback(widget: LVGLWidget, write: Write): string {
        const name = this.names.getEventCallback(widget, this.currentPage, this.callbacks.length);
        this.callbacks.push({ name, write });
        return name;
    }

    hasEventHandler(widget: LVGLWidget): boolean {
        return this.eventHandlers.has(widget);
    }

    get handledEvents(): ReadonlyMap<LVGLWidget, { eventName: string; write: Write }[]> {
        return this.eventHandlers;
    }

    // Objects

    /** Gives the widget's object a place in the table, though no code reaches it, so that its end is noticed. */
    watch(widget: LVGLWidget): void {
        if (this.isFirstPass) this.watched.add(widget);
    }

    /** An expression that leads to the object from everywhere in the code of its page. 0 once LVGL has deleted the object. */
    getLvglObjectAccessor(widget: LVGLWidget): string {
        if (this.isFirstPass) {
            this.reached.add(widget);
            return 'obj';
        }
        const flow = getFlow(widget) as Page;
        const index = this.table.getIndex(widget, flow);
        if (index < 0) {
            this.assets.reportError(widget, 'Widget accessor not found');
            return '0';
        }
        if (flow.isUsedAsUserWidget) return `((lv_obj_t **)&objects)[startWidgetIndex + ${index}]`;
        return `objects.${this.names.getMembers(this.table)[index]}`;
    }

    /** The same from code of the screen, for a widget of a page whose objects begin at this number there. */
    getObjectOnScreen(widget: LVGLWidget, start: number): string {
        if (this.isFirstPass) return this.getLvglObjectAccessor(widget);
        return `objects.${this.names.getMembers(this.table)[start + this.table.getIndex(widget, getFlow(widget))]}`;
    }

    /** Keeps the object that was just made, if anything reaches it. */
    buildWidgetAssign(widget: LVGLWidget): void {
        const isKept = !this.isFirstPass && this.table.getIndex(widget, getFlow(widget)) >= 0;
        if (isKept) this.line(`${this.getLvglObjectAccessor(widget)} = obj;`);
    }

    getWidgetObjectIndex(widget: LVGLWidget): number {
        return this.isFirstPass ? 0 : this.table.getIndex(widget, getFlow(widget));
    }

    /** Keeps a part of an object under this name, or one like it. */
    genStateVar(id: string, type: string, wanted: string): string {
        let variables = this.stateVariables.get(this.currentPage);
        if (!variables) this.stateVariables.set(this.currentPage, (variables = new StateVariables()));
        return `state->${variables.get(id, type, toVariableName(wanted)).name}`;
    }

    labelMeterTicks(propertyName: string): void {
        const { widget } = this.code;
        this.addEventHandler(widget, 'DRAW_PART_BEGIN', () => {
            const place = `${this.assets.getComponentIndex(widget)}, ${this.assets.getComponentPropertyIndex(widget, propertyName)}`;
            this.line('lv_obj_draw_part_dsc_t *draw_part_dsc = lv_event_get_draw_part_dsc(e);');
            this.line('if (draw_part_dsc->class_p != &lv_meter_class) return;');
            this.line('if (draw_part_dsc->type != LV_METER_DRAW_PART_TICK) return;');
            this.line('g_qelFlowLvlgMeterTickIndex = draw_part_dsc->id;');
            this.line(`const char *temp = evalTextProperty(flowState, ${place}, "Failed to evaluate scale label in Meter widget");`);
            this.block('if (temp) {', () => {
                this.line('static char label[32];');
                this.line('strncpy(label, temp, sizeof(label));');
                this.line('label[sizeof(label) - 1] = 0;');
                this.line('draw_part_dsc->text = label;');
                this.line('draw_part_dsc->text_length = sizeof(label);');
            });
        });
    }

    // Colours, images, fonts

    buildColors<T>(object: QelObject, colors: readonly string[], getParams: () => T, apply: (colors: string[], params: T) => void, update: (colors: string[], params: T) => void): void {
        const expressions = (theme: string) => colors.map(color => toColorExpression(this.project, color, theme));
        const now = expressions(this.hasFlowSupport ? 'qel_flow_get_selected_theme_index()' : 'active_theme_index');
        const params = getParams();
        apply(now.map(({ text }) => text), params);
        if (!now.some(({ isFromTheme }) => isFromTheme)) return;
        const page = getFlow(object) as Page | undefined;
        const widget = page && this.code.widget;
        if (widget) this.watch(widget);
        if (this.isFirstPass) return;
        // Each instance of a user widget writes it again.
        const next = expressions('theme_index').map(({ text }) => text);
        this.colorUpdates.push({ page, widget, write: this.code.later(() => update(next, params)) });
    }

    get isImageBinary(): boolean {
        return this.project.settings.build.imageExportMode === 'binary';
    }

    getImageAccessor(object: QelObject, name: string | undefined): string | undefined {
        const bitmap = findBitmap(getProject(object), name) as Bitmap | undefined;
        if (!bitmap?.image) return undefined;
        if (bitmap !== object) this.shownImages.add(bitmap);
        if (!this.isImageBinary) return `&${this.names.getImageVariable(bitmap)}`;
        return escapeCString(this.getPathOnDevice(this.names.getImageFile(bitmap)));
    }

    /** Where the device finds a file that this build makes. */
    getPathOnDevice(name: string): string {
        const { fileSystemPath = '' } = this.project.settings.build;
        const separator = /[\\/]$/.test(fileSystemPath) ? '' : fileSystemPath.includes('\\') ? '\\' : '/';
        return `${fileSystemPath}${separator}${name}.bin`;
    }

    getFontAccessor(object: QelObject, name: string): string | undefined {
        if (BUILT_IN_FONTS.includes(name)) return `&lv_font_${name.toLowerCase()}`;
        const font = findFont(getProject(object), name) as Font | undefined;
        if (!font) return undefined;
        return `${this.isFontPointer(font) ? '' : '&'}${this.names.getFontVariable(font)}`;
    }

    /** Such fonts are made on the device. */
    isFontPointer(font: Font): boolean {
        return this.project.settings.build.fontExportMode === 'binary' || font.lvglUseFreeType;
    }

    /** An animation with these settings, of which there is one. */
    createAnimation(settings: [name: string, value: number][]): string {
        const key = JSON.stringify(settings);
        let animation = this.animations.get(key);
        if (!animation) this.animations.set(key, (animation = { name: `get_anim${this.animations.size || ''}`, settings }));
        return `${animation.name}()`;
    }
}
