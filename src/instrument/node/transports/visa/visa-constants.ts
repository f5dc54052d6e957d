/** What the functions of a VISA library answer. */
export const VI_SUCCESS = 0;
/** A line has ended, and perhaps the message with it. */
export const VI_SUCCESS_TERM_CHAR = 0x3fff0005;
export const VI_ERROR_TMO = 0xbfff0015;

/** Whether END is sent with the last byte of a message, and whether it's ignored when it comes. */
export const VI_ATTR_SEND_END_EN = 0x3fff0016;
export const VI_ATTR_SUPPRESS_END_EN = 0x3fff0036;

/** Of one maker's library: how a search looks for instruments on the network, and for how many milliseconds. */
export const VI_RS_ATTR_TCPIP_FIND_RSRC_TMO = 0x0faf0001;
export const VI_RS_ATTR_TCPIP_FIND_RSRC_MODE = 0x0faf0002;

const ERRORS: Record<number, [name: string, explanation: string]> = {
    0xbfff0000: ['VI_ERROR_SYSTEM_ERROR', ''],
    0xbfff000e: ['VI_ERROR_INV_OBJECT', ''],
    0xbfff000f: ['VI_ERROR_RSRC_LOCKED', 'Another program is using this instrument.'],
    0xbfff0011: ['VI_ERROR_RSRC_NFOUND', 'No instrument answers there. Is it plugged in and switched on?'],
    0xbfff0012: ['VI_ERROR_INV_RSRC_NAME', 'This is not the name of a resource.'],
    0xbfff0015: ['VI_ERROR_TMO', 'The instrument takes too long to answer.'],
    0xbfff003e: ['VI_ERROR_IO', 'The connection to the instrument has failed. Is it plugged in and switched on?'],
    0xbfff005f: ['VI_ERROR_NLISTENERS', 'No instrument listens there. Is it switched on?'],
    0xbfff0067: ['VI_ERROR_NSUP_OPER', ''],
    0xbfff0072: ['VI_ERROR_RSRC_BUSY', 'Another program is using this instrument.'],
    0xbfff00a6: ['VI_ERROR_CONN_LOST', 'The connection to the instrument is lost.']
};

export const isError = (status: number): boolean => status >= 0x80000000;

/** What helps the user, and what the library has answered. */
export function describeStatus(status: number): string {
    const [name, explanation] = ERRORS[status] ?? [`VISA Error 0x${status.toString(16).toUpperCase()}`, ''];
    return explanation ? `${explanation} (${name})` : name;
}
