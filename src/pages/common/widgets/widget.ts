/*
 * Defines the base class of what can be placed on a page, together with the class information
 * through which loading, checking, the property grid and the page editor deal with it. Its
 * geometry has several layers: the stored values, the rectangle at the current position of an
 * edited timeline, and the place inside a docking tab. The getters choose the layer, and
 * fromRelativePosition, fromSeenRect and setRect lead back from what is shown to what is stored.
 * Event handlers become outputs of the flow or actions, depending on their type. Finally the class
 * is registered by name, which the lookups of parent widgets rely on.
 */
import { providedFunction } from '../../../base/common/provided.ts';
import { WIDGET_TYPE_NONE } from '../../../flow/common/component-type-ids.ts';
import { CLICK_EVENT_STRUCT_NAME, makeActionParamsValue } from '../../../flow/common/types/system-structures.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { hasNotFlowSupport, isDashboardProject, isLVGLProject, isNotDashboardProject } from '../../../project/common/project/project-types.ts';
import type { BuildAssets, ImageWriter } from '../build/image-writer.ts';
import { Component } from '../components/component.ts';
import { type BuildOutput, type ComponentOutput, WIDGET_OUTPUT } from '../components/connectors.ts';
import { makeDataPropertyInfo, makeExpressionProperty } from '../components/expression-properties.ts';
import type { ElementStyle, FlowContext } from '../components/flow-context.ts';
import type { Resizing } from '../drawing/resize-widget.ts';
import { getFlow } from '../flows/get-flow.ts';
import { getAdditionalStyleFlowProperties, type Style } from '../styles/style.ts';
import { getTimelineEditorState } from '../timeline/timeline-editor-state.ts';
import type { KeyframeProperty, TimelineKeyframe } from '../timeline/timeline-keyframe.ts';
import { getWidgetTimelineRect, setWidgetRectInTimelineEditor, timelineStyleHook } from './widget-timeline.ts';
import { checkWidget } from './check-widget.ts';
import { EventHandler } from './event-handler.ts';
import { getResizeHandlers, type ResizeHandler } from './resize-handlers.ts';
import { convertOldWidget } from './widget-conversions.ts';
import { commonWidgetEvents, getWidgetEvents } from './widget-events.ts';
import { findRectInTab, toRectOutsideTab } from './widget-in-tab.ts';
import { getWidgetParent, isInDockingContainer, isRepeated } from './widget-parent.ts';
import { makeStylePropertyInfo } from './widget-properties.ts';

/**
 * The little that onClick needs of an event; whatever has this method fits.
 */
interface ClickEvent {
    stopPropagation(): void;
}

/** The entries of a widget's menu. Who makes them knows all that widgets can be put into. */
export const [extendWidgetMenu, provideWidgetMenu] = providedFunction<NonNullable<ClassInfo<Widget>['extendContextMenu']>>(() => {});

/**
 * Listed by getOutputs when outputWidgetHandle is set. When the widget is executed, executeWidget
 * looks for this output and sends a handle of the widget through it.
 */
const widgetOutput: ComponentOutput = {
    name: WIDGET_OUTPUT,
    displayName: '@Widget',
    type: 'widget',
    isSequenceOutput: false,
    isOptionalOutput: false
};

/** An element of a screen. */
export abstract class Widget extends Component {
    /**
     * The fields are only declared, which emits no code. A plain class field could be set to
     * undefined after the base constructor has run and so wipe out what was put there.
     */
    declare resizing?: Resizing;
    /** An expression; the name of a global variable in projects without flows. */
    declare data?: string;
    declare visible?: string;
    declare style: Style;
    declare allowOutside?: boolean;
    declare locked?: boolean;
    declare hiddenInEditor?: boolean;
    /**
     * In the order of time, which setWidgetRectInTimelineEditor keeps when it inserts. The
     * geometry getters treat an empty list as not animated.
     */
    declare timeline: TimelineKeyframe[];
    declare tabTitle?: string;
    declare eventHandlers: EventHandler[];
    declare outputWidgetHandle?: boolean;
    /** Rows of their own in the property grid. */
    declare styleUI?: undefined;
    declare timelineUI?: undefined;

    /** Each event that the flow handles is an output. */
    override getOutputs(): ComponentOutput[] {
        // Handlers that call an action are left out here and appear in buildOutputs instead. An
        // event without a known value type gets "any".
        const events = this.eventHandlers.filter(({ handlerType }) => handlerType === 'flow');
        return [
            ...super.getOutputs(),
            ...(this.outputWidgetHandle ? [widgetOutput] : []),
            ...events.map(({ eventName, eventParamExpressionType }) => ({
                name: eventName,
                type: eventParamExpressionType ?? 'any',
                isSequenceOutput: false,
                isOptionalOutput: false
            }))
        ];
    }

    /**
     * Adds the events that call an action to those of the base class. With a flow handler for
     * PRESSED and an action handler for CLICKED, getOutputs adds PRESSED and this adds CLICKED.
     */
    override get buildOutputs(): readonly BuildOutput[] {
        const actions = this.eventHandlers.filter(({ handlerType }) => handlerType === 'action');
        return [
            ...super.buildOutputs,
            ...actions.map(({ eventName, eventParamExpressionType }) => ({
                name: eventName,
                type: 'property' as const,
                valueType: eventParamExpressionType ?? 'any'
            }))
        ];
    }

    /** @contract */
    getEventHandlers(): readonly EventHandler[] {
        return this.eventHandlers;
    }

    /**
     * A handler for the same event that calls an action doesn't count.
     */
    isFlowEventHander(eventName: string): boolean {
        return this.eventHandlers.some(handler => handler.eventName === eventName && handler.handlerType === 'flow');
    }

    /** The event that older files call "action". */
    get defaultActionEventName(): string {
        // Events whose description has no oldName, such as those in LITE_EVENTS, lead to the
        // fallback. For CLICKED_EVENT the search itself finds CLICKED.
        const found = Object.entries(getWidgetEvents(this)).find(([, { oldName }]) => oldName === 'action');
        return found?.[0] ?? 'CLICKED';
    }

    /** The user action that the event calls. */
    get action(): string | undefined {
        // The result is undefined if the event has no handler, and also if a flow handles it.
        const name = this.defaultActionEventName;
        return this.eventHandlers.find(({ eventName, handlerType }) => eventName === name && handlerType === 'action')?.action;
    }

    /**
     * Hiding a container hides all that it holds: each widget asks the one around it, up to the
     * outermost, which has none around it and gives false.
     */
    override get isHiddenInEditorDeep(): boolean {
        return Boolean(this.hiddenInEditor) || (this.componentAround?.isHiddenInEditorDeep ?? false);
    }

    /** Widgets of the device library can't do without. */
    override get mayLackExpressions(): boolean {
        return true;
    }

    /** The rectangle of the widget's parent begins at its corner; a tab of a docking container fills it. */
    override get rect(): ObjectRect {
        if (isInDockingContainer(this)) {
            // Being in a docking container implies a parent, hence the assertion. The stored place
            // and size of the tab are ignored.
            const { width, height } = getWidgetParent(this)!.rect;
            return { left: 0, top: 0, width, height };
        }
        // The editor state is asked for only if there are keyframes. A widget without them keeps
        // its plain rectangle even while the timeline is edited.
        const timeline = this.timeline.length > 0 ? getTimelineEditorState(this) : undefined;
        return timeline ? this.getTimelineRect(timeline.position) : super.rect;
    }

    /** While the animation is edited, what belongs to the widget is drawn where the widget then is. */
    override get relativePosition(): { left: number; top: number } {
        // This goes before the timeline, so a repeated widget stays in its corner even if it has
        // keyframes.
        if (isRepeated(this)) return { left: 0, top: 0 };
        const timeline = this.timeline.length > 0 ? getTimelineEditorState(this) : undefined;
        return timeline ? this.getTimelineRect(timeline.position) : super.relativePosition;
    }

    /** Who moves the widget itself moves it as far as what is shown. */
    override fromRelativePosition(left: number, top: number): { left: number; top: number } {
        // The shown place is fixed at the corner and says nothing about the stored one, which is
        // therefore kept.
        if (isRepeated(this)) return { left: this.left, top: this.top };
        const now = this.relativePosition;
        // The inverse of relativePosition. If the stored left is 10 and the widget is shown at 30,
        // a move to 35 gives 35 + (10 - 30) = 15.
        return { left: left + (this.left - now.left), top: top + (this.top - now.top) };
    }

    /**
     * In a tab the stored places don't tell where the widget is seen, so the rectangle found there
     * goes first. What lies directly in a docking container is placed from this point of its
     * container.
     */
    override get absolutePositionPoint(): { x: number; y: number } {
        const { rectInTab } = this;
        return rectInTab ? { x: rectInTab.left, y: rectInTab.top } : super.absolutePositionPoint;
    }

    /**
     * Undefined outside of tabs and until the tab has been drawn; callers then fall back to the
     * ordinary geometry. For a widget deeper inside a tab, the search goes up through the
     * rectInTab of the widgets around it.
     */
    override get rectInTab(): ObjectRect | undefined {
        return findRectInTab(this);
    }

    /**
     * The way back from seenRect to the values to store. The result is rounded to whole numbers in
     * a tab; elsewhere the rectangle comes back unchanged.
     */
    override fromSeenRect(rect: ObjectRect): ObjectRect {
        return toRectOutsideTab(this, rect);
    }

    /** Relative to the parent, as the user sees it. */
    get seenRect(): ObjectRect {
        // rectInTab is in page coordinates, so the origin of the parent is taken off. With 120 in
        // the tab and an origin at 100, the widget is seen at 20. Outside of tabs, rect is
        // relative already.
        const { rectInTab, rect, parentOrigin } = this;
        return rectInTab ? { ...rectInTab, left: rectInTab.left - parentOrigin.x, top: rectInTab.top - parentOrigin.y } : rect;
    }

    /** A page may begin anywhere, and its widgets with it. The steps of its flow don't follow. */
    override get parentOrigin(): { x: number; y: number } {
        // Only a widget that lies directly on the page begins at the corner of the page. One
        // inside another widget leaves the answer to the base class.
        if (this.componentAround) return super.parentOrigin;
        const { left, top } = getFlow(this)?.rect ?? { left: 0, top: 0 };
        return { x: left, y: top };
    }

    /** Where the widget is at a moment of its animation, in seconds. */
    getTimelineRect(position: number): ObjectRect {
        return getWidgetTimelineRect(this, position);
    }

    /** What the widget is as long as no keyframe has changed it. */
    getRestingValue(name: KeyframeProperty): number {
        // The stored fields are read here, not rect, as the interpolation starts from these values
        // and rect may already be its result.
        if (name === 'left' || name === 'top' || name === 'width' || name === 'height') return this[name] ?? 0;
        // The values that change nothing: no turn, full opacity and a scale of one.
        return name === 'rotate' ? 0 : 1;
    }

    /** Whether more of what it holds can come into view while it is edited. */
    get canScrollContents(): boolean {
        return false;
    }

    /**
     * Does nothing, in keeping with canScrollContents. A subclass that returns true there has to
     * override this as well, or scrolling has no effect.
     */
    scrollContents(_x: number, _y: number): void {}

    /** All styles that the widget draws with. */
    get styles(): readonly Style[] {
        // A subclass that draws with further styles has to add them to this list.
        return [this.style];
    }

    override getResizeHandlers(): ResizeHandler[] | undefined {
        // A tab gets its size from its container, so it has no handles, and neither has any widget
        // while the timeline is edited. Otherwise autoSize decides which sides can be dragged.
        return getTimelineEditorState(this) || isInDockingContainer(this) ? undefined : getResizeHandlers(this.autoSize);
    }

    /** What a click does while a dashboard runs; nothing when the widget doesn't handle it. */
    onClick(flowContext: FlowContext): ((event: ClickEvent) => void) | undefined {
        const { flowState } = flowContext;
        // A handler of either type counts, whether it calls an action or leads into the flow.
        const isHandled = this.eventHandlers.some(({ eventName }) => eventName === 'CLICKED');
        if (!flowState?.isRunning || !isHandled || !isDashboardProject(this)) return undefined;
        return event => {
            // Keeps the click from also reaching the widgets around this one.
            event.stopPropagation();
            // The function may be called long after it was made, and the flow may have stopped in
            // between.
            if (!flowState.isRunning) return;
            const value = makeActionParamsValue(flowContext);
            flowState.executeWidgetAction(flowContext, this, 'CLICKED', value, `struct:${CLICK_EVENT_STRUCT_NAME}`);
        };
    }

    /** Names for style sheets: those of the widget's type and of its style. */
    override getClassName(flowContext: FlowContext): string {
        // Empty names are dropped, so that no stray spaces get between the others.
        return ['qel-widget', this.type, ...this.style.getClassNames(flowContext)].filter(Boolean).join(' ');
    }

    /**
     * The base class goes first, because the timeline then overwrites the opacity and the
     * transform.
     */
    override styleHook(style: ElementStyle, flowContext: FlowContext): void {
        super.styleHook(style, flowContext);
        if (this.timeline.length) timelineStyleHook(this, style, flowContext);
    }

    /** The engine's number for the class. */
    getWidgetType(): number {
        // A class without a number of its own gets the one that stands for no widget type.
        return getClassInfo(this).flowComponentId ?? WIDGET_TYPE_NONE;
    }

    /** Writes what follows the common part of the widget's record in the image. */
    buildFlowWidgetSpecific(_assets: BuildAssets, _writer: ImageWriter): void {}

    /**
     * Classes derived from this one build on these entries. They hold for the whole class, so
     * whatever depends on a single widget is a function that receives it, such as the conditions
     * for hiding or disabling a property.
     */
    static override classInfo: ClassInfo<Widget> = makeDerivedClassInfo(Component.classInfo, {
        properties: [
            { name: 'resizing', type: PropertyType.Any, propertyGridRowComponent: 'resizing', propertyGridGroup: 'geometry' },
            makeDataPropertyInfo('data', { disabled: isLVGLProject, hideInDocumentation: 'all' }),
            makeDataPropertyInfo('visible', { disabled: isLVGLProject }, 'boolean'),
            makeStylePropertyInfo('style', 'Default style', { hideInDocumentation: 'all' }),
            {
                name: 'styleUI',
                displayName: 'Style',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridGroup: 'style',
                propertyGridRowComponent: 'widget-style',
                hideInPropertyGrid: isLVGLProject
            },
            {
                name: 'allowOutside',
                displayName: 'Hide "Widget is outside of its parent" warning',
                type: PropertyType.Boolean,
                propertyGridGroup: 'geometry',
                disabled: isLVGLProject,
                hideInPropertyGrid: isInDockingContainer
            },
            { name: 'locked', type: PropertyType.Boolean, hideInPropertyGrid: true },
            { name: 'hiddenInEditor', type: PropertyType.Boolean, hideInPropertyGrid: true },
            {
                name: 'timeline',
                type: PropertyType.Array,
                typeClass: 'TimelineKeyframe',
                hideInPropertyGrid: true,
                partOfNavigation: false,
                enumerable: false,
                defaultValue: []
            },
            {
                name: 'timelineUI',
                displayName: 'Keyframe editor',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridGroup: 'timeline',
                propertyGridRowComponent: 'timeline-keyframe',
                // The row needs flow support and an open timeline editor, and a tab has no
                // geometry of its own to animate.
                hideInPropertyGrid: widget => hasNotFlowSupport(widget) || !getTimelineEditorState(widget) || isInDockingContainer(widget)
            },
            makeExpressionProperty(
                {
                    name: 'tabTitle',
                    propertyGridGroup: 'layout',
                    // Only the tabs of a docking container in a dashboard have a title.
                    disabled: widget => !isDashboardProject(widget) || !isInDockingContainer(widget)
                },
                'string'
            ),
            {
                name: 'eventHandlers',
                type: PropertyType.Array,
                typeClass: EventHandler,
                propertyGridGroup: 'events',
                partOfNavigation: false,
                enumerable: false,
                defaultValue: []
            },
            {
                name: 'outputWidgetHandle',
                type: PropertyType.Boolean,
                checkboxStyleSwitch: true,
                propertyGridGroup: 'flow',
                disabled: isNotDashboardProject
            }
        ],
        isWidget: true,
        widgetEvents: commonWidgetEvents,
        beforeLoadHook: convertOldWidget,
        check: checkWidget,
        updateObjectValueHook: (widget, values) => {
            // Compares the present value with the new one, so it has to run before the update is
            // applied. Only a change from on to off removes the lines, whose output is about to
            // vanish. The "in" test keeps updates of other properties from looking like a switch
            // to off.
            if (widget.outputWidgetHandle && 'outputWidgetHandle' in values && !values.outputWidgetHandle)
                getFlow(widget)?.deleteConnectionLinesFromOutput(widget, WIDGET_OUTPUT);
        },
        getAdditionalFlowProperties: getAdditionalStyleFlowProperties,
        extendContextMenu: extendWidgetMenu,
        showSelectedObjectsParent: () => true,
        getResizeHandlers: widget => widget.getResizeHandlers(),
        // Reading and writing use the same coordinates, those in which the user sees the widget,
        // so setRect has to convert what it gets.
        getRect: widget => widget.seenRect,
        setRect: (widget, rect) => {
            const timeline = getTimelineEditorState(widget);
            // The stored rectangle stays as it is here; the change goes into a keyframe at the
            // current position.
            if (timeline) setWidgetRectInTimelineEditor(widget, rect, timeline.position);
            else widget.setRect(widget.rectInTab ? widget.fromSeenRect({ ...widget.seenRect, ...rect }) : rect);
        },
        isSelectable: widget => !widget.locked,
        // The place of a tab is set by the docking and that of a repeated widget by its list or
        // grid, so neither can be dragged.
        isMoveable: widget => !widget.locked && !isInDockingContainer(widget) && !isRepeated(widget) && !getTimelineEditorState(widget)
    });
}
// getWidget and getWidgetParent look the class up by this name and count on finding it, so they
// can't be used before this has run.
registerClass('Widget', Widget);
// Each of these getters climbs through the parents of the widget when it is computed, and a cached
// result spares the repeated climb.
cacheGetters(Widget, ['rect', 'isHiddenInEditorDeep', 'absolutePositionPoint']);
