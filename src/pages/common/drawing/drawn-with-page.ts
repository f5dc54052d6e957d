import { getFlow } from '../../../flow/common/flow-of-object.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isLVGLProject, isQelGuiLiteProject } from '../../../project/common/project/project-types.ts';

/** Whether the ground of the page already shows the object, as its device does. What is still on its way from the palette belongs to no page. */
export const isDrawnWithPage = (object: QelObject): boolean => isLVGLProject(object) || (isQelGuiLiteProject(object) && getFlow(object) !== undefined);
