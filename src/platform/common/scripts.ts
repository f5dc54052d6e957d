/** Where the main process takes and gives the scripts of users. */
export const SCRIPTS = '/scripts/';
