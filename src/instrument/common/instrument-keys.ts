/** The key of what is remembered of an instrument outside of its database. */
export const keyOfInstrument = (uuid: string, name: string): string => `instrument/${uuid}/${name}`;

export const simulatorPanelId = (uuid: string): string => `web-simulator-${uuid}`;
