/*
 * Holds the lists of a version 2 build and turns what objects name into numbers. The constructor
 * gathers the projects and what is in the build from the start; the get...Index methods append the
 * rest when it is first asked for. Entries are only added at the end, so a number once written
 * into a record stays valid. Variables, actions, pages, fonts, bitmaps and styles count from 1,
 * with 0 for none, while colors count from 0. A master project changes the rules: places become
 * negative, and styles go by their ids.
 */
import type { Variable } from '../../../../flow/common/variables/variable.ts';
import type { Action } from '../../../../pages/common/pages/action.ts';
import type { Page } from '../../../../pages/common/pages/page.ts';
import { Style } from '../../../../pages/common/styles/style.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { propertyNotFoundMessage } from '../../../../project/common/messages/property-messages.ts';
import { getProperty } from '../../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { findAction, findBitmap, findFont, findPage, findStyle, findVariable } from '../../../../project/common/project/assets.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import type { Asset } from '../../../../project/common/model/collections.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import { type BuildOption, takenBy, type Usable } from '../../assets/asset-lists.ts';
import type { ListedAssets } from '../../assets/listed-assets.ts';
import { OldAssets } from '../old-assets.ts';
import type { Format, Struct } from '../struct.ts';
import { StyleSlots } from './style-slots.ts';
import { buildWidget } from './widgets.ts';

const DEFAULT_STYLE = 'default';

/** Lists what a build holds. Numbers are given out when they are first asked for: the lists are complete when all records are made. */
export class Version2Assets extends OldAssets implements ListedAssets {
    /**
     * An index has 2 bytes here and an address 4. The capacity is 10485760 bytes, and
     * buildGuiAssetsData checks the finished block against it.
     */
    readonly format: Format = { version: 2, addressSize: 4, countSize: 4, indexSize: 2, alignment: 4, capacity: 10 * 1024 * 1024 };
    readonly projects: readonly Project[];
    readonly globalVariables: Variable[];
    readonly actions: Action[];
    readonly pages: Page[];
    readonly fonts: NonNullable<Project['fonts']>;
    readonly bitmaps: NonNullable<Project['bitmaps']>;
    readonly styles = new StyleSlots(this);
    /** Those that are no colours of the project, in the order of their places, each with the first style that has it. */
    readonly otherColors = new Map<string, { place: number; style: Style }>();
    /** What the device's own code has functions for. Things of a master project have theirs there. */
    private readonly functions: Pick<ListedAssets['lists'], 'globalVariables' | 'actions'>;

    constructor(project: Project, option: BuildOption, configuration: string | undefined) {
        super(project, option);
        // An import whose project isn't there is left out.
        const imported = project.settings.general.imports.flatMap(({ project }) => project ?? []);
        // The set drops a project that is imported twice. The project itself comes first, so its
        // things get the lowest places in the lists below.
        this.projects = [...new Set([project, ...imported])];
        const isUsed = takenBy(configuration);
        const isAlwaysBuilt = ({ alwaysBuild }: Usable) => alwaysBuild;
        this.globalVariables = this.projects.flatMap(({ variables }) => variables?.globalVariables ?? []).filter(isUsed);
        this.actions = this.projects.flatMap(({ actions }) => actions ?? []).filter(isUsed);
        this.pages = this.projects.flatMap(({ pages }) => pages).filter(isUsed);
        // Unlike variables, actions and pages, fonts and bitmaps start with only those that are
        // always built. The others join through getIndex when a record needs them.
        this.fonts = this.projects.flatMap(({ fonts }) => fonts ?? []).filter(isAlwaysBuilt);
        this.bitmaps = this.projects.flatMap(({ bitmaps }) => bitmaps ?? []).filter(isAlwaysBuilt);
        const { globalVariables, actions } = this;
        // With a master project these are copies, so what getIndex appends later stays out of
        // them. Without one they are the same arrays, and later additions show up in both.
        this.functions = this.hasMaster ? { globalVariables: [...globalVariables], actions: [...actions] } : { globalVariables, actions };
        if (this.hasMaster) return;
        const styles = this.projects.flatMap(({ allStyles }) => allStyles);
        const hasId = ({ id }: Style) => id !== undefined && id !== null;
        // Styles with an id go first, so that the others can't take their slots. If a style
        // without an id came before one with id 1, it would take slot 1, and the id would be
        // reported as taken.
        for (const style of [...styles.filter(hasId), ...styles.filter(style => !hasId(style) && style.alwaysBuild)]) this.styles.addStyle(style);
    }

    /** The device has a master project with styles, fonts and colours, and finds variables and actions by their names. */
    get hasMaster(): boolean {
        return this.project.masterProject !== undefined;
    }

    get lists(): ListedAssets['lists'] {
        const { projects, pages, fonts, bitmaps, styles } = this;
        // Pages, fonts and bitmaps are handed out as the live arrays, but the list of styles is
        // made anew at each call and doesn't grow afterwards.
        return { projects: [...projects], pages, fonts, bitmaps, styles: styles.filled.map(({ style }) => style), ...this.functions };
    }

    getGlobalVariableIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.globalVariables, findVariable, object, propertyName);
    }

    getActionIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.actions, findAction, object, propertyName);
    }

    getPageIndex(object: QelObject, propertyName: string): number {
        // A page that is added here still gets its record, because buildDocument goes through the
        // list while it grows.
        return this.getIndex(this.pages, findPage, object, propertyName);
    }

    getFontIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.fonts, findFont, object, propertyName);
    }

    getBitmapIndex(object: QelObject, propertyName: string): number {
        return this.getIndex(this.bitmaps, findBitmap, object, propertyName);
    }

    private getIndex<T extends Asset>(list: T[], find: (project: Project, name: string) => T | undefined, object: QelObject, propertyName: string): number {
        const name: unknown = getProperty(object, propertyName);
        if (!name) return 0;
        // The name is looked up from the project that the object belongs to, which can be an
        // imported one.
        const asset = find(getProject(object), String(name));
        if (!asset) {
            this.report(propertyNotFoundMessage(object, propertyName));
            return 0;
        }
        // For an asset that isn't listed, indexOf gives -1, the sum is 0, and push runs and
        // returns the new length, which is the place counted from 1. In a list of three the new
        // asset gets 4.
        const place = list.indexOf(asset) + 1 || list.push(asset);
        // The sign tells places in this build's lists from others: with a master project, place 4
        // becomes -4.
        return this.hasMaster ? -place : place;
    }

    getStyleIndex(object: QelObject, propertyName: string): number {
        const style: Style | string | undefined = getProperty(object, propertyName);
        // A Style object lacks its style when it names one in useStyle but has no parent; a plain
        // name does when findStyle doesn't know it. An empty property isn't missing, for it means
        // the default style.
        const isMissing = style instanceof Style ? style.useStyle && !style.parentStyle : style && !findStyle(getProject(object), style);
        // The report doesn't end the search: a number is still worked out below. For a Style
        // object the path leads to the name inside it, such as "style.useStyle".
        if (isMissing) this.report(propertyNotFoundMessage(object, style instanceof Style ? `${propertyName}.useStyle` : propertyName));
        if (this.hasMaster) return this.getIdInMaster(object, propertyName, style);
        return style instanceof Style ? this.getOwnStyleIndex(style) : this.getNamedStyleIndex(getProject(object), style || DEFAULT_STYLE);
    }

    /** Widgets that look the same share a style. */
    private getOwnStyleIndex(style: Style): number {
        const { parentStyle } = style;
        // A widget that changes nothing takes the number of its named parent. This comes before
        // the search by look, which could give another style that merely looks the same.
        if (parentStyle?.name && style.compareTo(parentStyle)) return this.styles.findOrAdd(parentStyle);
        // The first widget with a look of its own adds a style, say in slot 5, and the next one
        // with that look gets 5 as well.
        return this.styles.findLike(style) ?? this.styles.addStyle(style);
    }

    /** Imported projects can have a style of the same name: the one that the object means counts. */
    private getNamedStyleIndex(project: Project, name: string): number {
        // The project of the object is asked first, then the main one, so an imported project
        // without a default style can use that of the main project. If neither has the style, the
        // number is 0.
        const style = findStyle(project, name) ?? findStyle(this.project, name);
        return style ? this.styles.findOrAdd(style) : 0;
    }

    private getIdInMaster(object: QelObject, propertyName: string, value: Style | string | undefined): number {
        const style = value instanceof Style ? value.parentStyle : findStyle(getProject(object), value || DEFAULT_STYLE);
        // Without a parent there is nothing to compare with, so the values count as the widget's
        // own. They are reported, but the id of the parent, if there is one, is still used.
        const hasOwnLook = value instanceof Style && !(style && value.compareTo(style));
        if (hasOwnLook) this.reportPropertyError(object, propertyName, 'The device has only the styles of the master project: what this widget sets itself is lost');
        // The default style may lack an id: it isn't reported, and its number is then 0.
        if (style && !style.id && style.name !== DEFAULT_STYLE) this.reportPropertyError(object, propertyName, `The device has only the styles of the master project that have an ID: "${style.name}" has none`);
        return style?.id ?? 0;
    }

    /** Themes change the colours of the project; the others follow them. */
    getColorIndex(style: Style, propertyName: string): number {
        const text = String(style.getStyleProperty(propertyName, false) ?? '');
        const { colors = [] } = this.project;
        // Only the colors of the main project are searched. A color name that only an imported
        // project knows becomes one of the other colors, kept with its style, which buildColors
        // needs to resolve it.
        const place = colors.findIndex(({ name }) => name === text);
        if (place >= 0) return place;
        // Upper case makes "#ff0000" and "#FF0000" one entry; texts that don't begin with "#" stay
        // as they are.
        const color = text.startsWith('#') ? text.toUpperCase() : text;
        if (!this.otherColors.has(color)) this.otherColors.set(color, { place: this.otherColors.size, style });
        // The others are numbered after the project's own: with 5 colors in the project, the third
        // other one has place 2 and number 7.
        return colors.length + this.otherColors.get(color)!.place;
    }

    buildWidget(widget: Widget): Struct {
        return buildWidget(this, widget);
    }
}
