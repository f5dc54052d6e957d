import { observer } from 'mobx-react-lite';
import type { LVGLGroup, LVGLGroups } from '../../../lvgl-widgets/common/groups/lvgl-groups.ts';
import type { LVGLStyle, LVGLStyles } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { CheckField } from '../../../ui/browser/property/check-controls.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';

/** Of all groups one gets what an encoder or a keyboard of the simulator sends. */
registerNamedPropertyEditor(
    'lvgl-default-group',
    observer(({ id, label, objects, propertyInfo, readOnly }) => {
        const group = objects[0] as LVGLGroup;
        const { lvglGroups } = getProject(group);
        const name = propertyInfo.name as 'defaultGroupForEncoderInSimulator' | 'defaultGroupForKeyboardInSimulator';
        const set = (isOn: boolean) => getProjectStore(group).updateObject<LVGLGroups>(lvglGroups, { [name]: isOn ? group.name : '' });
        // The two differ in their last words, which have no room beside an editor.
        return (
            <label className="check">
                <CheckField id={id} value={lvglGroups[name] === group.name} readOnly={readOnly} onChange={set} isSwitch />
                <span className="check-text">{label}</span>
            </label>
        );
    })
);

/** Of all styles for a type of widget one is that of new and plain widgets. */
registerNamedPropertyEditor(
    'lvgl-default-style',
    observer(({ id, objects, readOnly }) => {
        const style = objects[0] as LVGLStyle;
        const { lvglStyles } = getProject(style);
        const { forWidgetType, name } = style;
        const set = (isOn: boolean) => {
            const { [forWidgetType]: _before, ...others } = lvglStyles.defaultStyles;
            getProjectStore(style).updateObject<LVGLStyles>(lvglStyles, { defaultStyles: isOn ? { ...others, [forWidgetType]: name } : others });
        };
        return <CheckField id={id} value={style.isDefault} readOnly={readOnly} onChange={set} isSwitch />;
    })
);
