/**
 * Types the joining of the engine's sources, in memory or into `joinedFolder`.
 */
export const joinedFolder: string;
export function joinDeviceEngine(): Promise<{ files: Record<string, string>; missing: string[] }>;
export default function writeDeviceEngine(): Promise<string[]>;
