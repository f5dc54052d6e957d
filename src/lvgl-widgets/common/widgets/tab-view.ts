/*
 * Turns a tab view and its tabs into LVGL calls. The view creates the object; each tab then asks
 * LVGL to add a page to it and uses that page as its own object. Selecting a tab is therefore put
 * off until the page has been built. View and tabs find each other through the getters `tabs` and
 * `tabview`, which must accept the same structures, because the index of the shown tab and the
 * hiding of the others rest on both. The editor shows the tab given by shownTab, while elsewhere
 * selectedTab decides.
 */
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { AutoSize } from '../../../pages/common/components/component.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { isExpression, type ValueKind } from '../properties/lvgl-expression-property.ts';
import { assignableIntegerProperty, bindInteger, changeInTick, choiceProperty, numberProperty, textProperty } from './bound-values.ts';
import { checkText, findFonts } from './check-characters.ts';
import { checkIntegers } from './check-lvgl-widget.ts';
import { LVGLContainerWidget } from './containers.ts';
import { oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

const lvgl = { parts: ['MAIN'], defaultFlags: STANDARD_FLAGS, ...oldScrolling };
const BOX = { left: 0, top: 0, width: 180, height: 100, clickableFlag: true };

/** Its children are tabs; or a container for the bar, and one for the content, in which the tabs stand. */
export class LVGLTabviewWidget extends LVGLWidget {
    declare tabviewPosition: 'LEFT' | 'RIGHT' | 'TOP' | 'BOTTOM';
    declare tabviewSize: number;
    declare selectedTab: number | string;
    /** What the editor shows: the tab in which something is selected. */
    declare shownTab?: number;

    /**
     * Looks at the children and one level below them, in order. The comparison with `this` drops
     * tabs that stand in something other than a container, and those that belong to a tab view
     * nested in this one.
     */
    get tabs(): LVGLTabWidget[] {
        return this.children.flatMap(child => [child, ...child.children]).filter(child => child instanceof LVGLTabWidget && child.tabview === this) as LVGLTabWidget[];
    }

    get selectedTabIndex(): number {
        // Keeps the index within the tabs: with three tabs a shownTab of 5 gives 2. Without tabs
        // the upper limit is -1, and the outer max turns that into 0.
        return Math.max(0, Math.min(this.shownTab ?? 0, this.tabs.length - 1));
    }

    override toLVGLCode(code: LVGLCode): void {
        const direction = code.constant(`LV_DIR_${this.tabviewPosition}`);
        // Before version 9 side and size of the bar are arguments of the create call; since then
        // they have setters of their own, which need the object first.
        if (code.isV9) {
            code.createObject('lv_tabview_create');
            code.callObjectFunction('lv_tabview_set_tab_bar_position', direction);
            code.callObjectFunction('lv_tabview_set_tab_bar_size', this.tabviewSize);
        } else code.createObject('lv_tabview_create', direction, this.tabviewSize);
        const write = (value: Value) => code.callObjectFunction('lv_tabview_set_active', value, code.constant('LV_ANIM_OFF'));
        // In the editor the shown tab replaces the active one, and returning here means that
        // selectedTab is never bound, not even as an expression.
        if (code.pageRuntime?.isEditor) {
            // Read now, so that the postponed call uses the index that held when the code was
            // made.
            const { selectedTabIndex } = this;
            return code.postPageExecute(() => write(selectedTabIndex));
        }
        const bound = { property: 'selectedTab', label: 'Active tab', getter: 'lv_tabview_get_tab_active', write, isAssigned: true };
        // There are no tabs yet.
        const writeLiteral = (value: number) => value !== 0 && code.postPageExecute(() => write(value));
        // hearPressedTabs also emits a call, so it is only asked when there is an expression. If
        // it isn't asked, or has nothing to add, false or undefined is spread, which adds no
        // property.
        bindInteger(code, this, 'Tabview', { ...bound, writeLiteral, ...(isExpression(this, 'selectedTab') && this.hearPressedTabs(code)) });
    }

    /** LVGL 9.3.0 tells nobody of a pressed tab, only that the content stands still again. */
    private hearPressedTabs(code: LVGLCode): { changesWith: string } | undefined {
        // Only versions from 9.3.0 up to, but not including, 9.4.0 get past this line.
        if (!code.isFrom('9.3.0') || code.isFrom('9.4.0')) return undefined;
        // The scrolling happens in the content object, a child of the tab view. Its events have to
        // bubble up for a handler on the view to receive SCROLL_END.
        code.callFreeFunction('lv_obj_add_flag', code.callObjectFunctionInline('lv_tabview_get_content'), code.constant('LV_OBJ_FLAG_EVENT_BUBBLE'));
        return { changesWith: 'SCROLL_END' };
    }

    static override classInfo: ClassInfo<LVGLTabviewWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        transient: ['shownTab'],
        componentPaletteGroupName: '!1Basic',
        icon: 'material:tab',
        properties: [
            { ...choiceProperty('tabviewPosition', ['LEFT', 'RIGHT', 'TOP', 'BOTTOM']), displayName: 'Position' },
            numberProperty('tabviewSize', 'Size'),
            ...assignableIntegerProperty('selectedTab', { displayName: 'Active tab' })
        ],
        defaultValue: { ...BOX, tabviewPosition: 'TOP', tabviewSize: 32, selectedTab: 0, selectedTabType: 'literal' } as object,
        lvgl,
        findWidgetPlace: (tabview, { type }) => (type === 'LVGLTabWidget' ? placeOfTabs(tabview) : undefined),
        // A pasted tab goes where the tabs stand, possibly inside the content container. A pasted
        // container becomes a direct child of the view, as it can only serve as bar or content
        // there.
        findPastePlaceInside: (tabview, pastedClass) => {
            if (pastedClass === LVGLTabWidget.classInfo) return placeOfTabs(tabview);
            return pastedClass === LVGLContainerWidget.classInfo ? tabview.children : undefined;
        },
        // A missing selection becomes the first tab, written as text, which the property allows
        // beside a number.
        beforeLoadHook: (_tabview, json) => {
            json.selectedTab ??= '0';
        },
        check: (tabview, messages) => {
            const { children } = tabview;
            const isContainer = (child?: LVGLWidget) => child?.type === 'LVGLContainerWidget';
            // Containers may take positions 0 and 1. A later one is redundant if both places are
            // taken by containers, and otherwise misplaced. With the children container,
            // container, tab, the tab is reported, because the second container is the content and
            // should hold it.
            for (const [position, child] of children.entries()) {
                const report = (text: string) => messages.push(new Message(MessageType.ERROR, text, child));
                if (isContainer(child)) {
                    if (position > 1) report(isContainer(children[0]) && isContainer(children[1]) ? 'Redundant Container widget' : 'Invalid Container widget position');
                } else if (!(child instanceof LVGLTabWidget)) report('Tabview child is neither Tab or Container widget');
                else if (position > 1 && isContainer(children[1])) report('Tab should be child of Content container');
            }
            checkIntegers(tabview, { selectedTab: 'Active tab' }, messages);
        }
    });
}
registerClass('LVGLTabviewWidget', LVGLTabviewWidget);

/**
 * A container in second place is the content and holds the tabs; without one they are direct
 * children of the view. A container in first place alone is the bar and doesn't change that.
 */
const placeOfTabs = ({ children }: LVGLTabviewWidget) => (children[1]?.type === 'LVGLContainerWidget' ? children[1].children : children);

/** The tab view makes its object, and places it. */
export class LVGLTabWidget extends LVGLWidget {
    declare tabName: string;
    declare tabNameType: ValueKind;

    /** Only a container may stand between the two. */
    get tabview(): LVGLTabviewWidget | undefined {
        const parent = this.parentWidget;
        // Looks through one container at most. A tab in a container within another container has
        // no tab view and counts as misplaced.
        const owner = parent?.type === 'LVGLContainerWidget' ? parent.parentWidget : parent;
        return owner instanceof LVGLTabviewWidget ? owner : undefined;
    }

    /**
     * Outside a tab view it is no part, and toLVGLCode gives it a plain object of its own.
     */
    override get isPart(): boolean {
        return this.tabview !== undefined;
    }

    /**
     * The tab view decides how large its pages are. With "both", toStoredRect takes neither width
     * nor height for the widget's own and stores neither.
     */
    override get autoSize(): AutoSize {
        return 'both';
    }

    /** Of all tabs one can be seen. */
    override get isHiddenInEditorDeep(): boolean {
        const { tabview } = this;
        // Compares with the one tab at the shown index. A tab without a tab view is hidden only
        // for the inherited reasons.
        return super.isHiddenInEditorDeep || (tabview !== undefined && tabview.tabs[tabview.selectedTabIndex] !== this);
    }

    override toLVGLCode(code: LVGLCode): void {
        const { tabview, tabName, tabNameType, position } = this;
        if (!tabview) return code.createObject('lv_obj_create');
        const name = code.stringProperty(tabNameType, tabName, undefined, true);
        // The page must be added to the tab view's object. For a direct child that is the parent;
        // with a container in between it lies one step further up.
        if (this.parentWidget === tabview) code.getObject('lv_tabview_add_tab', name);
        else code.getParentObject('lv_tabview_add_tab', name);
        if (!isExpression(this, 'tabName')) return;
        // The side of the bar is passed on to lvglGetTabName, along with the tab view and the
        // index.
        const direction = code.constant(`LV_DIR_${tabview.tabviewPosition}`);
        code.addToTick('tabName', () => {
            const next = code.evalTextProperty('const char *', 'new_val', tabName, 'Failed to evaluate Tab name in Tab widget');
            // Climbs from the page to the content, and from there to the tab view, which is the
            // object that knows the names of the tabs.
            const object = code.callFreeFunctionInline('lv_obj_get_parent', code.callObjectFunctionInline('lv_obj_get_parent'));
            code.ifStringNotEqual(next, code.callFreeFunctionInline('lvglGetTabName', object, position, direction), () =>
                changeInTick(code, () => code.callFreeFunction('lv_tabview_set_tab_text', object, position, next)));
        });
    }

    static override classInfo: ClassInfo<LVGLTabWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:tab_unselected',
        properties: textProperty('tabName', { literal: () => ({ type: PropertyType.String }) }) as never,
        defaultValue: { ...BOX, tabName: 'Tab', tabNameType: 'literal' },
        lvgl,
        // Anything but a tab may be placed in a tab; for a tab there is no place here.
        findWidgetPlace: ({ children }, { type }) => (type === 'LVGLTabWidget' ? undefined : children),
        isMoveable: () => false,
        // An expression is shown in braces: tabName title appears as {title}, whereas a literal
        // appears as it is.
        label: ({ tabName, tabNameType }) => (tabNameType === 'expression' ? `{${tabName}}` : tabName),
        check: (tab, messages) => {
            const { tabview } = tab;
            if (!tabview) messages.push(new Message(MessageType.ERROR, 'Invalid position of Tab widget inside Widgets Structure', tab));
            // Its name stands in the bar.
            const bar = tabview?.children.find(({ type }) => type === 'LVGLContainerWidget') ?? tabview;
            // The characters are checked against the fonts of the first container in the view, or
            // of the view itself if there is none. A tab without a tab view falls back on its own
            // fonts.
            checkText(tab, 'tabName', findFonts(bar ?? tab), messages);
        }
    });
}
registerClass('LVGLTabWidget', LVGLTabWidget);
