import { BUILT_IN_FONTS } from '../../../lvgl/common/constants/built-in-font-names.ts';
import { constantsOf } from '../../../lvgl/common/constants/enumerations.ts';
import { getFunctionName } from '../../../lvgl/common/constants/function-names.ts';
import { isFrom, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { getLvglBitmapPtr, getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { DecodedImage } from '../../../assets/common/bitmaps/bitmap-pixels.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findBitmap, findFont } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { SimulatorLVGLCode } from '../code/simulator-lvgl-code.ts';
import { getLvglIdentifiers } from '../names/lvgl-identifiers.ts';
import type { EngineStyles } from '../styles/apply-styles.ts';
import type { LVGLStyle } from '../styles/lvgl-style.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { EngineFonts } from './engine-fonts.ts';

/** The numbers by which a flow engine knows a widget, its expressions and its events. */
export interface ComponentNumbers {
    componentIndex: number;
    propertyIndexes: Readonly<Record<string, number>>;
    outputIndexes: Readonly<Record<string, number>>;
}

/**
 * The objects of a project's pages in an LVGL engine. Widgets and styles make themselves in it; it gives them images, fonts, colours and
 * memory. Here nothing runs: the simulator's adds flows.
 */
export abstract class LVGLPageRuntime {
    readonly lvglVersion: LvglVersion;
    readonly toLVGLCode: SimulatorLVGLCode;
    /** Whose objects are being made, and the flow that they belong to: 0 where none runs. */
    lvglCreateContext: { page: Page; flowState: number };
    /** What a tick changes right now: the event that follows is none of the user's. */
    tick_value_change_obj = 0;
    /** Memory of the page that is being made. */
    pointers: number[] = [];
    styleObjMap = new Map<LVGLStyle, EngineStyles>();
    protected postCreateCallbacks: (() => void)[] = [];
    protected readonly userWidgetsStack: LVGLWidget[] = [];
    private readonly bitmaps = new Map<Bitmap, { image: DecodedImage; address: number }>();
    protected readonly fonts: EngineFonts;
    private readonly stringLiterals = new Map<string, number>();

    constructor(
        readonly page: Page,
        readonly wasm: LvglModule
    ) {
        this.lvglVersion = getLvglVersion(page);
        this.toLVGLCode = new SimulatorLVGLCode(this, constantsOf(this.lvglVersion));
        this.lvglCreateContext = { page, flowState: 0 };
        this.fonts = new EngineFonts(wasm);
    }

    /** Widgets are being edited: expressions show what they are, and nothing moves. */
    abstract readonly isEditor: boolean;

    get project(): Project {
        return getProject(this.page);
    }

    get isV9(): boolean {
        return isFrom(this.lvglVersion, '9.2.2');
    }

    /** Calls a function by the name that it has in the newest version. */
    call(name: string, ...args: readonly number[]): number {
        return this.wasm[`_${getFunctionName(this.lvglVersion, name)}`]!(...args);
    }

    // What runs with flows only

    /** Nothing where no flow runs. */
    get assetsMap(): object | undefined {
        return undefined;
    }

    findComponent(_widget: LVGLWidget): ComponentNumbers | undefined {
        return undefined;
    }

    findActionFlowIndex(_widget: LVGLWidget, _actionName: string): number | undefined {
        return undefined;
    }

    /** The number by which flows know the object: 0 while widgets are edited. */
    getCreateWidgetIndex(_widget: LVGLWidget): number {
        return 0;
    }

    getPageIndex(_page: Page): number {
        return 0;
    }

    /** Finds objects by their names, later, as what is being made now sees them. */
    objectFinder(): (identifier: string) => number {
        return () => 0;
    }

    registerGroupWidget(_group: string, _groupIndex: number, _object: number): void {}
    addTickCallback(_callback: () => void): void {}
    addEventHandler(_object: number, _eventName: string, _callback: (event: number) => void): void {}

    // Making objects

    get isInsideUserWidget(): boolean {
        return this.userWidgetsStack.length > 0;
    }

    /** Makes what a user widget holds, with the flow of its own. */
    withinUserWidget<T>(widget: LVGLWidget, flowState: number, create: () => T): T {
        const before = this.lvglCreateContext;
        this.lvglCreateContext = { ...before, flowState };
        this.userWidgetsStack.push(widget);
        try {
            return create();
        } finally {
            this.userWidgetsStack.pop();
            this.lvglCreateContext = before;
        }
    }

    /** Makes the widgets in an object, in their order. */
    createInside(object: number, getWidgets: () => readonly LVGLWidget[]): void {
        for (const widget of getWidgets()) widget.lvglCreate(this, object);
    }

    addPostCreateCallback(callback: () => void): void {
        this.postCreateCallbacks.push(callback);
    }

    protected runPostCreateCallbacks(): void {
        const callbacks = this.postCreateCallbacks;
        this.postCreateCallbacks = [];
        for (const run of callbacks) run();
    }

    // Memory

    stringLiteral(text: string): number {
        let address = this.stringLiterals.get(text);
        if (address === undefined) this.stringLiterals.set(text, (address = this.wasm.stringToNewUTF8(text)));
        return address;
    }

    allocateUTF8(text: string, track: boolean): number {
        return this.keep(this.wasm.stringToNewUTF8(text), track);
    }

    allocateInt32Array(values: readonly number[], track: boolean): number {
        const address = this.wasm._malloc!(Math.max(values.length, 1) * 4);
        if (address) this.wasm.HEAP32.set(values, address >> 2);
        return this.keep(address, track);
    }

    allocateInt16Array(values: readonly number[], track: boolean): number {
        const address = this.wasm._malloc!(Math.max(values.length, 1) * 2);
        if (address) this.wasm.HEAP16.set(values, address >> 1);
        return this.keep(address, track);
    }

    private keep(address: number, track: boolean): number {
        if (track && address) this.pointers.push(address);
        return address;
    }

    freePointers(pointers: readonly number[]): void {
        for (const address of pointers) this.wasm._free!(address);
    }

    // Images, fonts and styles

    getBitmapPtr(bitmap: Bitmap): number {
        const image = bitmap.imagePixels;
        const known = this.bitmaps.get(bitmap);
        if (known && known.image === image) return known.address;
        if (known) {
            this.wasm._free!(known.address);
            this.bitmaps.delete(bitmap);
        }
        if (!image) return 0;
        // LVGL has blue first.
        const address = getLvglBitmapPtr(this.page, this.wasm, bitmap.toBitmapData(image, 32, 'BGR'));
        this.bitmaps.set(bitmap, { image, address });
        return address;
    }

    getFontPtr(font: Font): number {
        return this.fonts.getAddress(font);
    }

    findFontAt(address: number): Font | undefined {
        return this.fonts.findFont(address);
    }

    getBitmapPtrByName(name: string): number {
        const bitmap = findBitmap(this.project, name);
        return bitmap ? this.getBitmapPtr(bitmap) : 0;
    }

    getFontPtrByName(name: string): number {
        if (BUILT_IN_FONTS.includes(name)) return this.wasm._lvglGetBuiltinFontPtr!(this.stringLiteral(name));
        const font = findFont(this.project, name);
        return font ? this.getFontPtr(font) : 0;
    }

    createStyles(): void {
        this.styleObjMap = new Map(getLvglIdentifiers(this.page).styles.map(style => [style, style.lvglCreateStyles(this)]));
    }

    deleteStyles(styles: ReadonlyMap<LVGLStyle, EngineStyles>): void {
        for (const [style, ofEngine] of styles) style.lvglDeleteStyles(this, ofEngine);
    }

    // Colours

    private parseColor(text: string): { color: number; isFromTheme: boolean } {
        const format = ColorFormat.parse(text, this.project);
        const { r, g, b } = format.getRgb();
        return { color: 0xff000000 + r * 0x10000 + g * 0x100 + b, isFromTheme: format.isUsingThemeColor };
    }

    getColorNum(text: string): number {
        return this.parseColor(text).color;
    }

    /** Applies a colour now, and again whenever the theme changes it. */
    lvglSetAndUpdateColor(text: string, apply: (color: number) => void): void {
        apply(this.getColorNum(text));
        this.lvglUpdateColor(text, apply);
    }

    /** The same for a colour of a style, which belongs to no page. */
    lvglSetAndUpdateStyleColor(text: string, apply: (color: number) => void): void {
        apply(this.getColorNum(text));
        if (this.followsTheme(text)) this.addColorCallback(() => apply(this.getColorNum(text)), undefined);
    }

    lvglUpdateColor(text: string, apply: (color: number) => void): void {
        if (this.followsTheme(text)) this.addColorCallback(() => apply(this.getColorNum(text)), this.lvglCreateContext.page);
    }

    /** Edited pages are made anew when the theme changes. */
    private followsTheme(text: string): boolean {
        return !this.isEditor && this.parseColor(text).isFromTheme;
    }

    protected addColorCallback(_callback: () => void, _page: Page | undefined): void {}

    /** Where a new object stands, and how large it is. */
    readRect(widget: LVGLWidget, _object: number): ObjectRect {
        return widget.getLvglCreateRect();
    }

    /** The project's object is shown by this engine object. */
    recordObject(_widget: LVGLWidget | QelObject, _object: number): void {}
}
