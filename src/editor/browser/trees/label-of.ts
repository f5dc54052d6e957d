import { objectToString } from '../../../project/common/model/labels.ts';
import { getClassInfo, type QelNode } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** What a row shows of an object. */
export const labelOf = (object: QelNode): string =>
    (object instanceof QelObject ? getClassInfo(object).listLabel?.(object, true) : undefined) ?? objectToString(object);
