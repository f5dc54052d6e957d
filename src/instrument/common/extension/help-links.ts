/** A page of the web. Of those that don't say how they are reached, the safe way. */
export function getWebAddress(helpLink: string): string | undefined {
    const link = helpLink.trim();
    if (link.startsWith('//')) return `https:${link}`;
    return /^https?:\/\//.test(link) ? link : undefined;
}

/** Where the help link of a command leads: into the web, or to a page of its documentation, whose address is given without a "/" at its end. */
export function getHelpAddress(docsUrl: string, helpLink: string): string {
    // Pages are named after commands: a question mark begins no query.
    return getWebAddress(helpLink) ?? `${docsUrl}/${helpLink.trim().replaceAll('\\', '/').replaceAll('?', '%3F')}`;
}
