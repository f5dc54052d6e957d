import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { findClass, getClassesDerivedFrom } from '../../../project/common/model/class-registry.ts';
import type { EnumItem } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { LVGLStyle } from './lvgl-style.ts';

/** "Button" for "LVGLButtonWidget". */
export const getWidgetTypeName = (type: string): string => findClass(type)?.classInfo.componentPaletteLabel ?? (findClass(type) ? getComponentName(type) : type);

/** The styles that are made for a type of widget, also those of imported projects. */
export const getStyleItems = (object: QelObject, widgetType: string): EnumItem[] =>
    getProject(object)
        ._assets.maps.name.getAllObjectsOfType('allLvglStyles')
        .filter(({ object: style }) => (style as LVGLStyle).forWidgetType === widgetType)
        .map(({ name }) => ({ id: name, label: name }));

/** The types of widgets that the project's LVGL has. A screen comes with its page, but can have a style. */
export function getStyledTypes(store: ProjectStore): { id: string; label: string }[] {
    const isThere = (type: string) => type === 'LVGLScreenWidget' || findClass(type)?.classInfo.enabledInComponentPalette?.('lvgl', store) !== false;
    return getClassesDerivedFrom(store, findClass('LVGLWidget')!)
        .filter(({ name }) => isThere(name))
        .map(({ name }) => ({ id: name, label: getWidgetTypeName(name) }))
        .sort((a, b) => a.label.localeCompare(b.label));
}
