/** A plug, as the status of connections shows it. */
export const connectorPicture =
    '<svg viewBox="0 0 24 24" fill="none" stroke="#808080" stroke-width="2" stroke-linecap="round"><circle cx="8" cy="12" r="3"/><circle cx="16" cy="12" r="3"/><path d="M2 12h3M11 12h2M19 12h3"/></svg>';
