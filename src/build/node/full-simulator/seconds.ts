/** "21.7" */
export const secondsSince = (start: number): string => ((Date.now() - start) / 1000).toFixed(1);
