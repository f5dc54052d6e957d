/*
 * Builds the settings page from titled sections of property rows. The components that read
 * settingsController or databaseSettings are observers, so a change there redraws them, and edits
 * go back through the controller's methods or straight to its properties. Two things live in
 * component state instead: the Python path that the main process finds, and the text of an address
 * while it is being typed. Once a change needs a restart, a footer offers one through the main
 * process.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { formatDate } from '../../../base/common/dates.ts';
import { DATE_FORMATS, isLocale, TIME_FORMATS } from '../../../base/common/locale-settings.ts';
import { LOCALES } from '../../../base/common/locales.ts';
import { stringCompare } from '../../../base/common/text.ts';
import { isWebAddress } from '../../../base/common/web-address.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { systemService } from '../../../platform/common/system/system-service.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { BooleanProperty, SelectProperty } from '../../../ui/browser/property/choice-properties.tsx';
import { AbsoluteDirectoryInputProperty, FileInputProperty } from '../../../ui/browser/file-dialog/file-property.tsx';
import { LabelledRow, PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { TextInputProperty } from '../../../ui/browser/property/input-property.tsx';
import { StaticProperty } from '../../../ui/browser/property/static-property.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { leadsSomewhere, PRODUCT_LINKS } from '../../../ui/common/about.ts';
import { settingsController } from '../../../ui/browser/settings/settings-controller.ts';
import { databaseSettings } from './database-settings.ts';
import { DatabasesPane } from './databases-pane.tsx';
import './settings-page.css';

/**
 * Finding Python and restarting are asked of the main process through this client, so the answers
 * come as promises.
 */
const system = mainProcess.client(systemService);

/**
 * Worked out once, when the module loads. Codes that isLocale rejects are left out, and the rest
 * are sorted by the name the user reads, not by the code.
 */
const locales = Object.entries(LOCALES)
    .filter(([code]) => isLocale(code))
    .sort(([, a], [, b]) => stringCompare(a, b));

/** The settings of the whole application. Every change is kept at once. */
export const Settings = observer(function Settings() {
    // Either source is enough to show the footer. Both are read during rendering, so the observer
    // brings the footer up as soon as one of them changes.
    const isRestartRequired = databaseSettings.isRestartRequired || settingsController.isLocaleChangePending;
    return (
        <div className="settings">
            <div className="settings-sections">
                <Section title="Databases">
                    <DatabasesPane />
                </Section>
                <Section title="Localization">
                    <Localization />
                </Section>
                <Section title="Instruments">
                    <Group name="QEL Zarbo">
                        <AddressProperty
                            name="Downloads"
                            help="A list that says where firmware, scripts and pinouts for this instrument are."
                            value={settingsController.zarboDownloads}
                            save={settingsController.setZarboDownloads}
                        />
                    </Group>
                </Section>
                <Section title="External Tools">
                    <Python />
                </Section>
                <Section title="Project Editor">
                    <ProjectTemplates />
                    <Group name="Full Simulator">
                        <AddressProperty
                            name="Simulator repository"
                            help="A git repository that makes a web page of an LVGL project's code."
                            value={settingsController.simulatorRepository}
                            save={settingsController.setSimulatorRepository}
                        />
                    </Group>
                </Section>
                <Section title="Appearance">
                    <PropertyList>
                        <BooleanProperty
                            name="Dark theme"
                            checkboxStyleSwitch
                            value={settingsController.isDarkTheme}
                            onChange={settingsController.switchTheme}
                        />
                    </PropertyList>
                </Section>
            </div>
            {isRestartRequired && (
                <footer className="settings-restart">
                    <span>Some changes take effect after a restart.</span>
                    <Button color="primary" onClick={() => void system.restart()}>
                        Restart
                    </Button>
                </footer>
            )}
        </div>
    );
});

/**
 * The title serves twice: as the visible heading and as the accessible name of the region.
 */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
    <section aria-label={title}>
        <h2>{title}</h2>
        {children}
    </section>
);

/** Settings that belong together: one row, with rows of its own. */
const Group = ({ name, children }: { name: string; children: ReactNode }) => (
    <PropertyList>
        <LabelledRow name={name}>
            <PropertyList>{children}</PropertyList>
        </LabelledRow>
    </PropertyList>
);

/**
 * The change handlers are passed on without their object, so they must work when they aren't
 * called as methods of settingsController. That holds for the other controller functions this page
 * hands over by name, too.
 */
const Localization = observer(function Localization() {
    const { locale, dateFormat, timeFormat } = settingsController;
    // A select can show its value only if an option has it. When the current locale isn't among
    // the offered ones, it gets an option of its own at the top, labelled with its name from
    // LOCALES or, failing that, with its code. Choosing another locale makes that extra option
    // disappear.
    return (
        <PropertyList>
            <SelectProperty name="Locale" value={locale} onChange={settingsController.onLocaleChange}>
                {!locales.some(([code]) => code === locale) && <option value={locale}>{LOCALES[locale] ?? locale}</option>}
                {locales.map(([code, name]) => (
                    <option key={code} value={code}>
                        {name}
                    </option>
                ))}
            </SelectProperty>
            <FormatProperty name="Date format" value={dateFormat} formats={DATE_FORMATS} locale={locale} onChange={settingsController.onDateFormatChanged} />
            <FormatProperty name="Time format" value={timeFormat} formats={TIME_FORMATS} locale={locale} onChange={settingsController.onTimeFormatChanged} />
        </PropertyList>
    );
});

/**
 * The props of a row that chooses a date or time format.
 */
interface FormatPropertyProps {
    name: string;
    value: string;
    /**
     * Just the pattern of an entry is used; the label is made from it by formatting the current
     * time.
     */
    formats: readonly { format: string }[];
    /**
     * The labels are written in this locale, so they change together with the choice of locale.
     */
    locale: string;
    onChange: (format: string) => void;
}

/** Shows what each format makes of this moment. The settings file may name one that isn't offered. */
function FormatProperty({ name, value, formats, locale, onChange }: FormatPropertyProps) {
    // Taken once per rendering, so that the options show the same moment and differ in nothing but
    // their format.
    const now = new Date();
    // The set drops the current value when it is already offered and otherwise puts it last:
    // formats A and B with the value B give A, B; with the value C they give A, B, C. Without it,
    // a select with an unlisted value would have no option to show.
    const choices = new Set([...formats.map(({ format }) => format), value]);
    return (
        <SelectProperty name={name} value={value} onChange={onChange}>
            {[...choices].map(format => (
                <option key={format} value={format}>
                    {isolateRightToLeft(formatDate(now, format, locale))}
                </option>
            ))}
        </SelectProperty>
    );
}

/** An option can hold no element that would keep the parts of the date in order; these characters can. */
const isolateRightToLeft = (date: string): string => (/[\u0590-\u08ff\u200f]/.test(date) ? `\u2068${date}\u2069` : date);

/**
 * Shows the Python that the main process finds, and lets the user name another one.
 */
const Python = observer(function Python() {
    // Empty until the search has answered, and afterwards either the path or the message that
    // there is none.
    const [path, setPath] = useState('');
    // The empty dependency list makes the search run when the component is mounted, not at every
    // redraw. A failed search isn't thrown on: it is logged, and its message takes the place of
    // the path in the same row.
    useEffect(() => {
        system.findPython().then(setPath, error => {
            console.error(error);
            setPath('Python not found');
        });
    }, []);
    // The default path stays visible whichever way the switch is set. The custom path has a row
    // only while the switch is on; switching it off here hides the row but doesn't clear the path,
    // and assigning the switch is what redraws the component.
    return (
        <Group name="Python">
            <StaticProperty name="Default path" value={path} />
            <BooleanProperty
                name="Set custom path"
                checkboxStyleSwitch
                value={settingsController.pythonUseCustomPath}
                onChange={use => (settingsController.pythonUseCustomPath = use)}
            />
            {settingsController.pythonUseCustomPath && (
                <FileInputProperty
                    name="Custom Python path"
                    value={settingsController.pythonCustomPath}
                    onChange={path => (settingsController.pythonCustomPath = path)}
                />
            )}
        </Group>
    );
});

/**
 * Gathers the places that project templates and examples come from: a local folder, a server and a
 * repository.
 */
const ProjectTemplates = observer(function ProjectTemplates() {
    // As with the custom Python path, the folder has a row only while its switch is on, and this
    // component doesn't clear it when the switch goes off. The repository link is left out when
    // leadsSomewhere finds no use in it, so no dead link is shown. The two addresses below don't
    // depend on the switch.
    return (
        <Group name="Project Templates">
            <BooleanProperty
                name="Use local templates folder"
                checkboxStyleSwitch
                value={settingsController.useLocalTemplates}
                onChange={use => (settingsController.useLocalTemplates = use)}
            />
            {settingsController.useLocalTemplates && (
                <AbsoluteDirectoryInputProperty
                    name="Local templates path"
                    value={settingsController.localTemplatesPath}
                    onChange={path => (settingsController.localTemplatesPath = path)}
                />
            )}
            {leadsSomewhere(PRODUCT_LINKS.projectTemplates) && (
                <LabelledRow name="Repository">
                    <a href={PRODUCT_LINKS.projectTemplates}>{PRODUCT_LINKS.projectTemplates}</a>
                </LabelledRow>
            )}
            <AddressProperty
                name="Template server"
                help="A Gitea server. Its repositories with the topic qel-flow-template are offered for new projects."
                value={settingsController.templateServer}
                save={settingsController.setTemplateServer}
            />
            <AddressProperty
                name="Examples repository"
                help={'A repository whose folder "build" holds a catalog of further examples.'}
                value={settingsController.examplesRepository}
                save={settingsController.setExamplesRepository}
            />
        </Group>
    );
});

/**
 * The props of an address row, which keeps a draft of its own and saves it later.
 */
interface AddressPropertyProps {
    name: string;
    help: string;
    /**
     * The saved address. An empty string means that there is none.
     */
    value: string;
    /**
     * Gets the trimmed address, which may be empty, and may fail by rejecting.
     */
    save: (address: string) => Promise<void>;
}

/** A web address, or none. It counts when it is complete: once the field is left. */
function AddressProperty({ name, help, value, save }: AddressPropertyProps) {
    // The saved value merely fills the field at first. From then on the field shows this draft, so
    // a later change of the value from elsewhere doesn't overwrite what is being typed.
    const [text, setText] = useState(value);
    // Spaces around a pasted address don't count. They stay in the field, but are neither checked
    // nor saved.
    const address = text.trim();
    // Nothing at all is valid as well, which lets the user remove an address: a field with three
    // spaces trims to an empty string, shows no error, and clears the saved address when it is
    // left.
    const isValid = address === '' || isWebAddress(address);
    // The error follows each keystroke, but saving waits for the blur, so a half-typed address is
    // never saved. Leaving the field saves when the text is valid and differs from the saved
    // value; a visit without a change writes nothing. The save runs inside tellFailure because
    // nothing here awaits it.
    return (
        <TextInputProperty
            name={name}
            value={text}
            formText={help}
            errors={isValid ? [] : ['The address must begin with http:// or https://.']}
            onChange={setText}
            onBlur={() => isValid && address !== value && void tellFailure(() => save(address))}
        />
    );
}
