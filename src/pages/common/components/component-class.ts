import { getSerializationProject } from '../../../project/common/file/create-object.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { findClass, isSubclassOf } from '../../../project/common/model/class-registry.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/*
 * Components store the name of their class as `type`, some without its end: "Select" is a `SelectWidget`. Everything that looks for
 * the class of such a name asks here.
 */

/** Names that are brought up to date in the file. */
const RENAMED = new Map([
    ['EvalActionComponent', 'EvalJSExprActionComponent'],
    ['ScpiActionComponent', 'SCPIActionComponent'],
    ['GetVariableActionComponent', 'WatchVariableActionComponent'],
    ['HTTPGet', 'HTTP'],
    ['LayoutViewWidget', 'UserWidgetWidget'],
    ['LayoutView', 'UserWidgetWidget'],
    ['SCPITerminalWidget', 'InstrumentTerminalWidget']
]);

/** Dashboards have widgets of their own under the names that devices use too. */
const DASHBOARD_WIDGET = /^(DropDownList|QRCode|Progress|Button|Text|Bitmap|Rectangle)(Widget)?$/;

/** The class of a stored component. One that isn't known gets a placeholder, which keeps what was stored. */
export function getComponentClass(store: ProjectStore, json: JsonObject, declaredClass: QelObjectClass): QelObjectClass {
    if (!json.type) return isBaseClass(declaredClass) ? placeholder() : declaredClass;
    json.type = RENAMED.get(json.type) ?? json.type;
    return getClassFromType(store, String(json.type));
}

export function getClassFromType(store: ProjectStore, type: string): QelObjectClass {
    return findComponentClass(store, lookUpName(store, type)) ?? placeholder();
}

function lookUpName(store: ProjectStore, type: string): string {
    if (type.startsWith('Local.')) return 'UserWidgetWidget';
    if (type === 'OverrideStyle') return 'OverrideStyleActionComponent';
    const [, dashboardWidget] = DASHBOARD_WIDGET.exec(type) ?? [];
    const project = (getSerializationProject() as Project | undefined) ?? store.project;
    return dashboardWidget && project?.projectTypeTraits.isDashboard ? `${dashboardWidget}DashboardWidget` : type;
}

function findComponentClass(store: ProjectStore, name: string): QelObjectClass | undefined {
    const shortName = name.replace(/ActionComponent$/, '');
    const registered = [`${name}Widget`, name, shortName].map(findClass).find(isComponentClass);
    return registered ?? store.importedActionComponentClasses.get(name) ?? store.importedActionComponentClasses.get(shortName);
}

/** A file may name any class here, such as that of pages. */
const isComponentClass = (objectClass: QelObjectClass | undefined): boolean =>
    objectClass !== undefined && isSubclassOf(objectClass.classInfo, findClass('Component')!.classInfo);

const isBaseClass = (objectClass: QelObjectClass) => ['Component', 'Widget', 'ActionComponent'].some(name => findClass(name) === objectClass);

const placeholder = () => findClass('NotFoundComponent')!;
