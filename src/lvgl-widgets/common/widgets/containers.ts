/*
 * Defines the widgets that hold others: the ground of a page, the bare container, the themed box
 * and the button. Most of the logic is in the container, which is either an object of its own or
 * stands for one that a tab view or drop-down has already made. partOf tells these cases apart by
 * the parent's type and the widget's position, and size, resizing, placing, label and code all
 * follow its answer. The order of the children in a tab view or drop-down therefore carries
 * meaning.
 */
import { getLvglParts } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeDerivedClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { findClass, registerClass } from '../../../project/common/model/class-registry.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import type { AutoSize } from '../../../pages/common/components/component.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { getResizeHandlers, type ResizeHandler } from '../../../pages/common/widgets/resize-handlers.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { clearLook } from './clear-look.ts';
import { NOT_CLICKABLE, oldButton, oldContainer, SCREEN_FLAGS, STANDARD_FLAGS } from './flag-lists.ts';
import { defaultLabel } from './label.ts';
import { LVGLWidget } from './lvgl-widget.ts';

const BASIC = '!1Basic';
/**
 * Makes a new object at each call, so the classes below don't share one set of defaults.
 */
const size = (width: number, height: number) => ({ left: 0, top: 0, width, height, clickableFlag: true });

/** The ground of a page, on which all of its widgets stand. It is as large as the page. */
export class LVGLScreenWidget extends LVGLWidget {
    /**
     * Undefined if the widget belongs to a flow that is not a page; rect and getLvglCreateRect
     * then fall back on the widget's own values.
     */
    private get page(): Page | undefined {
        const flow = getFlow(this);
        return flow instanceof Page ? flow : undefined;
    }

    /**
     * Takes only the size from the page. Left and top stay 0, because inside the page its ground
     * begins at the origin, wherever the page itself lies.
     */
    override get rect(): ObjectRect {
        const { width, height } = this.page?.rect ?? this;
        return { left: 0, top: 0, width, height };
    }

    override get relativePosition(): { left: number; top: number } {
        return { left: 0, top: 0 };
    }

    /**
     * Unlike rect, this hands on the page's rectangle with its left and top.
     */
    override getLvglCreateRect(): ObjectRect {
        return this.page?.rect ?? super.getLvglCreateRect();
    }

    override toLVGLCode(code: LVGLCode): void {
        code.createScreen();
    }

    static override classInfo: ClassInfo<LVGLScreenWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        // Nobody adds, selects, moves or detaches the ground by hand: this line and the three
        // answers at the end of the class info see to that.
        enabledInComponentPalette: () => false,
        icon: 'material:fullscreen',
        defaultValue: size(100, 50),
        lvgl: { parts: ['MAIN', 'SCROLLBAR'], defaultFlags: SCREEN_FLAGS, ...oldContainer },
        findWidgetPlace: ({ children }) => children,
        isInseparable: () => true,
        isSelectable: () => false,
        isMoveable: () => false
    });
}
registerClass('LVGLScreenWidget', LVGLScreenWidget);

/** What LVGL's theme gives plain objects, and containers don't have unless somebody asks for it. */
const LOOK = ['pad_left', 'pad_top', 'pad_right', 'pad_bottom', 'bg_opa', 'border_width', 'radius'];

/** The place of a widget in one that has made its object already. */
const partOf = (widget: LVGLWidget) => {
    const { parentWidget } = widget;
    // -1 means "not in such a parent". The second child of a tab view gives { tabview: 1,
    // dropdown: -1 }, and a container in a panel gives -1 twice. At most one of the two can be 0
    // or more, since a parent has one type.
    const of = (type: string) => (parentWidget?.type === type ? widget.position : -1);
    return { tabview: of('LVGLTabviewWidget'), dropdown: of('LVGLDropdownWidget') };
};

/** An object without a look of its own. In a tab view it is the bar or the content, in a drop-down the list. */
export class LVGLContainerWidget extends LVGLWidget {
    /**
     * With 1 the object keeps the look of the theme; any other value, or none, has toLVGLCode
     * clear it.
     */
    declare containerVersion?: number;

    override get isPart(): boolean {
        const { tabview, dropdown } = partOf(this);
        return tabview >= 0 || dropdown >= 0;
    }

    override get autoSize(): AutoSize {
        const { tabview, dropdown } = partOf(this);
        return tabview === 0 || tabview === 1 || dropdown === 0 ? 'both' : super.autoSize;
    }

    /** The bar of a tab view that has it at its side. */
    private get isUpright(): boolean {
        // Needs a parent, as reading from undefined would throw. Callers ask partOf first and come
        // here only for a child of a tab view.
        const { tabviewPosition } = this.parentWidget as LVGLWidget & { tabviewPosition?: string };
        return tabviewPosition === 'LEFT' || tabviewPosition === 'RIGHT';
    }

    /** The length of a bar follows the tab view. */
    override getResizeHandlers(): ResizeHandler[] | undefined {
        // The length of an upright bar is its height, that of a lying one its width. The other
        // direction is the thickness, which setRect stores.
        return partOf(this).tabview === 0 ? getResizeHandlers(this.isUpright ? 'height' : 'width') : super.getResizeHandlers();
    }

    /** Whoever pulls at the bar of a tab view changes the tab view. */
    override setRect(rect: Partial<ObjectRect>): void {
        const { tabview } = partOf(this);
        if (tabview < 0) return super.setRect(rect);
        // The thickness of the bar: with the tab view's bar at LEFT, a rect of width 80 and height
        // 300 stores a tabviewSize of 80.
        const tabviewSize = this.isUpright ? rect.width : rect.height;
        // A rect without that side, as from a mere move, changes nothing. Neither does one for the
        // content, whose size isn't stored here.
        if (tabview === 0 && tabviewSize !== undefined) getProjectStore(this).updateObject(this.parentWidget!, { tabviewSize } as NewValues<LVGLWidget>);
    }

    override toLVGLCode(code: LVGLCode): void {
        const { tabview, dropdown } = partOf(this);
        // The three parts fetch the object that the parent's creation has made, so the parent's
        // code must have run before. Creating one here would leave LVGL's own part without the
        // widget's flags and styles.
        if (tabview === 0) return code.getObject('lv_tabview_get_tab_bar');
        if (tabview === 1) return code.getObject('lv_tabview_get_content');
        if (dropdown === 0) return code.getObject('lv_dropdown_get_list');
        code.createObject('lv_obj_create');
        if (this.containerVersion !== 1) clearLook(this, code, LOOK);
    }

    static override classInfo: ClassInfo<LVGLContainerWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: BASIC,
        icon: 'material:crop_free',
        properties: [{ name: 'containerVersion', type: PropertyType.Number, hideInPropertyGrid: true, hideInDocumentation: 'all' }],
        defaultValue: size(300, 200),
        lvgl: { parts: widget => Object.keys(getLvglParts(widget)), defaultFlags: STANDARD_FLAGS, ...oldContainer },
        findWidgetPlace: (container, { type }) => {
            const { tabview, dropdown } = partOf(container);
            // The content takes only tabs, the bar and the list take nothing, and a container
            // elsewhere takes everything. Undefined refuses the place.
            const takes = tabview === 1 ? type === 'LVGLTabWidget' : tabview < 0 && dropdown < 0;
            return takes ? container.children : undefined;
        },
        // The tab class is looked up by name at the moment of pasting, so it has to be registered
        // by then, but not when this class is defined.
        findPastePlaceInside: (container, pastedClass) =>
            partOf(container).tabview !== 1 || pastedClass === findClass('LVGLTabWidget')!.classInfo ? container.children : undefined,
        label: widget => {
            const { tabview, dropdown } = partOf(widget);
            // Index -1 of an array is undefined, as is any index past 1, so containers outside a
            // tab view go on to the second half.
            return ['Bar', 'Content'][tabview] ?? (dropdown === 0 ? 'List' : LVGLWidget.classInfo.label!(widget));
        },
        check: (widget, messages) => {
            if (partOf(widget).tabview !== 1) return;
            // The message is attached to the child that is out of place, not to the content around
            // it.
            for (const child of widget.children)
                if (child.type !== 'LVGLTabWidget') messages.push(new Message(MessageType.ERROR, 'Tab should be child of Content container', child));
        }
    });
}
registerClass('LVGLContainerWidget', LVGLContainerWidget);

/** A box as LVGL's theme draws it. */
export class LVGLPanelWidget extends LVGLWidget {
    /**
     * No clearLook here: that is the whole difference to a container with an object of its own.
     */
    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_obj_create');
    }

    static override classInfo: ClassInfo<LVGLPanelWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: BASIC,
        icon: 'material:rectangle',
        defaultValue: size(300, 200),
        lvgl: { parts: ['MAIN', 'SCROLLBAR'], defaultFlags: STANDARD_FLAGS, ...oldContainer },
        findWidgetPlace: ({ children }) => children
    });
}
registerClass('LVGLPanelWidget', LVGLPanelWidget);

export class LVGLButtonWidget extends LVGLWidget {
    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_button_create');
    }

    /**
     * A new button comes with a centered label as its child. Its flags are the standard ones with
     * SCROLLABLE taken out and SCROLL_ON_FOCUS put in before SCROLL_WITH_ARROW; both replacements
     * depend on how STANDARD_FLAGS is spelled and ordered.
     */
    static override classInfo: ClassInfo<LVGLButtonWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: BASIC,
        icon: 'material:smart_button',
        defaultValue: {
            ...size(100, 50),
            children: [{ ...defaultLabel, type: 'LVGLLabelWidget', text: 'Button', localStyles: { definition: { MAIN: { DEFAULT: { align: 'CENTER' } } } } }]
        },
        lvgl: {
            parts: ['MAIN'],
            defaultFlags: `CLICKABLE|${NOT_CLICKABLE.replace('SCROLLABLE|', '').replace('SCROLL_WITH_ARROW', 'SCROLL_ON_FOCUS|SCROLL_WITH_ARROW')}`,
            ...oldButton
        },
        // Its label and pictures; what can be pressed itself stands beside it.
        findWidgetPlace: ({ children }, widget) => ((widget as LVGLWidget).clickableFlag ? undefined : children)
    });
}
registerClass('LVGLButtonWidget', LVGLButtonWidget);
