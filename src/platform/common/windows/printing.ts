/**
 * Where pages send the HTML of what is to be printed: tables are too long for a message. The query has the path of the file and, as JSON, the
 * page setup; the answer is "true" when the system has shown the file.
 */
export const PRINT_PDF = '/windows/print-pdf';
