/*
 * Registers, as a side effect of being imported, the checks that look at the actions or the
 * bitmaps as a whole.
 */
import { Message, MessageType } from '../../model/message.ts';
import { findStyle } from '../assets.ts';
import { getProject } from '../project-helpers.ts';
import { addFeatureHooks, type FeatureHooks } from './feature-hooks.ts';

export const checkCount =
    (limit: number, things: string): FeatureHooks['check'] =>
    (list, messages) => {
        // The limit itself is still allowed: 32000 actions pass, 32001 give one error for the
        // whole list.
        if (list.length > limit) messages.push(new Message(MessageType.ERROR, `Max. ${limit} ${things} are supported`, list));
    };

addFeatureHooks('actions', { check: checkCount(32000, 'actions') });

addFeatureHooks('bitmaps', { check: checkCount(65535, 'bitmaps') });
// Added to the count check, not in place of it: hooks of one feature accumulate and run in this
// order.
addFeatureHooks('bitmaps', {
    check: (bitmaps, messages) => {
        const project = getProject(bitmaps);
        const { isDashboard, isLVGL } = project.projectTypeTraits;
        if (!isDashboard && !isLVGL && !findStyle(project, 'default'))
            messages.push(new Message(MessageType.ERROR, "'Default' style is missing.", bitmaps));
    }
});
