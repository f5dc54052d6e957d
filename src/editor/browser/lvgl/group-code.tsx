/*
 * Registers an editor that shows sample C code for the first of the objects, made from the current
 * name of the group.
 */
import { toGroupMember } from '../../../build/common/code/identifiers.ts';
import type { LVGLGroup } from '../../../lvgl-widgets/common/groups/lvgl-groups.ts';
import { CodeTip } from '../grid/editors/code-tip.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';

/**
 * The name passes through toGroupMember, which comes from the code of the build, as C wouldn't
 * take a free text after "groups.". The order of the calls matters in the sample: device first,
 * then ui_create_groups, then ui_init.
 */
const makeCode = (group: string) => `#include "ui.h"
#include "screens.h" // pick group declarations from here

// you should initialize your input device
// before calling "ui_create_groups()"
lv_indev_t *my_indev;
// ...

// call this before "ui_init()"
ui_create_groups();

// set group for your input device
lv_indev_set_group(my_indev, groups.${toGroupMember(group)});

// ...

ui_init();

// ...
`;

const text = (
    <>
        From your code you need to set a destination group for a particular input device using <i>lv_indev_set_group</i>. Below is an example code that does that.
    </>
);

/** How the keys of a device reach the widgets of a group. */
registerNamedPropertyEditor('lvgl-group-code', ({ objects }) => <CodeTip text={text} code={makeCode((objects[0] as LVGLGroup).name)} />);
