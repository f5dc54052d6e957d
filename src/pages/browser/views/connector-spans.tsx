import { classNames } from '../../../ui/browser/class-names.ts';
import { type ComponentInput, type ComponentOutput, ERROR_OUTPUT, SEQUENCE_INPUT, SEQUENCE_OUTPUT } from '../../common/components/connectors.ts';
import './connector-spans.css';

/*
 * The marks at which connection lines end. The canvas finds their places, and what the pointer is on, by their data attributes.
 */

export function ComponentInputSpan({ input: { name }, title }: { input: ComponentInput; title?: string }) {
    return <i className={classNames('connector', name === SEQUENCE_INPUT && 'connector-sequence')} data-connection-input-id={name} title={title} />;
}

export function ComponentOutputSpan({ output: { name }, title }: { output: ComponentOutput; title?: string }) {
    const kind = name === SEQUENCE_OUTPUT ? 'connector-sequence' : name === ERROR_OUTPUT && 'connector-error';
    return <i className={classNames('connector', kind)} data-connection-output-id={name} title={title} />;
}
