/*
 * Registers the panel of texts, made of three parts: the text resources, the languages and the
 * statistics. The docking layout names a part, and a table of ready elements answers with it. All
 * three read the same texts object of the open project, so an edited translation shows up in the
 * lists and in the totals. Progress travels as a fraction from 0 to 1 and becomes a percentage
 * only where it is drawn.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { exportTexts, importTexts } from '../../../assets/common/texts/exchange-texts.ts';
import { isTranslated, type Language, type TextResource } from '../../../assets/common/texts/texts.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import './texts-panel.css';

/** The texts of a project in its languages, and how far their translation is. */
const TextsTab = observer(function TextsTab() {
    const { layoutModels } = useEditorSession();
    return <DockingLayoutContainer model={layoutModels.texts} factory={node => parts[node.getComponent()!]} />;
});
// This condition also protects the parts, which take project.texts for granted and would fail
// without it.
registerPanel('texts', TextsTab, { name: 'Texts', icon: 'svg:language', place: 'left', isWanted: project => project.texts });

/**
 * Both the project and its texts are asserted to exist, so this hook belongs only in components
 * inside this panel.
 */
const useTexts = () => useEditorSession().store.project!.texts!;

/** A label with a part of 1 that is done. */
const LabelWithProgress = ({ label, progress }: { label: string; progress: number }) => {
    // An undefined or NaN progress counts as 0. The check mark needs exactly 100: a progress of
    // 0.996 gives 99.6, which still shows the bar, although the rounded text beside it reads "100
    // %".
    const percent = (progress || 0) * 100;
    return (
        <span className="label-with-progress">
            <span className="row-text">{label}</span>
            {percent === 100 ? (
                <Icon icon="material:check_circle" size={20} className="all-translated" />
            ) : (
                <>
                    <progress max={100} value={percent} />
                    <span className="percent">{Math.round(percent)} %</span>
                </>
            )}
        </span>
    );
};

const Resources = observer(function Resources() {
    return (
        <ListNavigation
            id="resources"
            label="Text resources"
            empty="Texts that are shown in the language of the user."
            navigationObject={useTexts().resources}
            selectedObject="selectedTextResourceObject"
            renderItem={resource => <Progress item={resource as TextResource} label={(resource as TextResource).resourceID} />}
        />
    );
});

const Languages = observer(function Languages() {
    const { store } = useEditorSession();
    const { languages } = useTexts();
    // Export and import take the same single argument, the store, so one starter serves both. The
    // promise is dropped on purpose, as tellFailure wraps the whole call.
    const start = (exchange: typeof exportTexts) => void tellFailure(() => exchange(store));
    // The buttons need at least two languages, a source and something to translate into, and are
    // left out while the project runs. In those cases this is false, which React draws as nothing.
    const exchange = languages.length > 1 && !store.runtime && (
        <>
            <Button size="small" title="Export to XLIFF" onClick={() => start(exportTexts)}>
                Export
            </Button>
            <Button size="small" title="Import from XLIFF" onClick={() => start(importTexts)}>
                Import
            </Button>
        </>
    );
    return (
        <ListNavigation
            id="languages"
            label="Languages"
            empty="Add the languages into which texts are translated."
            navigationObject={languages}
            selectedObject="selectedLanguageObject"
            searchable={false}
            additionalButtons={exchange}
            renderItem={language => <Progress item={language as Language} label={(language as Language).languageID} />}
        />
    );
});

/**
 * The progress is read inside an observer of its own, so a changed translation can redraw this
 * label without the whole list.
 */
const Progress = observer(({ item, label }: { item: Language | TextResource; label: string }) => <LabelWithProgress label={label} progress={item.progress} />);

const Statistics = observer(function Statistics() {
    const { languages, resources } = useTexts();
    // Each resource counts once per language: 3 languages and 10 resources make 30 strings. If
    // either list is empty the total is 0.
    const total = languages.length * resources.length;
    // Counts the translated entries over all resources. With 24 of 30 done, the progress is 0.8
    // and reads "80 %". For a total of 0 the progress is set to 1, which avoids dividing by zero
    // and shows the check mark.
    const done = resources.flatMap(({ translations }) => translations).filter(isTranslated).length;
    return (
        <div className="texts-statistics">
            <LabelWithProgress label="Progress" progress={total ? done / total : 1} />
            <LabelWithInfo label="Available languages" info={languages.length} />
            <LabelWithInfo label="Available text resources" info={resources.length} />
            <LabelWithInfo label="Total strings" info={total} />
            <LabelWithInfo label="No. translations" info={done} />
        </div>
    );
});

const LabelWithInfo = ({ label, info }: { label: string; info: number }) => (
    <span className="label-with-progress">
        <span className="row-text">{label}</span>
        {info}
    </span>
);

/**
 * These elements are created once, when the module loads, so the table has to stand below the
 * components it uses: a const can't be read before its declaration. TextsTab may stand above it
 * because it looks in here only when it renders.
 */
const parts: Record<string, ReactNode> = { resources: <Resources />, languages: <Languages />, statistics: <Statistics /> };
