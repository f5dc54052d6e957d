import { getKey, getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isValue } from '../../../project/common/model/value-object.ts';

/** The property at which a message points, and what it holds now; nothing when it holds nothing. */
export function getHeldValue(object: QelNode | undefined): { owner: QelObject; name: string; value: unknown } | undefined {
    if (!object || !isValue(object)) return undefined;
    const owner = getParent(object) as QelObject;
    const name = getKey(object)!;
    const value = getProperty(owner, name);
    return value === undefined || value === null ? undefined : { owner, name, value };
}
