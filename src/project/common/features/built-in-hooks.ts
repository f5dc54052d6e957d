/*
 * Registers checks and an export step under the names of features as soon as the module is loaded,
 * so it has to be imported for them to work. The hooks return nothing: checks push messages onto
 * the list they get, and the shortcuts hook fills in the result object.
 */
import { objectToJS } from '../file/object-writer.ts';
import { Message, MessageType } from '../messages/message.ts';
import type { JsonObject } from '../model/class-info.ts';
import type { QelObject } from '../model/qel-object.ts';
import { findStyle } from '../project/assets.ts';
import { getProject } from '../project/project-helpers.ts';
import { addFeatureHooks, type FeatureHooks } from './feature-hooks.ts';

export const checkCount =
    (limit: number, things: string): FeatureHooks['check'] =>
    (_store, list, messages) => {
        // The limit itself still passes: 32000 actions give no message, 32001 give one error for
        // the whole list.
        if (list.length > limit) messages.push(new Message(MessageType.ERROR, `Max. ${limit} ${things} are supported`, list));
    };

addFeatureHooks('actions', { check: checkCount(32000, 'actions') });

addFeatureHooks('bitmaps', { check: checkCount(65535, 'bitmaps') });
addFeatureHooks('bitmaps', {
    check: (_store, bitmaps, messages) => {
        const project = getProject(bitmaps);
        const { isDashboard, isLVGL } = project.projectTypeTraits;
        if (!isDashboard && !isLVGL && !findStyle(project, 'default'))
            messages.push(new Message(MessageType.ERROR, "'Default' style is missing.", bitmaps));
    }
});

addFeatureHooks('shortcuts', {
    collectExtensionDefinitions: (project, definition, result) => {
        const { buildConfiguration } = definition as QelObject & { buildConfiguration?: string };
        const { shortcuts } = project as unknown as { shortcuts: QelObject };
        const all: JsonObject[] = objectToJS(shortcuts).shortcuts;
        // Shortcuts with a missing or empty `usedIn` go into every build configuration, others
        // only into those they name.
        result.shortcuts = all
            .filter(({ usedIn }) => !usedIn?.length || usedIn.includes(buildConfiguration))
            .map(({ selected: _selected, usedIn: _usedIn, ...shortcut }) => shortcut);
    }
});
