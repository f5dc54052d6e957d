/** "strict" finds views that read observable values without following them: see `strict-views.js`. Most builds have no kind. */
export const BUILD_KIND = process.env.BRIVON_STRICT_VIEWS ? 'strict' : '';
