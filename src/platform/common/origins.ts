/** The one host name under which every page of the application is served, whatever port the server listens on. */
export const APPLICATION_HOST = 'brivon.localhost';

/** A host of its own, and for a browser another site, for content that is not ours: help pages, previews, simulators. */
export const CONTENT_HOST = 'brivon-content.localhost';

export const APPLICATION_ORIGIN = `http://${APPLICATION_HOST}`;
