/*
 * Models a page as a flow with geometry, a style and widgets, and a user widget as the same class
 * with a flag set. Loading, the property grid and adding objects work through `classInfo`; the
 * canvas asks for class names and `styleHook`; a build calls `buildFlowWidgetSpecific`. In LVGL
 * projects the widgets sit one level deeper, inside a screen widget, and `lvglScreenWidget` is
 * where the other getters learn of that. The type of the project is looked up at each use, so one
 * page class serves every kind of project.
 */
import { WIDGET_TYPE_CONTAINER } from '../../../flow/common/component-type-ids.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo, type ObjectRect, type PropertyOf } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isDashboardProject, isLVGLProject, isNotDashboardProject, isNotLVGLProject, isQelGuiLiteProject } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { BuildAssets, ImageWriter } from '../build/image-writer.ts';
import { Component } from '../components/component.ts';
import type { ElementStyle, FlowContext } from '../components/flow-context.ts';
import { Flow } from '../flows/flow.ts';
import type { Style } from '../styles/style.ts';
import { Widget } from '../widgets/widget.ts';
import { checkPage } from './check-page.ts';
import { askForPage } from './new-page.ts';
import { convertOldPage } from './page-conversions.ts';
import { becomeKindOfList } from './page-kind.ts';
import { PageOrientation } from './page-orientation.ts';

/**
 * Merges into an interface declared elsewhere, so it exists for the type checker alone. `pages`,
 * `userPages` and `userWidgets` are all typed as lists of the one class.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        pages: Page;
        userPages: Page;
        userWidgets: Page;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        userPages: Page[];
        userWidgets: Page[];
    }
}

/**
 * Combined with `|` into one number for the engine, so each must stay a separate bit, and its
 * value is part of the built format.
 */
const PageFlag = { CLOSE_IF_TOUCHED_OUTSIDE: 2, IS_USER_WIDGET: 4, IS_PAGE: 8, SCALE_TO_FIT: 16 };

/**
 * Picks the list that really receives an object added to `components`. A widget goes to the page's
 * `widgetPlace`, which may be the children of the LVGL screen; actions and other components stay
 * in the page's own list. The cast relies on the list belonging directly to a page, as it does
 * where `classInfo` uses this function.
 */
const placeOnScreen = (components: QelObject[], object: QelObject): QelObject[] =>
    object instanceof Widget ? (getParent(components) as Page).widgetPlace : components;

/** When a screen is made and deleted. A setting of the project decides whether anything follows from it; user widgets go with what holds them. */
const lifetimeSwitch = (name: 'createAtStart' | 'deleteOnScreenUnload', usual: boolean): PropertyOf<Page> => ({
    name,
    type: PropertyType.Boolean,
    checkboxStyleSwitch: true,
    propertyGridGroup: 'specific',
    disabled: isNotLVGLProject,
    // Whatever is placed as a user widget has no lifetime of its own to set, so the switch would
    // be pointless there.
    hideInPropertyGrid: ({ isUsedAsUserWidget }) => Boolean(isUsedAsUserWidget),
    // The usual value needs no support and shows no text. With the setting off, `createAtStart`
    // explains itself when false, `deleteOnScreenUnload` when true.
    formText: page =>
        page[name] === usual || getProject(page).settings.build.screensLifetimeSupport ? undefined : 'Only with "Screens lifetime support", in the settings under Build'
});

/** A screen, or a piece of one that other pages place as a user widget. */
export class Page extends Flow {
    declare id?: number;
    declare name: string;
    declare description?: string;
    /**
     * A style's name, not the style. When it is empty, `styleObject` falls back to `default`,
     * while `getClassName` looks up what is there.
     */
    declare style?: string;
    declare usedIn?: string[];
    declare closePageIfTouchedOutside?: boolean;
    declare left: number;
    declare top: number;
    declare width: number;
    declare height: number;
    declare scaleToFit?: boolean;
    declare portrait?: PageOrientation;
    declare isUsedAsUserWidget?: boolean;
    /**
     * Kept as the text that was typed, which may not be valid JSON. Read the values through
     * `dataContextOverridesObject`.
     */
    declare dataContextOverrides?: string;
    declare createAtStart: boolean;
    declare deleteOnScreenUnload: boolean;

    get rect(): ObjectRect {
        const { left, top, width, height } = this;
        return { left, top, width, height };
    }

    get pageRect(): ObjectRect {
        return this.rect;
    }

    /** The widgets of an LVGL page stand on its screen. */
    override get widgetPlace(): Component[] {
        // Falls back to the page's own list in other projects, and in an LVGL page that has no
        // screen widget.
        return this.lvglScreenWidget?.children ?? this.components;
    }

    /** The values that variables have while the page is shown in the editor; nothing for a text that can't be read. */
    get dataContextOverridesObject(): Record<string, unknown> | undefined {
        // `JSON.parse` throws on text that is half typed, and the getter must not break the editor
        // for that. A missing or empty text skips parsing and gives the same `undefined`.
        try {
            return this.dataContextOverrides ? JSON.parse(this.dataContextOverrides) : undefined;
        } catch {
            return undefined;
        }
    }

    get lvglScreenWidget(): (Component & { children: Component[] }) | undefined {
        // Looks at direct components only and takes the first match. It goes by the type's name,
        // so renaming that type would quietly turn off every LVGL case built on this getter.
        const screen = isLVGLProject(this) ? this.components.find(({ type }) => type === 'LVGLScreenWidget') : undefined;
        return screen as (Component & { children: Component[] }) | undefined;
    }

    /** The screen of an LVGL page is its ground, and none of its widgets. */
    override get topComponents(): readonly Component[] {
        const screen = this.lvglScreenWidget;
        // With a screen holding a and b, followed by an action c, the result is a, b, c. The order
        // puts the screen's children first, then the rest as they stand in the page.
        return screen ? [...screen.children, ...this.components.filter(component => component !== screen)] : this.components;
    }

    /** The front face. */
    get widgets(): readonly Widget[] {
        // Filters direct components, so widgets inside an LVGL screen are not in this list.
        // `buildFlowWidgetSpecific` writes exactly these.
        return this.components.filter(component => component instanceof Widget);
    }

    get styleObject(): Style | undefined {
        return findStyle(getProject(this), this.style || 'default');
    }

    getClassName(flowContext: FlowContext): string {
        const project = getProject(this);
        // The project's default for user widgets takes precedence over the page's own style, but
        // just in the editor and outside LVGL. With that setting empty, or while the project runs,
        // the page's own style counts.
        const { defaultStyleForUserWidgetInEditor } = project.settings.general;
        const isInEditor = !flowContext.isRuntimeActive && this.isUsedAsUserWidget && isNotLVGLProject(this);
        const name = (isInEditor && defaultStyleForUserWidgetInEditor) || this.style;
        // A style that can't be found adds no class names, which leaves the basic one alone.
        return ['Brivon_Page', ...(findStyle(project, name)?.classNames ?? [])].join(' ');
    }

    /** How round the corners of the device's display are, in pixels. User widgets have none of their own. */
    get displayRadius(): number {
        const { circularDisplay, displayBorderRadius } = getProject(this).settings.general;
        if (this.isUsedAsUserWidget || isNotLVGLProject(this)) return 0;
        // A circular display of 240 by 240 gives 240. CSS scales overlapping radii down in
        // proportion, here to 120, which draws a full circle.
        return circularDisplay ? Math.min(this.width, this.height) : displayBorderRadius;
    }

    /** A page that is shown inside another leaves clicks to the widget that shows it. */
    styleHook(style: ElementStyle, flowContext: FlowContext): void {
        // LVGL pages take nothing but the corner radius from here and return before the rules on
        // clicks and background. A radius of 0 becomes `undefined`, so no radius is set.
        if (isLVGLProject(this)) {
            style.borderRadius = this.displayRadius || undefined;
            return;
        }
        // Foreign means that another flow shows this page while nothing runs. Such a page also
        // gets no background colour here. Once the runtime is active, neither restriction applies.
        const isForeign = flowContext.flow !== this && !flowContext.isRuntimeActive;
        if (isForeign) style.pointerEvents = 'none';
        const color = isForeign ? undefined : this.styleObject?.getColor('backgroundColor');
        if (color) style.backgroundColor = getProject(this).toColorBpp(color);
    }

    getWidgetType(): number {
        return WIDGET_TYPE_CONTAINER;
    }

    /** The engine reads a page as a container with flags of its own. */
    buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The order of these writes is the format that is read back, so nothing may be moved or
        // left out. Dashboard projects therefore write an empty array in place of their widgets
        // instead of skipping it.
        writer.writeArray(isDashboardProject(this) ? [] : this.widgets, widget => assets.writeWidget(writer, widget));
        // Exactly one of the two kind bits is set. A plain page gives 8, one that closes on an
        // outside touch 2 + 8 = 10, and a user widget that scales 4 + 16 = 20.
        writer.writeUint16(
            (this.closePageIfTouchedOutside ? PageFlag.CLOSE_IF_TOUCHED_OUTSIDE : 0) |
                (this.isUsedAsUserWidget ? PageFlag.IS_USER_WIDGET : PageFlag.IS_PAGE) |
                (this.scaleToFit ? PageFlag.SCALE_TO_FIT : 0)
        );
        // These three fields, six bytes together, are zero for a page, yet they hold their place
        // in the layout.
        writer.writeInt16(0);
        writer.writeUint16(0);
        writer.writeUint16(0);
    }

    /**
     * Adds to what `Flow` declares. Many `disabled` entries are functions because the answer
     * depends on the project that the page belongs to, which is known only once there is a page.
     */
    static override classInfo: ClassInfo<Page> = makeDerivedClassInfo(Flow.classInfo, {
        label: ({ name }) => name,
        icon: 'svg:pages',
        properties: [
            { name: 'components', type: PropertyType.Array, typeClass: Component, hideInPropertyGrid: true, redirectAddObject: placeOnScreen },
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true, uniqueInProject: true, propertyGridGroup: 'general', disabled: isLVGLProject },
            // Pages and user widgets have one space of names.
            { name: 'name', type: PropertyType.String, unique: true, uniqueInProject: true, propertyGridGroup: 'general' },
            { name: 'description', type: PropertyType.MultilineText, propertyGridGroup: 'general' },
            {
                name: 'style',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'allStyles',
                propertyGridGroup: 'style',
                disabled: isLVGLProject
            },
            {
                name: 'usedIn',
                type: PropertyType.ConfigurationReference,
                referencedObjectCollectionPath: 'settings/build/configurations',
                propertyGridGroup: 'general',
                disabled: page => isDashboardProject(page) || isLVGLProject(page)
            },
            {
                name: 'closePageIfTouchedOutside',
                type: PropertyType.Boolean,
                checkboxStyleSwitch: true,
                propertyGridGroup: 'specific',
                disabled: page => isDashboardProject(page) || isLVGLProject(page) || isQelGuiLiteProject(page)
            },
            { name: 'left', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'top', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'width', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'height', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'scaleToFit', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'geometry', disabled: isNotDashboardProject },
            { name: 'portrait', type: PropertyType.Object, typeClass: PageOrientation, isOptional: true, hideInPropertyGrid: true, enumerable: false },
            { name: 'isUsedAsUserWidget', type: PropertyType.Boolean, hideInPropertyGrid: true },
            {
                name: 'dataContextOverrides',
                type: PropertyType.JSON,
                givesVariables: true,
                propertyGridGroup: 'specific',
                disabled: isLVGLProject,
                // Canvases of lite projects show expressions as they are written.
                hideInPropertyGrid: page => isQelGuiLiteProject(page) && !page.dataContextOverrides
            },
            lifetimeSwitch('createAtStart', true),
            lifetimeSwitch('deleteOnScreenUnload', false)
        ],
        // Works on the raw JSON before it becomes a page. The project may be absent, and is then
        // passed on as `undefined`.
        beforeLoadHook: (_page, json, project?: Project) => convertOldPage(json, project),
        newItem: async list => newObject(getProjectStore(list), Page, await askForPage(list)),
        addObjectHook: becomeKindOfList,
        check: checkPage
    });
}
registerClass('Page', Page);
// Each of these builds a new object or array when computed, by a literal, a filter or a parse.
// They are listed by name, so a renamed getter must be renamed here as well, and the call has to
// follow the class.
cacheGetters(Page, ['rect', 'widgets', 'dataContextOverridesObject']);
