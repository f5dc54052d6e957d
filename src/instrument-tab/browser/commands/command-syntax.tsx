/*
 * Draws the form for one command or query and turns what is typed there into text to copy. The
 * fields only store raw text; nothing is checked until a button is pressed. Both buttons then go
 * through `use`, which lets `makeParametersText` check all values at once and passes on the text
 * only when there are no errors.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { CommandEnum, CommandParameter } from '../../../instrument/common/scpi/command-definition.ts';
import type { SyntaxEntry } from '../../../instrument/common/scpi/mnemonic-tree.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { TextInputProperty } from '../../../ui/browser/property/input-property.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { insertScpiCommandIntoCode, insertScpiQueryIntoCode, isScriptShown } from './insert-into-script.ts';
import { getMembers, makeParametersText } from './parameters.ts';

interface CommandSyntaxProps {
    appStore: InstrumentAppStore;
    commandSyntax: SyntaxEntry;
    copyCommand: (commandSyntax: SyntaxEntry, parametersText: string) => void;
}

/** One form of a command, with a field for each parameter. */
export const CommandSyntax = observer(function CommandSyntax({ appStore, commandSyntax, copyCommand }: CommandSyntaxProps) {
    const { enums } = appStore.commandsTree;
    const { name, parameters } = commandSyntax;
    // Keyed by parameter name; a field that was never touched has no entry and shows as empty.
    // Each change makes a new Map, since React redraws only for a new object.
    const [values, setValues] = useState<ReadonlyMap<string, string>>(new Map());
    const [errors, setErrors] = useState<ReadonlyMap<string, string[]>>(new Map());

    // The text handed to `take` is either empty or begins with a space, as in " 1, 2", so callers
    // append it directly to the name.
    const use = (take: (parametersText: string) => void) => {
        const result = makeParametersText(parameters, values, enums);
        // A successful check has no `errors`, so the empty Map clears the messages of the previous
        // attempt.
        setErrors(result.errors ?? new Map());
        if (!result.errors) take(result.text);
    };
    // The name decides, not the whole text, because a parameter value could itself end with a
    // question mark.
    const copyToScript = (parametersText: string) =>
        (name.endsWith('?') ? insertScpiQueryIntoCode : insertScpiCommandIntoCode)(appStore, name + parametersText);
    return (
        <form
            className="command-syntax"
            onSubmit={event => {
                // Without this the browser would submit the form itself and load the page anew.
                event.preventDefault();
                use(text => copyCommand(commandSyntax, text));
            }}
        >
            <h4 className="selectable">{name}</h4>
            {parameters.length > 0 && (
                <PropertyList>
                    {parameters.map(parameter => (
                        <TextInputProperty
                            key={parameter.name}
                            name={parameter.isOptional ? `[ ${parameter.name} ]` : parameter.name}
                            title={parameter.description}
                            value={values.get(parameter.name) ?? ''}
                            suggestions={suggestionsOf(parameter, enums)}
                            errors={errors.get(parameter.name)}
                            onChange={value => setValues(new Map(values).set(parameter.name, value))}
                        />
                    ))}
                </PropertyList>
            )}
            <div className="command-syntax-buttons">
                <button type="submit" className="button button-small" title="Copy to the command line">
                    Copy
                </button>
                {isScriptShown(appStore) && (
                    <Button size="small" onClick={() => use(copyToScript)}>
                        Copy to script
                    </Button>
                )}
            </div>
        </form>
    );
});

/**
 * Only discrete types have names to suggest. Two enumerations of one parameter can share a member,
 * and the Set keeps it from being listed twice.
 */
const suggestionsOf = ({ type }: CommandParameter, enums: readonly CommandEnum[]): string[] => [
    ...new Set(type.flatMap(entry => (entry.type === 'discrete' ? getMembers(entry.enumeration, enums) : [])))
];
