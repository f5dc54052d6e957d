/*
 * Renders the help page of one component: a header, the description, then properties, inputs,
 * outputs and examples. The component info decides which sections and entries have content, and
 * those without are left out. Properties, inputs and outputs share one layout for name, kind and
 * text, and `generateHTML` is handed down to every help text on the way.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import '../../../libs/component-doc.js';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { DASHBOARD_PROJECT_ICON, LVGL_PROJECT_ICON, QEL_GUI_PROJECT_ICON } from '../../ui/browser/icon/project-icons.tsx';
import { classNames } from '../../ui/browser/class-names.ts';
import type { ComponentInfo } from '../common/component-info.ts';
import type { HelpEntry } from '../common/help-file.ts';
import { getInputDescription, getOutputDescription, getPropertyDescription, getPropertyName } from '../common/kinds.ts';
import { HelpText } from './help-text.tsx';
import { getPropertyGroups } from './property-groups.ts';
import './component-help.css';

/**
 * Passed on unchanged from the page to its sections, so a new member reaches them all.
 */
interface Props {
    componentInfo: ComponentInfo;
    /** The page becomes a file of its own. */
    generateHTML: boolean;
}

/** All that is known about a component. */
export const ComponentContent = (props: Props) => (
    <div className="Brivon_Component_Documentation">
        <ComponentHelp {...props} />
    </div>
);

/**
 * The description section is there for every component, even one without a text; the other four
 * appear only when the component reports them as not empty. As an observer it renders again when
 * observable state that it reads changes.
 */
export const ComponentHelp = observer(function ComponentHelp(props: Props) {
    const { componentInfo: component, generateHTML } = props;
    // The three project flags are tested one by one, so a component that belongs to several
    // project types shows several icons.
    return (
        <>
            <header style={component.titleStyle}>
                {component.icon && <Icon icon={component.icon} size={24} />}
                <h1>{component.nameWithoutProjectType}</h1>
                {component.isDashboardComponent && DASHBOARD_PROJECT_ICON(36)}
                {component.isQelGuiComponent && QEL_GUI_PROJECT_ICON(36)}
                {component.isLVGLComponent && LVGL_PROJECT_ICON(36)}
            </header>
            <BodySection title="Description">
                <HelpText entry={component.getDescriptionMarkdown()} generateHTML={generateHTML} />
            </BodySection>
            {!component.isEmptyProperties && <ComponentProperties {...props} />}
            {!component.isEmptyInputs && <ComponentInputs {...props} />}
            {!component.isEmptyOutputs && <ComponentOutputs {...props} />}
            {!component.isEmptyExamples && (
                <BodySection title="Examples">
                    <HelpText entry={component.getExamplesMarkdown()} generateHTML={generateHTML} />
                </BodySection>
            )}
        </>
    );
});

/**
 * The frame that all sections share, which keeps their headings at the same level: below the `h1`
 * of the component and above the `h3` of property groups.
 */
export const BodySection = ({ title, children }: { title: string; children: ReactNode }) => (
    <section>
        <h2>{title}</h2>
        {children}
    </section>
);

/**
 * Shows properties under the headings of their groups, unlike inputs and outputs, which are flat
 * lists.
 */
export const ComponentProperties = observer(function ComponentProperties({ componentInfo: component, generateHTML }: Props) {
    // Filtered before grouping, so the groups are made only from properties that will be shown.
    const properties = component.allProperties.filter(({ name }) => !component.isEmptyProperty(name));
    // The position alone decides what starts collapsed: of three groups the first is open, the
    // second and third are not. Properties without a group come under "Other" with an empty key,
    // so there may be only one such entry in the list, as React needs distinct keys among
    // siblings.
    return (
        <BodySection title="Properties">
            {getPropertyGroups(component, properties).map(({ group, properties }, index) => (
                <div key={group?.id ?? ''} className={classNames('Brivon_Component_Documentation_PropertiesGroup', index > 0 && 'collapsed')}>
                    <h3>
                        <button type="button">{group?.title ?? 'Other'}</button>
                    </h3>
                    <dl>
                        {properties.map(property => (
                            <Explained
                                key={property.name}
                                name={getPropertyName(property)}
                                kind={getPropertyDescription(property)}
                                entry={component.getPropertyDescriptionMarkdown(property.name)}
                                generateHTML={generateHTML}
                            />
                        ))}
                    </dl>
                </div>
            ))}
        </BodySection>
    );
});

/**
 * The name serves as key, as label and to look up the text, so it must be unique among the inputs
 * of a component.
 */
export const ComponentInputs = observer(function ComponentInputs({ componentInfo: component, generateHTML }: Props) {
    return (
        <BodySection title="Inputs">
            <dl>
                {component.inputs
                    .filter(({ name }) => !component.isEmptyInput(name))
                    .map(input => (
                        <Explained key={input.name} name={input.name} kind={getInputDescription(input)} entry={component.getInputDescriptionMarkdown(input.name)} generateHTML={generateHTML} />
                    ))}
            </dl>
        </BodySection>
    );
});

/**
 * Works as the inputs do, but asks the component about outputs: an input and an output of the same
 * name keep separate texts.
 */
export const ComponentOutputs = observer(function ComponentOutputs({ componentInfo: component, generateHTML }: Props) {
    return (
        <BodySection title="Outputs">
            <dl>
                {component.outputs
                    .filter(({ name }) => !component.isEmptyOutput(name))
                    .map(output => (
                        <Explained key={output.name} name={output.name} kind={getOutputDescription(output)} entry={component.getOutputDescriptionMarkdown(output.name)} generateHTML={generateHTML} />
                    ))}
            </dl>
        </BodySection>
    );
});

/**
 * One entry of a definition list. It returns a `dt` and a `dd` without a parent, so it has to
 * stand directly inside a `dl`. What remains of the props, the entry and `generateHTML`, goes to
 * the help text as it is.
 */
const Explained = ({ name, kind, ...text }: { name: string; kind: string; entry: HelpEntry | undefined; generateHTML: boolean }) => (
    <>
        <dt>
            <h4>{name}</h4>
            <i>{kind}</i>
        </dt>
        <dd>
            <HelpText {...text} />
        </dd>
    </>
);
