/** The events of a widget by name. */
export type WidgetEvents = Readonly<Record<string, WidgetEvent>>;

export interface WidgetEvent {
    /** The engine's number for the event. */
    readonly code: number;
    /** The value type of what the event carries. */
    readonly paramExpressionType: string;
    /** The property that held this event in older files. */
    readonly oldName?: string;
}
