/*
 * Adds the panels for the pages, user widgets, actions and fonts of a project. The calls run when
 * the module is loaded, so importing it is enough. Each call names a function that takes the array
 * out of the project and the selection that goes with it; the texts and icons are for display.
 */
import type { Action } from '../../../pages/common/pages/action.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { ItemLabel } from '../trees/project-tree.tsx';
import { registerList } from './register-list.tsx';

/** Where actions are flows, the others are marked. */
const getBadge = (action: Action) => (hasFlowSupport(action) && action.isNative ? 'NATIVE' : undefined);

registerList('pages', {
    id: 'PAGES',
    name: 'Pages',
    icon: 'svg:pages',
    empty: 'Add a page to put widgets on it.',
    list: project => project.userPages,
    selectedObject: 'selectedUserPageObject'
});
registerList('widgets', {
    id: 'WIDGETS',
    name: 'User Widgets',
    icon: 'svg:user_widgets',
    empty: 'Widgets that you put together once and use on many pages.',
    list: project => project.userWidgets,
    selectedObject: 'selectedUserWidgetObject'
});
registerList('actions', {
    id: 'ACTIONS',
    name: 'User Actions',
    icon: 'material:code',
    // A function, as the text depends on the type of the project that is open when the panel is
    // drawn.
    empty: ({ projectTypeTraits }) =>
        projectTypeTraits.hasFlowSupport ? 'Flows with a name, which others can call.' : 'C functions that you write in the firmware, for the events of widgets.',
    list: project => project.actions,
    selectedObject: 'selectedActionObject',
    renderItem: action => <ItemLabel object={action} badge={getBadge(action as Action)} />
});
registerList('fonts', {
    name: 'Fonts',
    icon: 'material:font_download',
    empty: 'Add a font to use it in styles.',
    place: 'right',
    // An empty array is truthy too, so a project with a font collection but no fonts passes, and
    // one without the collection doesn't.
    isWanted: project => project.fonts,
    list: project => project.fonts,
    selectedObject: 'selectedFontObject'
});
