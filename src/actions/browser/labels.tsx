/*
 * Draws the two label actions, which show a label's name in an arrow-like outline instead of the
 * usual action node. Each view draws the connectors of its component beside the name, and is
 * registered for its class when the module loads, so an import is all it takes.
 */
import { observer } from 'mobx-react-lite';
import { ComponentInputSpan, ComponentOutputSpan } from '../../pages/browser/views/connector-spans.tsx';
import { registerView } from '../../pages/browser/views/component-views.ts';
import { getLabel } from '../../project/common/model/labels.ts';
import { LabelInActionComponent, LabelOutActionComponent } from '../common/basic/labels.ts';
import './labels.css';

/** An outline with a point at the side to which the flow goes. */
const LabelOut = observer(({ component }: { component: LabelOutActionComponent }) => (
    <div className="flow-label flow-label-out">
        <svg>
            <path d="M12 0.5L0.5 12L12 23.5" />
        </svg>
        {component.inputs.map(input => (
            <ComponentInputSpan key={input.name} name={input.name} title="Sequence input" />
        ))}
        <span>{getLabel(component)}</span>
    </div>
));

/**
 * The counterpart of LabelOut: the tip lies on the right, at x 11.5, and the outputs come after
 * the name.
 */
const LabelIn = observer(({ component }: { component: LabelInActionComponent }) => (
    <div className="flow-label flow-label-in">
        <svg>
            <path d="M0 0.5L11.5 12L0 23.5" />
        </svg>
        <span>{getLabel(component)}</span>
        {component.outputs.map(output => (
            <ComponentOutputSpan key={output.name} name={output.name} title="Sequence output" />
        ))}
    </div>
));

registerView(LabelOutActionComponent, LabelOut);
registerView(LabelInActionComponent, LabelIn);
