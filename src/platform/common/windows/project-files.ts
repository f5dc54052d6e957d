/** Whether a path names a project or a dashboard package. */
export const isProjectFile = (path: string): boolean => /\.(qel-project|qel-dashboard)$/i.test(path);
