/** The short name of a component's type: "Delay" for "DelayActionComponent", "Button" for "LVGLButtonWidget". */
export function getComponentName(type: string): string {
    const parts = type.split('/');
    const name = parts.length === 2 ? parts[1]! : type;
    const withoutPrefix = name.startsWith('LVGL') && !name.endsWith('ActionComponent') ? name.slice('LVGL'.length) : name;
    return withoutPrefix.replace(/(EmbeddedWidget|DashboardWidget|Widget|ActionComponent)$/, '');
}
