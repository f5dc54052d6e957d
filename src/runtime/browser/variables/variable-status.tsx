/*
 * Shows how the object in a variable is doing, in one of two forms. Without onClear it is a
 * labelled mark, with it an editor that can also choose and clear the value. Both take the status
 * out of the value and leave image, colour, label and error to Pill.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { humanize } from '../../../base/common/text.ts';
import type { ObjectStatus } from '../../../flow/common/types/object-variable-types.ts';
import { getObjectType } from '../../../flow/common/types/value-type-names.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { StateMark } from '../../../ui/browser/badge/badge.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import './variable-status.css';

/** What a variable of an object type holds. */
export interface ObjectValue {
    status?: ObjectStatus;
}

interface VariableStatusProps {
    variable: Variable;
    value: ObjectValue | undefined;
    onClick: () => void;
    /** Given: it is an editor of the value, with buttons to choose and to clear it. */
    onClear?: () => void;
}

/** How an instrument or a connection is doing, which a variable holds. */
export const VariableStatus = observer(function VariableStatus({ variable, value, onClick, onClear }: VariableStatusProps) {
    // No value and a value without a status both give an empty status. The editor therefore looks
    // at the value itself to tell whether there is something to clear.
    const { status = {} } = value ?? {};
    if (!onClear) {
        // An empty label or description counts as missing too, so the name of the variable comes
        // last.
        const label = status.label || variable.description || humanize(variable.fullName);
        const pill = <Pill status={status} label={label} />;
        const title = status.error ?? label;
        // For a variable that isn't persistent this is plain text, and onClick is never called.
        return variable.persistent ? (
            <button type="button" className="variable-status" title={title} onClick={onClick}>
                {pill}
            </button>
        ) : (
            <span className="variable-status" title={title}>
                {pill}
            </span>
        );
    }
    // The editor doesn't fall back to the variable's name: without a value it says what kind of
    // object to select.
    const hint = value ? undefined : <em>{`Select ${getObjectType(variable.type)}`}</em>;
    return (
        <span className="variable-status-editor">
            <button type="button" className="variable-status" title={status.error} onClick={onClick}>
                <Pill status={status} label={status.label} hint={hint} />
            </button>
            <IconAction icon="material:more_horiz" iconSize={16} title="Select" onClick={onClick} />
            <IconAction icon="material:close" iconSize={16} title="Clear" enabled={value !== undefined} onClick={onClear} />
        </span>
    );
});

/** The colour of instruments that nobody tries to connect. A run can't go on without them. */
const NOT_CONNECTED = '#ccc';

/**
 * Each part is left out when its value is missing. The colour "loader" stands for a spinner. An
 * error turns any other colour red, so "green" with an error gives a red mark, but without a
 * colour there is no mark and just the error icon tells of it.
 */
function Pill({ status: { image, color, error }, label, hint }: { status: ObjectStatus; label: string | undefined; hint?: ReactNode }) {
    return (
        <>
            {image && <img src={toAddress(image)} alt="" />}
            {color === 'loader' ? <Loader size={16} /> : color && <StateMark color={error || color === NOT_CONNECTED ? 'red' : color} />}
            {label && <span>{label}</span>}
            {hint}
            {error && <Icon icon="material:error" size={16} className="variable-status-error" />}
        </>
    );
}

/**
 * SVG markup becomes a data address, and anything else is used as an address as it is. The
 * encoding is needed because a "#" in the markup, as in a colour, would otherwise end the address.
 */
const toAddress = (image: string): string =>
    image.trimStart().startsWith('<svg') ? `data:image/svg+xml;charset=utf-8,${encodeURIComponent(image.trim())}` : image;
