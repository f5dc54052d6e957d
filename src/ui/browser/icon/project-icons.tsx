/*
 * Draws the icons of project types and picks one for a project file. Each drawn icon is a function
 * from a size to an element, so one drawing serves every size. `getProjectIcon` goes from the
 * strongest sign to the weakest: two types that win over the path, then the path's ending, then
 * the table, and last the general icon.
 */
import type { ReactElement, ReactNode } from 'react';
import { Icon } from './icon.tsx';
import { draw } from './named-icons.tsx';

type SizedIcon = (size: number) => ReactElement;

/**
 * `draw` runs once for each icon, when the module loads; a call with a size only wraps that shared
 * drawing in a new `Icon`.
 */
const sized = (children: ReactNode): SizedIcon => {
    const drawing = draw(children);
    return size => <Icon icon={drawing} size={size} />;
};

const screen = <path d="M5 4.5h14a1.5 1.5 0 0 1 1.5 1.5v9a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V6A1.5 1.5 0 0 1 5 4.5zM9 20h6M12 16.5V20" />;
const letterL = <path d="M8.5 7.5v5.5h3" />;

/** The front of an instrument. */
export const ZIDI_PROJECT_ICON = sized(
    <>
        <rect x="2.5" y="5.5" width="19" height="13" rx="1.5" />
        <path d="M5.5 13c1.5-6 3-6 4 0s2.5 2 3-1M17.5 9.5v.01M17.5 14.5v.01" />
    </>
);
export const LVGL_PROJECT_ICON = sized(
    <>
        {screen}
        {letterL}
    </>
);
export const LVGL_WITH_FLOW_PROJECT_ICON = sized(
    <>
        {screen}
        {letterL}
        <path d="M14.5 9.5v3h1.3" />
        <circle cx="14.5" cy="8.3" r="1.1" />
        <circle cx="17" cy="12.5" r="1.1" />
    </>
);
export const MICROPYTHON_ICON: SizedIcon = size => <Icon icon="svg:micropython" size={size} />;
export const APPLET_ICON = sized(
    <>
        <rect x="3.5" y="3.5" width="17" height="17" rx="4" />
        <path d="M9.5 8l6 4-6 4z" />
    </>
);
export const QEL_GUI_PROJECT_ICON = sized(
    <>
        {screen}
        <path d="M7 8h4v4H7zM14 8h3M14 12h3" />
    </>
);
export const QEL_GUI_LITE_PROJECT_ICON = sized(
    <>
        {screen}
        <path d="M9 10.5h6" />
    </>
);
export const DASHBOARD_PROJECT_ICON = sized(
    <>
        <path d="M4.8 17.5a8.5 8.5 0 1 1 14.4 0zM12 13l3.5-4" />
        <path d="M7 13v.01M12 8v.01" />
    </>
);

/**
 * A `Map` has no inherited keys, so a type such as "constructor" finds nothing here, and neither
 * does undefined.
 */
const OF_PROJECT_TYPES = new Map<string | undefined, SizedIcon>([
    ['resource', MICROPYTHON_ICON],
    ['applet', APPLET_ICON],
    ['qel-gui-lite', QEL_GUI_LITE_PROJECT_ICON]
]);

/** The icon of a project file, by the type that the project has. */
export function getProjectIcon(filePath: string, projectType: string | undefined, size: number, hasFlowSupport?: boolean): ReactElement {
    if (projectType === 'zidi') return ZIDI_PROJECT_ICON(size);
    if (projectType === 'lvgl') return (hasFlowSupport ? LVGL_WITH_FLOW_PROJECT_ICON : LVGL_PROJECT_ICON)(size);
    // Stands after the two types above and before the table: "a.qel-dashboard" of type "zidi"
    // keeps the icon of its type, but of type "applet" it gets this one.
    if (filePath.endsWith('.qel-dashboard') || projectType === 'dashboard') return DASHBOARD_PROJECT_ICON(size);
    return (OF_PROJECT_TYPES.get(projectType) ?? QEL_GUI_PROJECT_ICON)(size);
}
