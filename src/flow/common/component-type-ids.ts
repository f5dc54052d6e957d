/*
 * Holds the fixed numbers of components and gives out further ones during a build. A component
 * that declares a number keeps it; for another, getId takes the next number of the action or
 * widget range and remembers it under the type. Two maps grow together: one from type to number,
 * which answers repeated questions, and one from number to type for the host. Numbers follow the
 * order in which types are first asked for, so one build has to use one instance throughout.
 */
import type { ProjectTypeTraits } from '../../project/common/project/project-types.ts';

/*
 * The flow engine knows components by numbers. Built projects hold them, so a number once given stays. 13 and 1030 belong to no class.
 */

export const WIDGET_TYPE_NONE = 0;
export const WIDGET_TYPE_CONTAINER = 1;
export const WIDGET_TYPE_LIST = 2;
export const WIDGET_TYPE_GRID = 3;
export const WIDGET_TYPE_SELECT = 4;
export const WIDGET_TYPE_DISPLAY_DATA = 5;
export const WIDGET_TYPE_TEXT = 6;
export const WIDGET_TYPE_MULTILINE_TEXT = 7;
export const WIDGET_TYPE_RECTANGLE = 8;
export const WIDGET_TYPE_BITMAP = 9;
export const WIDGET_TYPE_BUTTON = 10;
export const WIDGET_TYPE_TOGGLE_BUTTON = 11;
export const WIDGET_TYPE_BUTTON_GROUP = 12;
export const WIDGET_TYPE_BAR_GRAPH = 14;
export const WIDGET_TYPE_USER_WIDGET = 15;
export const WIDGET_TYPE_YT_GRAPH = 16;
export const WIDGET_TYPE_UP_DOWN = 17;
export const WIDGET_TYPE_LIST_GRAPH = 18;
export const WIDGET_TYPE_APP_VIEW = 19;
export const WIDGET_TYPE_SCROLL_BAR = 20;
export const WIDGET_TYPE_PROGRESS = 21;
export const WIDGET_TYPE_CANVAS = 22;
export const WIDGET_TYPE_GAUGE = 23;
export const WIDGET_TYPE_INPUT = 24;
export const WIDGET_TYPE_ROLLER = 25;
export const WIDGET_TYPE_SWITCH = 26;
export const WIDGET_TYPE_SLIDER = 27;
export const WIDGET_TYPE_DROP_DOWN_LIST = 28;
export const WIDGET_TYPE_LINE_CHART = 29;
export const WIDGET_TYPE_QR_CODE = 30;

/**
 * These start far above the widget numbers, so the two groups can grow without meeting. The group
 * is not purely one of actions: 1033 is named as a widget.
 */
export const COMPONENT_TYPE_START_ACTION = 1001;
export const COMPONENT_TYPE_END_ACTION = 1002;
export const COMPONENT_TYPE_INPUT_ACTION = 1003;
export const COMPONENT_TYPE_OUTPUT_ACTION = 1004;
export const COMPONENT_TYPE_WATCH_VARIABLE_ACTION = 1005;
export const COMPONENT_TYPE_EVAL_EXPR_ACTION = 1006;
export const COMPONENT_TYPE_SET_VARIABLE_ACTION = 1007;
export const COMPONENT_TYPE_SWITCH_ACTION = 1008;
export const COMPONENT_TYPE_COMPARE_ACTION = 1009;
export const COMPONENT_TYPE_IS_TRUE_ACTION = 1010;
export const COMPONENT_TYPE_CONSTANT_ACTION = 1011;
export const COMPONENT_TYPE_LOG_ACTION = 1012;
export const COMPONENT_TYPE_CALL_ACTION_ACTION = 1013;
export const COMPONENT_TYPE_DELAY_ACTION = 1014;
export const COMPONENT_TYPE_ERROR_ACTION = 1015;
export const COMPONENT_TYPE_CATCH_ERROR_ACTION = 1016;
export const COMPONENT_TYPE_COUNTER_ACTION = 1017;
export const COMPONENT_TYPE_LOOP_ACTION = 1018;
export const COMPONENT_TYPE_SHOW_PAGE_ACTION = 1019;
export const COMPONENT_TYPE_SCPI_ACTION = 1020;
export const COMPONENT_TYPE_SHOW_MESSAGE_BOX_ACTION = 1021;
export const COMPONENT_TYPE_SHOW_KEYBOARD_ACTION = 1022;
export const COMPONENT_TYPE_SHOW_KEYPAD_ACTION = 1023;
export const COMPONENT_TYPE_NOOP_ACTION = 1024;
export const COMPONENT_TYPE_COMMENT_ACTION = 1025;
export const COMPONENT_TYPE_SELECT_LANGUAGE_ACTION = 1026;
export const COMPONENT_TYPE_SET_PAGE_DIRECTION_ACTION = 1027;
export const COMPONENT_TYPE_ANIMATE_ACTION = 1028;
export const COMPONENT_TYPE_ON_EVENT_ACTION = 1029;
export const COMPONENT_TYPE_LVGL_ACTION = 1030;
export const COMPONENT_TYPE_OVERRIDE_STYLE_ACTION = 1031;
export const COMPONENT_TYPE_SORT_ARRAY_ACTION = 1032;
export const COMPONENT_TYPE_LVGL_USER_WIDGET = 1033;
export const COMPONENT_TYPE_TEST_AND_SET_ACTION = 1034;
export const COMPONENT_TYPE_MQTT_INIT = 1035;
export const COMPONENT_TYPE_MQTT_CONNECT = 1036;
export const COMPONENT_TYPE_MQTT_DISCONNECT = 1037;
export const COMPONENT_TYPE_MQTT_EVENT = 1038;
export const COMPONENT_TYPE_MQTT_SUBSCRIBE = 1039;
export const COMPONENT_TYPE_MQTT_UNSUBSCRIBE = 1040;
export const COMPONENT_TYPE_MQTT_PUBLISH = 1041;
export const COMPONENT_TYPE_LABEL_IN_ACTION = 1042;
export const COMPONENT_TYPE_LABEL_OUT_ACTION = 1043;
export const COMPONENT_TYPE_LVGL_ACTION_API = 1044;
export const COMPONENT_TYPE_SET_COLOR_THEME_ACTION = 1045;

/** From here on a build numbers the components that the engine asks its host to run. */
export const FIRST_DASHBOARD_ACTION_COMPONENT_TYPE = 10000;
/**
 * The starts lie 10000 apart, so the ranges stay separate as long as a build has at most 10000
 * types in each: the last action number before this one is 19999.
 */
export const FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE = 20000;
export const FIRST_LVGL_WIDGET_COMPONENT_TYPE = 30000;

/** The numbers of one build. The map to the names goes with the image, so that the host finds what it is asked to run. */
export class ComponentTypeIds {
    /**
     * Declared numbers are not entered here, only those that getId gives out.
     */
    readonly typeToNameMap: Record<number, string> = {};
    /**
     * The key is the type alone. Whether a component is an action therefore counts only when its
     * type is first seen; later ones of that type get the same number.
     */
    private readonly ids = new Map<string, number>();
    private nextActionId = FIRST_DASHBOARD_ACTION_COMPONENT_TYPE;
    private nextWidgetId: number;

    constructor(private readonly traits: Pick<ProjectTypeTraits, 'isDashboard' | 'isLVGL'>) {
        // LVGL decides when both traits are set. With neither, the counter starts at 20000 but is
        // not used, since getId returns before reaching it.
        this.nextWidgetId = traits.isLVGL ? FIRST_LVGL_WIDGET_COMPONENT_TYPE : FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE;
    }

    /**
     * The number that the component's class declares, or else one for its stored type. Nothing when this kind of project can't have the
     * component; the build reports that and writes 0.
     */
    getId(component: { type?: string; flowComponentId?: number; isAction: boolean }): number | undefined {
        const { type, flowComponentId, isAction } = component;
        // Compared with undefined and not by truth, so that a declared 0 is also handed back. This
        // comes before the check of the project, so a declared number holds in projects of every
        // kind.
        if (flowComponentId !== undefined) return flowComponentId;
        // An empty type is treated like a missing one, as there would be no name for the host to
        // look up.
        if (!type || !(this.traits.isDashboard || this.traits.isLVGL)) return undefined;
        let id = this.ids.get(type);
        if (id === undefined) {
            // The number is used before the counter moves on. In a dashboard the widgets Text,
            // TextWidget and Text get 20000, 20001 and 20000 again, and an HTTP action after them
            // gets 10000 from its own counter.
            id = isAction ? this.nextActionId++ : this.nextWidgetId++;
            this.ids.set(type, id);
            this.typeToNameMap[id] = type;
        }
        return id;
    }
}
