/*
 * Shows the general properties of one instrument and lets the user edit its label and the
 * automatic connection. Edits go straight to the setters of the instrument, and a rejected one is
 * reported through `tellFailure`.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { getExtensionTitle } from '../../../platform/common/extensions/extension-descriptor.ts';
import { BooleanProperty } from '../../../ui/browser/property/choice-properties.tsx';
import { TextInputProperty } from '../../../ui/browser/property/input-property.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { StaticProperty } from '../../../ui/browser/property/static-property.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentObject } from '../instrument-object.ts';

export const InstrumentProperties = observer(function InstrumentProperties({ instrument }: { instrument: InstrumentObject }) {
    // The key on the label field gives each instrument a field of its own, so text typed for one
    // can't show up under the next one selected.
    return (
        <PropertyList>
            <StaticProperty name="Instrument" value={getExtensionTitle(instrument.extension)} />
            <StaticProperty name="ID" value={instrument.id} />
            <Label key={instrument.id} instrument={instrument} />
            <StaticProperty name="IDN" value={instrument.idn ?? ''} />
            <BooleanProperty
                name="Auto connect"
                value={instrument.autoConnect}
                onChange={autoConnect => void tellFailure(() => instrument.setAutoConnect(autoConnect))}
            />
        </PropertyList>
    );
});

/** Stores every change at once. What is stored comes back later than the next key is pressed, so the field keeps its own text. */
const Label = observer(function Label({ instrument }: { instrument: InstrumentObject }) {
    // Undefined while nobody is typing; the field then follows the stored label.
    const [typed, setTyped] = useState<string>();
    const store = (label: string) => {
        setTyped(label);
        void tellFailure(() => instrument.setLabel(label));
    };
    // With `??` an emptied field stays empty while it is edited, where `||` would bring the old
    // label back.
    return <TextInputProperty name="Label" value={typed ?? instrument.label ?? ''} onChange={store} onBlur={() => setTyped(undefined)} />;
});
