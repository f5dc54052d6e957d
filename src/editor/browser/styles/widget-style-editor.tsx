import { observer } from 'mobx-react-lite';
import { Style } from '../../../pages/common/styles/style.ts';
import { getCommonProperties } from '../../../project/common/model/common-properties.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getTypeClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getObjectPropertyDisplayName } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { List } from '../../../ui/browser/list/list.tsx';
import { ViewText } from '../../../ui/browser/view-state.ts';
import { isPropertyInError } from '../grid/check-marks.ts';
import { getNumModifications } from '../grid/common-value.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { GridSections } from '../grid/property-grid.tsx';
import './widget-style-editor.css';

/** Remembered in every project: who works on one state of widgets goes on with it at the next widget. */
const chosenName = new ViewText('selectedStylePropertyName');

/** The styles of widgets, such as those for each state, and the attributes of the chosen one. */
const WidgetStyleEditor = observer(function WidgetStyleEditor({ objects, readOnly }: PropertyEditorProps) {
    const properties = getCommonProperties(objects, true).filter(info => getTypeClass(info) === Style);
    const chosen = properties.find(({ name }) => name === chosenName.value) ?? properties[0];
    if (!chosen) return null;
    const nodes = properties.map(info => {
        const styles = stylesOf(objects, info);
        const count = getNumModifications(styles);
        const label = getObjectPropertyDisplayName(objects[0]!, info).replace(/ style$/, '') + (count ? ` (${count})` : '');
        return { id: info.name, label, selected: info === chosen, isModified: count > 0, isWrong: styles.some(hasError) };
    });
    return (
        <div className="widget-style">
            <List
                label="Styles"
                nodes={nodes}
                selectNode={({ id }) => (chosenName.value = id)}
                renderNode={({ label, isModified, isWrong }) => (
                    <span className={classNames('row-text', isModified && 'widget-style-modified', isWrong && 'widget-style-wrong')}>{label}</span>
                )}
            />
            <GridSections key={chosen.name} objects={stylesOf(objects, chosen)} readOnly={readOnly} isInside />
        </div>
    );
});
registerNamedPropertyEditor('widget-style', WidgetStyleEditor, { isSection: true });

const stylesOf = (objects: readonly QelObject[], info: PropertyInfo) => objects.map(object => valueOf(object, info) as Style);

const hasError = (style: Style) => getClassInfo(style).properties.some(info => isPropertyInError(style, info));
