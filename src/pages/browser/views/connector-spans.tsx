import { classNames } from '../../../ui/browser/class-names.ts';
import { ERROR_OUTPUT, SEQUENCE_INPUT, SEQUENCE_OUTPUT } from '../../common/components/connectors.ts';
import './connector-spans.css';

/*
 * The marks at which connection lines end. The canvas finds their places, and what the pointer is on, by their data attributes.
 */

interface ConnectorProps {
    name: string;
    title?: string;
}

export function ComponentInputSpan({ name, title }: ConnectorProps) {
    return <i className={classNames('connector', name === SEQUENCE_INPUT && 'connector-sequence')} data-connection-input-id={name} title={title} />;
}

export function ComponentOutputSpan({ name, title }: ConnectorProps) {
    const kind = name === SEQUENCE_OUTPUT ? 'connector-sequence' : name === ERROR_OUTPUT && 'connector-error';
    return <i className={classNames('connector', kind)} data-connection-output-id={name} title={title} />;
}
