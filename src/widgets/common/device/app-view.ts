/*
 * Describes a container that shows a page chosen at run time by the name in a variable. Two
 * getters answer for the editor: which page that is, and whether following it leads back to the
 * page the widget stands on. For a given flow context the page is looked up afresh from the
 * current value. Drawing covers just the widget's own background.
 */
import { WIDGET_TYPE_APP_VIEW } from '../../../flow/common/component-type-ids.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { CONTAINERS_GROUP } from '../containers/child-widgets.ts';
import { findPageOfVariable, showsItself } from '../containers/shown-pages.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintRectangle } from './painters/rectangle.ts';

/** Shows the page whose name a variable holds. */
export class AppViewWidget extends DeviceWidget {
    /**
     * Cached by the call at the end of the module, so use it for what the project states and not
     * for a value that changes while a flow runs.
     */
    get shownPage(): Page | undefined {
        return findPageOfVariable(this);
    }

    get isCycleDetected(): boolean {
        return showsItself(this);
    }

    getPage({ dataContext }: FlowContext): Page | undefined {
        const name: unknown = this.data && dataContext.get(this.data);
        // The variable may hold anything. A number, an empty name or an unset variable gives no
        // page instead of a failed lookup.
        return name && typeof name === 'string' ? findPage(getProject(this), name) : undefined;
    }

    override draw(surface: Surface): void {
        paintRectangle(surface, { style: getDrawnStyle(this.style), isBackground: true });
    }

    static override classInfo: ClassInfo<AppViewWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: CONTAINERS_GROUP,
        flowComponentId: WIDGET_TYPE_APP_VIEW,
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:web_asset',
        // The two checks are independent: the first reports a view without a variable, the second
        // one whose page would contain itself without end.
        check: (view, messages) => {
            if (!view.data) messages.push(propertyNotSetMessage(view, 'data'));
            if (view.isCycleDetected) messages.push(propertyMessage(view, 'data', 'Cycle detected: the page shows itself'));
        }
    });
}
registerClass('AppViewWidget', AppViewWidget);
// Must follow the class, whose getters it replaces by name; a renamed getter has to be renamed
// here as well.
cacheGetters(AppViewWidget, ['shownPage', 'isCycleDetected']);
