/*
 * Makes the line drawings once, when the module loads, and offers them in two ways: as constants
 * to import, and through a table in which the icon component looks up what follows "svg:". The
 * shared frame sets stroke and fill for all shapes inside, and a shape can override them. A name
 * that the table lacks gives undefined, and then the icon component draws nothing. A new drawing
 * can be named in an icon only after it has an entry in the table.
 */
import type { ReactElement, ReactNode } from 'react';

/** Line drawings on a 24 × 24 grid, in the colour of the surrounding text. */
export const draw = (children: ReactNode): ReactElement => (
    <svg viewBox="0 0 24 24" fill="none" stroke="currentColor" strokeWidth="1.8" strokeLinecap="round" strokeLinejoin="round">
        {children}
    </svg>
);

/**
 * The circle reaches from 12 - 8.5 = 3.5 to 20.5, so the line across starts at 3.5 and is 17 long.
 */
export const LANGUAGE_ICON = draw(
    <>
        <circle cx="12" cy="12" r="8.5" />
        <path d="M3.5 12h17M12 3.5c5 5 5 12 0 17M12 3.5c-5 5-5 12 0 17" />
    </>
);
export const CHANGES_ICON = draw(<path d="M12 3.5v9M7.5 8h9M7.5 19.5h9" />);
export const VARIABLE_ICON = draw(
    <path d="M8 4c-2.5 0-3 1-3 3v2c0 2-1 3-2 3 1 0 2 1 2 3v2c0 2 .5 3 3 3M16 4c2.5 0 3 1 3 3v2c0 2 1 3 2 3-1 0-2 1-2 3v2c0 2-.5 3-3 3M9.5 9.5l5 5M14.5 9.5l-5 5" />
);
/**
 * The connecting lines start at the lower edge of the first box, 3.5 + 5 = 8.5, and end at 13.5,
 * the left edge of the other two.
 */
export const HIERARCHY_ICON = draw(
    <>
        <rect x="3.5" y="3.5" width="7" height="5" rx="1" />
        <rect x="13.5" y="10" width="7" height="4.5" rx="1" />
        <rect x="13.5" y="17" width="7" height="4" rx="1" />
        <path d="M7 8.5V19h6.5M7 12.2h6.5" />
    </>
);
/**
 * Shapes aren't filled, so a line would show through a knob. The upper one stops at 14.5 - 2.5 =
 * 12 and goes on at 17.
 */
export const PROPERTIES_ICON = draw(
    <>
        <path d="M4 7h8M17 7h3M4 17h3M12 17h8" />
        <circle cx="14.5" cy="7" r="2.5" />
        <circle cx="9.5" cy="17" r="2.5" />
    </>
);
export const COMPONENTS_ICON = draw(
    <>
        <rect x="3.5" y="13.5" width="7" height="7" rx="1" />
        <rect x="13.5" y="13.5" width="7" height="7" rx="1" />
        <rect x="3.5" y="3.5" width="7" height="7" rx="1" />
        <path d="M17 2.8 21.2 7 17 11.2 12.8 7z" />
    </>
);
/**
 * Lines of length 0.01 become dots through their round ends, and the greater stroke width makes
 * these dots larger than usual.
 */
export const PALETTE_ICON = draw(
    <>
        <path d="M12 3.5a8.5 8.5 0 0 0 0 17c1.5 0 2-1 1.6-2.2-.5-1.6.3-2.8 2-2.8H18c1.6 0 2.5-1.2 2.5-3.5 0-4.7-3.8-8.5-8.5-8.5z" />
        <path d="M7.5 12v.01M9.5 8v.01M14.5 8v.01" strokeWidth="2.6" />
    </>
);
export const PAGE_ICON = draw(<path d="M6 3.5h8l4.5 4.5v12.5H6zM14 3.5V8h4.5" />);
/**
 * The page behind is drawn only where the one in front leaves it visible, as nothing is filled
 * that could cover it.
 */
export const PAGES_ICON = draw(<path d="M8.5 3.5h7L20 8v9H8.5zM15.5 3.5V8H20M8.5 7H4.5v13.5H16V17" />);
export const USER_WIDGET_ICON = draw(
    <>
        <rect x="3.5" y="5" width="17" height="14" rx="2" />
        <path d="M8 10h8M8 14h5" />
    </>
);
export const USER_WIDGETS_ICON = draw(
    <>
        <rect x="3.5" y="8" width="13.5" height="11.5" rx="2" />
        <path d="M7 12h6.5M7 15.5h4M7 4.5h11.5a2 2 0 0 1 2 2V16" />
    </>
);
export const README_ICON = draw(<path d="M12 6.5c-2-1.6-4.6-2-8.5-2v13c3.9 0 6.5.4 8.5 2 2-1.6 4.6-2 8.5-2v-13c-3.9 0-6.5.4-8.5 2zM12 6.5v13" />);
export const LOG_ICON = draw(<path d="M4 6h.01M4 12h.01M4 18h.01M8 6h12M8 12h12M8 18h8" />);
export const WATCH_PANEL_ICON = draw(
    <>
        <path d="M2.5 12C5 7.5 8.3 5.5 12 5.5s7 2 9.5 6.5c-2.5 4.5-5.8 6.5-9.5 6.5S5 16.5 2.5 12z" />
        <circle cx="12" cy="12" r="3" />
    </>
);
export const QUEUE_PANEL_ICON = draw(
    <>
        <rect x="3.5" y="4" width="17" height="4" rx="1" />
        <rect x="3.5" y="10.5" width="17" height="4" rx="1" />
        <path d="M12 17v4M9.5 19l2.5 2.5 2.5-2.5" />
    </>
);
export const ACTIVE_FLOWS_PANEL_ICON = draw(
    <>
        <rect x="3" y="4" width="6.5" height="5" rx="1" />
        <path d="M9.5 6.5h4a2 2 0 0 1 2 2v2M12.5 12.5l7 4.25-7 4.25z" />
    </>
);
/**
 * The inner circle sets its own fill, as it would otherwise inherit none and be a ring.
 */
export const BREAKPOINTS_PANEL_ICON = draw(
    <>
        <circle cx="12" cy="12" r="8.5" />
        <circle cx="12" cy="12" r="3.5" fill="currentColor" />
    </>
);
export const PROJECT_EDITOR_SCRAPBOOK = draw(
    <path d="M6.5 3.5h12v17h-12a1.5 1.5 0 0 1-1.5-1.5V5a1.5 1.5 0 0 1 1.5-1.5zM8.5 3.5v17M3.5 8h3M3.5 12h3M3.5 16h3M12 8h3.5" />
);

/**
 * These two are descriptions for the icon font and not drawings, so they have no entry in the
 * table.
 */
export const RECORD_AUDIO_ICON = 'material:mic';
export const RECORD_VIDEO_ICON = 'material:videocam';

/**
 * Not exported: other modules reach it only through the table, under the name micropython.
 */
const PYTHON_ICON = draw(
    <path d="M12 3.5c-3 0-4 1-4 3V9h5M8 9H6.5c-2 0-3 1.2-3 3.5S4.5 16 6.5 16H8M12 20.5c3 0 4-1 4-3V15h-5M16 15h1.5c2 0 3-1.2 3-3.5S19.5 8 17.5 8H16M10.5 6v.01M13.5 18v.01" />
);

/** The drawings that an icon names with "svg:". */
export const NAMED_ICONS: Readonly<Record<string, ReactElement | undefined>> = {
    language: LANGUAGE_ICON,
    changes: CHANGES_ICON,
    variable: VARIABLE_ICON,
    hierarchy: HIERARCHY_ICON,
    properties: PROPERTIES_ICON,
    components: COMPONENTS_ICON,
    palette: PALETTE_ICON,
    pages: PAGES_ICON,
    page: PAGE_ICON,
    user_widgets: USER_WIDGETS_ICON,
    user_widget: USER_WIDGET_ICON,
    readme: README_ICON,
    micropython: PYTHON_ICON,
    log: LOG_ICON,
    watch_panel: WATCH_PANEL_ICON,
    queue_panel: QUEUE_PANEL_ICON,
    active_flows_panel: ACTIVE_FLOWS_PANEL_ICON,
    breakpoints_panel: BREAKPOINTS_PANEL_ICON,
    'project-editor-scrapbook': PROJECT_EDITOR_SCRAPBOOK
};
