import { getFlow as findFlow } from '../../../flow/common/flow-of-object.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { Flow } from './flow.ts';

/** The page or user action that the object is or lies in. Components know only a side of it: `getFlowAround`. */
export const getFlow = (object: QelNode): Flow | undefined => findFlow(object) as Flow | undefined;
