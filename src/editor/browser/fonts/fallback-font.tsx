/*
 * Registers the editor for the fallback of a font: a field in which one types a name or chooses
 * one from a list. Project fonts are shown by their project names, but what is stored is the
 * variable name in C.
 */
import { BUILT_IN_FONTS } from '../../../lvgl/common/constants/built-in-font-names.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { getFontVarName } from '../../../project/common/project/asset-names.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { ChoosableField, type NameToChoose } from '../grid/editors/choosable-field.tsx';
import { fieldOf } from '../grid/editors/field-props.ts';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';

/** By their names in C: the other fonts of the project, then those of LVGL. */
function findFallbacks(fonts: readonly QelNode[]): NameToChoose[] {
    // The fonts being edited can't be chosen as their own fallback. The list must not be empty, as
    // its first font leads to the project.
    const others = getProject(fonts[0]!)._assets.maps.name.getAllObjectsOfType('fonts').filter(({ object }) => !(fonts as readonly object[]).includes(object));
    return [
        ...others.map(({ name, object }) => ({ name: getFontVarName(object.name), label: name, caption: 'Project' })),
        ...BUILT_IN_FONTS.map(name => ({ name: `lv_font_${name.toLowerCase()}`, label: name, caption: 'LVGL' }))
    ];
}

// An emptied field clears the property.
registerNamedPropertyEditor('fallback-font', props => (
    <ChoosableField {...fieldOf(props)} onChange={name => props.onChange(name || undefined)} getNames={() => findFallbacks(props.objects)} />
));
