import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { findClass, getClassesDerivedFrom } from '../../../project/common/model/class-registry.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** "Button" for "LVGLButtonWidget". */
export const getWidgetTypeName = (type: string): string => findClass(type)?.classInfo.componentPaletteLabel ?? (findClass(type) ? getComponentName(type) : type);

/** The types of widgets that the project's LVGL has. A screen comes with its page, but can have a style. */
export function getStyledTypes(store: ProjectStore): { id: string; label: string }[] {
    const isThere = (type: string) => type === 'LVGLScreenWidget' || findClass(type)?.classInfo.enabledInComponentPalette?.('lvgl', store) !== false;
    return getClassesDerivedFrom(store, findClass('LVGLWidget')!)
        .filter(({ name }) => isThere(name))
        .map(({ name }) => ({ id: name, label: getWidgetTypeName(name) }))
        .sort((a, b) => a.label.localeCompare(b.label));
}
