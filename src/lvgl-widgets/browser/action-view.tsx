/*
 * Shows an action step as a list of what it does, and registers this view for
 * `LVGLActionComponent` when the module is loaded.
 */
import { observer } from 'mobx-react-lite';
import { ActionNode, StepText } from '../../pages/browser/views/action-node.tsx';
import { type ComponentViewProps, registerView } from '../../pages/browser/views/component-views.ts';
import { getLabel } from '../../project/common/model/labels.ts';
import { getId } from '../../project/common/model/object-tree.ts';
import { LVGLActionComponent } from '../common/actions/lvgl-action-component.ts';

/** A line for each of the things that the step does; their names stand out. */
const LVGLActionView = observer(({ component, flowContext }: ComponentViewProps<LVGLActionComponent>) => {
    const { actions } = component;
    // Used twice: in the lines that are shown, and joined as the plain `text` of `StepText`,
    // without names and numbers.
    const details = actions.map(action => action.details);
    // Two actions are numbered #1 and #2; a single one has no number.
    const lines = actions.map((action, index) => (
        <div key={getId(action)}>
            {actions.length > 1 && `#${index + 1} `}
            <b>{getLabel(action)}</b>
            {`\u00a0${details[index]}`}
        </div>
    ));
    // Without actions the body is `false`, and no `StepText` is made.
    return <ActionNode component={component} flowContext={flowContext} body={lines.length > 0 && <StepText text={details.join('\n')}>{lines}</StepText>} />;
});

registerView(LVGLActionComponent, LVGLActionView);
