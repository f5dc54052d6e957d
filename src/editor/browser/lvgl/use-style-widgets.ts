import { autorun } from 'mobx';
import { useEffect, useState } from 'react';
import { loadLvglEngines } from '../../../lvgl/common/module/lvgl-engines.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { LVGLPageEditorRuntime } from '../../../lvgl-widgets/common/pages/page-editor-runtime.ts';
import { STYLE_PAGE_SIZE, StylePage } from '../../../lvgl-widgets/common/pages/style-page.ts';
import { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { keyOfSelection } from '../grid/common-value.ts';

/**
 * The widget on which an owner of style values can be seen: a widget itself, or one that shows a named style. Those widgets nobody sees;
 * they are there for as long as their styles are edited, so that the editor can tell what a style doesn't set.
 */
export function useStyleWidgets(owners: readonly QelObject[]): (owner: QelObject) => LVGLWidget | undefined {
    const [stylePage, setStylePage] = useState<StylePage>();
    const version = getLvglVersion(owners[0]!);
    const isDark = Boolean(getProject(owners[0]!).settings.general.darkTheme);
    const names = owners.map(owner => (owner instanceof LVGLStyle ? owner.name : '')).join();
    useEffect(() => {
        const styles = owners.filter(owner => owner instanceof LVGLStyle);
        if (!styles.length) return undefined;
        let stop = () => {};
        let isGone = false;
        const show = async () => {
            const makeEngine = await loadLvglEngines();
            if (isGone) return;
            const module = makeEngine(version);
            module._init!(0, 0, 0, 0, STYLE_PAGE_SIZE, STYLE_PAGE_SIZE, Number(isDark), 0, 0);
            const shown = new StylePage(styles);
            const runtime = new LVGLPageEditorRuntime(shown.page, module);
            stop = autorun(() => runtime.build());
            setStylePage(shown);
        };
        show().catch(error => console.error('The styles can not be shown:', error));
        return () => {
            isGone = true;
            stop();
        };
    }, [keyOfSelection(owners), names, version, isDark]);
    return owner => (owner instanceof LVGLWidget ? owner : stylePage?.findWidget(owner as LVGLStyle));
}
