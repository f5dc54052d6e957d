/*
 * Adds a section to the page of an extension, in which the properties of an instrument extension
 * are edited as JSON. Importing the module is enough, as the registration runs at its end. The
 * text goes from the descriptor into the editor, is checked on every render, and goes back to the
 * main process on blur.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { isRecord } from '../../base/common/is-record.ts';
import { registerExtensionSection } from '../../platform/browser/extensions/extension-sections.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { type ExtensionDescriptor, INSTRUMENT_EXTENSION_TYPE } from '../../platform/common/extensions/extension-descriptor.ts';
import { extensionsService } from '../../platform/common/extensions/extensions-service.ts';
import { CodeEditorProperty } from '../../ui/browser/code-editor/code-editor-property.tsx';
import { PropertyList } from '../../ui/browser/property/property-list.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import type { InstrumentExtensionSection } from '../common/extension/instrument-extension.ts';

const service = mainProcess.client(extensionsService);

/**
 * An extension without properties shows as "{}", which is valid to edit.
 */
const textOf = ({ properties }: ExtensionDescriptor): string => JSON.stringify((properties as InstrumentExtensionSection | undefined)?.properties ?? {}, undefined, 2);

/** What an extension tells about its kind of instrument. It is stored when the focus leaves the text. */
const PropertiesComponent = observer(function PropertiesComponent({ extension }: { extension: ExtensionDescriptor }) {
    // The edit remembers the descriptor object it was made on. Once another object takes its
    // place, the edit no longer counts and the stored text shows again.
    const [edited, setEdited] = useState<{ of: ExtensionDescriptor; text: string }>();
    const stored = textOf(extension);
    const value = edited?.of === extension ? edited.text : stored;
    const error = findError(value);
    const save = () => {
        // The check for errors comes first, so `JSON.parse` can't throw here. Texts are compared,
        // not values, so a change of mere spacing is stored too.
        if (extension.isEditable && error === undefined && value !== stored) void tellFailure(() => service.changeExtensionProperties(extension.id, JSON.parse(value)));
    };
    return (
        <PropertyList>
            <CodeEditorProperty
                mode="json"
                height={480}
                value={value}
                readOnly={!extension.isEditable}
                errors={error === undefined ? [] : [error]}
                onChange={text => setEdited({ of: extension, text })}
                onBlur={save}
            />
        </PropertyList>
    );
});

function findError(text: string): string | undefined {
    try {
        // Valid JSON isn't enough: the parsed value must also be a record.
        return isRecord(JSON.parse(text)) ? undefined : 'The properties stand in braces: { … }';
    } catch (error) {
        return (error as Error).message;
    }
}

registerExtensionSection({
    title: 'Properties',
    order: 10,
    isOffered: ({ extensionType, installationFolderPath }) => extensionType === INSTRUMENT_EXTENSION_TYPE && installationFolderPath !== undefined,
    render: extension => <PropertiesComponent key={extension.id} extension={extension} />
});
