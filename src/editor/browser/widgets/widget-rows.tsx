/*
 * Supplies property grid rows that act on the selected widgets: opening or fitting a user widget,
 * opening an embedded dashboard, resizing to a bitmap, and copying or building table options. Each
 * row is registered under a name when the module loads and gets the selected objects from the
 * grid. A row that doesn't apply renders nothing, so the conditions for an action stand next to
 * its button. Changes go through updateObject or the widget's own methods.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import { DataContext } from '../../../flow/common/data-context.ts';
import type { Structure } from '../../../flow/common/variables/structure.ts';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { findAsset, findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isValidUrl } from '../../../project/common/store/file-paths.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { info } from '../../../ui/browser/toast/toast.tsx';
import type { UserWidgetWidget } from '../../../widgets/common/containers/user-widget.ts';
import type { BitmapDashboardWidget } from '../../../widgets/common/dashboard/bitmap.ts';
import type { EmbeddedDashboardWidget } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import type { TabulatorOptions } from '../../../widgets/common/table/table-options.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';

/* The rows that widgets add to the property grid: buttons for what can be done with them. */

registerNamedPropertyEditor('user-widget', ({ objects, readOnly }) => {
    // Both actions concern one particular user widget, so a selection of several gets no buttons.
    // Opening stays possible when the grid is read-only; fitting the size changes the project and
    // doesn't.
    if (objects.length !== 1) return null;
    const widget = objects[0] as UserWidgetWidget;
    return (
        <span className="property-buttons">
            <Button size="small" color="primary" onClick={() => widget.open()}>
                Show User Widget
            </Button>
            <Button size="small" disabled={readOnly} onClick={() => widget.fitSize()}>
                Fit to User Widget Size
            </Button>
        </span>
    );
});

const OpenDashboard = observer(function OpenDashboard({ objects }: PropertyEditorProps) {
    // With several widgets selected this is false, and with no usable file it is undefined; both
    // end in no button.
    const path = objects.length === 1 && findFile(objects[0] as EmbeddedDashboardWidget);
    if (!path) return null;
    return (
        <Button size="small" onClick={() => runWindowCommand({ window: 'open-project', args: [path] })}>
            Open Dashboard
        </Button>
    );
});
registerNamedPropertyEditor('open-embedded-dashboard', OpenDashboard);

/** The file that a constant expression names; addresses can't be edited. */
function findFile(widget: EmbeddedDashboardWidget): string | undefined {
    // An expression that can't be evaluated as a constant throws. That is an ordinary case here,
    // for example while the user is still typing, and it just means that there is no file to open.
    try {
        const { value } = evalConstantExpression(getProject(widget), widget.dashboard);
        // An empty text or a value of another type is turned away before the path is resolved,
        // since resolving an empty name would not point to a dashboard.
        const path = typeof value === 'string' && value ? getProjectStore(widget).getAbsoluteFilePath(value) : undefined;
        // The test is made on the resolved path, so an address that comes out of the resolving is
        // rejected as well.
        return path && !isValidUrl(path) ? path : undefined;
    } catch {
        return undefined;
    }
}

/** The size of a picture, once it has loaded. */
function useImageSize(source: string | undefined): { width: number; height: number } | undefined {
    const [size, setSize] = useState<{ width: number; height: number }>();
    useEffect(() => {
        // Forgets the previous picture's size at once, so the button can't offer it while the new
        // picture is still loading.
        setSize(undefined);
        if (!source) return;
        const image = new Image();
        // The handler is set before the source, so the load can't be missed. The natural size is
        // that of the picture itself, whatever size it is drawn at.
        image.onload = () => setSize({ width: image.naturalWidth, height: image.naturalHeight });
        image.src = source;
        // When the source changes or the row goes away, a picture that loads late can no longer
        // set its size over that of the newer one.
        return () => void (image.onload = null);
    }, [source]);
    return size;
}

const FitBitmap = observer(function FitBitmap({ objects, readOnly, updateObject }: PropertyEditorProps) {
    const widget = objects[0] as BitmapDashboardWidget;
    const project = getProject(widget);
    // A bitmap named directly wins; otherwise the data expression is evaluated in a context made
    // from the project alone, without a running flow. The result may be of any type, hence the
    // check for a string below.
    const name = widget.bitmap || (widget.data && new DataContext(project).get(widget.data));
    // The conditions decide the source and not an early return, because the hook below has to be
    // called on every render.
    const bitmap = typeof name === 'string' && objects.length === 1 ? findBitmap(project, name) : undefined;
    const size = useImageSize(bitmap?.imageSrc);
    // A bitmap of 64 by 48 on a widget of 64 by 50 shows the button, and a click writes width 64
    // and height 48. Then both sizes agree and the button disappears.
    if (readOnly || !size || (size.width === widget.width && size.height === widget.height)) return null;
    return (
        <Button size="small" color="primary" onClick={() => updateObject(size)}>
            Resize to Fit Bitmap
        </Button>
    );
});
registerNamedPropertyEditor('fit-bitmap-widget', FitBitmap);

const TableOptions = observer(function TableOptions({ objects, readOnly }: PropertyEditorProps) {
    const options = objects[0] as TabulatorOptions;
    const { structures } = getProject(options).variables!;
    const copy = async () => {
        // The clipboard gets the word json, a backtick, the options indented by two spaces and a
        // closing backtick, so the text can be pasted as an expression. The message below waits
        // for the write to succeed.
        await navigator.clipboard.writeText(`json\`${JSON.stringify(options.tabulatorOptions, undefined, 2)}\``);
        info('The options are copied as a JSON literal to the clipboard');
    };
    // Columns can be built by hand only where the table doesn't derive them itself, through
    // autoColumns or syncColumns. The check for at least one structure also matters to
    // buildColumns, which preselects the first one.
    const canBuild = !options.autoColumns && !options.syncColumns && structures.length > 0 && objects.length === 1;
    return (
        <span className="input-group">
            <Button size="small" title="Copy options as a JSON literal to the clipboard" onClick={() => void copy()}>
                Copy Options
            </Button>
            {canBuild && (
                <Button size="small" disabled={readOnly} onClick={() => void buildColumns(options, structures)}>
                    Build From Structure Definition
                </Button>
            )}
        </span>
    );
});
registerNamedPropertyEditor('table-options', TableOptions);

async function buildColumns(options: TabulatorOptions, structures: readonly Structure[]): Promise<void> {
    const enumItems = structures.map(({ name }) => ({ id: name, label: name }));
    const dialogDefinition = { title: 'Select Structure', fields: [{ name: 'structure', type: 'enum', enumItems }] };
    // Needs at least one structure, which canBuild has made sure of. A rejected dialog becomes
    // undefined, so the existing columns are left as they are.
    const answer = await showGenericDialog(getProjectStore(options), { dialogDefinition, values: { structure: structures[0]!.name } }).catch(() => undefined);
    // The dialog answers with a name, so the structure is looked up again in the project; a name
    // that isn't found changes nothing.
    const structure = answer && findAsset(getProject(options), 'variables/structures', answer.values.structure);
    if (structure) options.buildColumns(structure);
}
