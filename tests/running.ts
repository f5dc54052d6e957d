/** Whatever a test runs against and can say how it stands. */
export const running = new Set<{ describe(): Promise<string> }>();
