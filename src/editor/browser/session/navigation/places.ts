import { runInAction } from 'mobx';
import { getComponent } from '../../../../pages/common/components/component-around.ts';
import { ConnectionLine } from '../../../../pages/common/flows/connection-line.ts';
import { getFlow } from '../../../../pages/common/flows/get-flow.ts';
import type { Page } from '../../../../pages/common/pages/page.ts';
import { getClassName } from '../../../../project/common/model/labels.ts';
import { getAncestorOfType, getAncestors, getClassInfo, getParentNotObservable, type QelNode } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { Settings } from '../../../../project/common/project/settings/settings.ts';
import type { EditorSession } from '../editor-session.ts';
import { VARIABLES } from './variables-sub-navigation.ts';
import type { SelectedObjectName } from './navigation-store.ts';

/** Where the objects of one class are listed: the tab of the root layout, its part, and the selected object of the list. */
interface Place {
    tab?: string;
    part?: string;
    selected: SelectedObjectName;
    /** What holds the object is listed too, and is selected with it. Others count only where nothing listed holds them. */
    hasListedOwner?: true;
    /** The tab inside the feature's own layout. */
    inner?: { layout: 'scpi' | 'texts'; tab: string };
}

const variablesPart = (part: string, selected: SelectedObjectName): Place => ({ tab: 'VARIABLES', part, selected });
const scpiPart = (tab: string, selected: SelectedObjectName): Place => ({ tab: 'scpi', selected, inner: { layout: 'scpi', tab } });
const textsPart = (tab: string, selected: SelectedObjectName): Place => ({ selected, inner: { layout: 'texts', tab } });

const LOCAL_VARIABLE: Place = { ...variablesPart(VARIABLES.LOCAL, 'selectedLocalVariable'), hasListedOwner: true };

/** Classes are named: most belong to features that this part knows nothing of. */
const PLACES: Readonly<Record<string, Place>> = {
    Action: { tab: 'ACTIONS', selected: 'selectedActionObject' },
    Bitmap: { tab: 'bitmaps', selected: 'selectedBitmapObject' },
    Color: { tab: 'themes', selected: 'selectedThemeColorObject' },
    ExtensionDefinition: { tab: 'zidi', selected: 'selectedExtensionDefinitionObject' },
    Font: { tab: 'fonts', selected: 'selectedFontObject' },
    Glyph: { tab: 'fonts', selected: 'selectedGlyphObject', hasListedOwner: true },
    InstrumentCommand: { tab: 'instrument-commands', selected: 'selectedInstrumentCommandsObject' },
    Page: { tab: 'PAGES', selected: 'selectedUserPageObject' },
    ScpiEnum: scpiPart('SCPI_ENUMS', 'selectedScpiEnumObject'),
    ScpiSubsystem: scpiPart('SCPI_SUBSYSTEMS', 'selectedScpiSubsystemObject'),
    ScpiCommand: { ...scpiPart('SCPI_COMMANDS', 'selectedScpiCommandObject'), hasListedOwner: true },
    Style: { tab: 'styles', selected: 'selectedStyleObject' },
    Theme: { tab: 'themes', selected: 'selectedThemeObject' },
    Variable: variablesPart(VARIABLES.GLOBAL, 'selectedGlobalVariableObject'),
    Structure: variablesPart(VARIABLES.STRUCTS, 'selectedStructureObject'),
    Enum: variablesPart(VARIABLES.ENUMS, 'selectedEnumObject'),
    Language: textsPart('LANGUAGES', 'selectedLanguageObject'),
    TextResource: textsPart('TEXT_RESOURCES', 'selectedTextResourceObject')
};

const USER_WIDGET: Place = { tab: 'WIDGETS', selected: 'selectedUserWidgetObject' };

interface Listed {
    object: QelObject;
    place: Place;
}

/** The listed objects that the object is or lies in, the outermost first. */
function findListed(object: QelNode): Listed[] {
    const found: Listed[] = [];
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node)) {
        const place = Array.isArray(node) ? undefined : placeOf(node);
        // Of objects inside others of their kind, such as styles, the nearest counts.
        if (place && found[0]?.place !== place) found.unshift({ object: node as QelObject, place });
    }
    return found.filter(({ place }, index) => index === 0 || place.hasListedOwner);
}

function placeOf(object: QelObject): Place | undefined {
    const name = getClassName(object);
    if (name === 'Page' && (object as Page).isUsedAsUserWidget) return USER_WIDGET;
    return name === 'Variable' && getFlow(object) ? LOCAL_VARIABLE : PLACES[name];
}

/** Makes what lists the object show it as selected. Only the list of local variables comes to the front for that. */
export function selectObject({ navigationStore, layoutModels }: EditorSession, object: QelNode): void {
    runInAction(() => {
        for (const { object: listed, place } of findListed(object)) {
            navigationStore.selectedObjects[place.selected].set(listed);
            if (place.part) navigationStore.subnavigationSelectedItems.set(VARIABLES.ID, place.part);
            if (place.inner) layoutModels.selectTab(layoutModels[place.inner.layout], place.inner.tab);
            if (place === LOCAL_VARIABLE) layoutModels.selectTab(layoutModels.root, 'VARIABLES');
        }
    });
}

/** Brings the list to the front that holds the object; for one of the settings, their editor. */
export function navigateTo(session: EditorSession, object: QelNode): void {
    const { layoutModels, navigationStore, editorsStore } = session;
    const listed = findListed(object).findLast(({ place }) => place.tab);
    if (!listed) {
        const settings = getAncestorOfType(object, Settings.classInfo);
        if (settings) editorsStore.openEditor(settings, object);
        return;
    }
    const { place } = listed;
    runInAction(() => {
        layoutModels.selectTab(layoutModels.root, place.tab!);
        if (place.part) navigationStore.subnavigationSelectedItems.set(VARIABLES.ID, place.part);
        if (listed.object === object) navigationStore.selectedObjects[place.selected].set(listed.object);
    });
}

/** The object that stands for this one in the property grid: a component, a line, or what a list holds. The screen of an LVGL page is shown with it. */
export function getNavigationObject(object: QelNode): QelObject | undefined {
    const component = getComponent(object);
    return (
        (component && getClassInfo(component).isInseparable?.(component) ? getFlow(component) : component) ??
        getAncestorOfType(object, ConnectionLine.classInfo) ??
        findListed(object).at(-1)?.object ??
        // Their list follows no message, but their properties do.
        getAncestors(object).findLast((node): node is QelObject => !Array.isArray(node) && getClassName(node) === 'LVGLStyle') ??
        getAncestorOfType(object, Settings.classInfo)
    );
}
