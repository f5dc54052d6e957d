import { formatBytes } from '../../../base/common/sizes.ts';
import type { CompactionResult } from '../../../platform/common/database/databases.ts';

/** Such as "1.2 MB or 3.1 %": the smaller the share, the more digits it has. */
export function describeReduction({ sizeBefore, sizeAfter }: CompactionResult): string {
    const saved = sizeBefore - sizeAfter;
    const percent = sizeBefore > 0 ? (100 * saved) / sizeBefore : 0;
    const digits = percent < 1 ? 2 : percent < 10 ? 1 : 0;
    return `${formatBytes(saved)} or ${Number(percent.toFixed(digits))} %`;
}
