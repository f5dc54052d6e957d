/*
 * Turns the names that pages and widgets hold for variables, actions, fonts and bitmaps into the
 * numbers written in their records. A lookup resolves the name to an asset, then takes that
 * asset's place in a list of the shared `assets`, appending it when it is new, so the order of
 * calls decides the numbers. With flow support, data items and actions can get a negative number
 * instead, which counts the items of the widget's flow. Assets of a master project stay out of the
 * lists.
 */
import type { Component } from '../../../pages/common/components/component.ts';
import type { EventHandler } from '../../../pages/common/widgets/event-handler.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotFoundMessage } from '../../../project/common/messages/property-messages.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findAction, findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { Assets } from './asset-collector.ts';

type Find<T> = (project: Project, name: string | undefined) => T | undefined;

/** The numbers by which the records of pages and widgets name other assets; 0 for none. What is named joins its list. */
export class AssetReferences {
    constructor(private readonly assets: Assets) {}

    /**
     * An empty name gives 0 silently, while a name that finds nothing is reported and gives 0. A
     * listed asset keeps its number: the third in the list gives 3, or -3 where the project has a
     * master project.
     */
    getIndex<T extends Asset>(list: (T | undefined)[], find: Find<T>, object: QelObject, propertyName: string): number {
        const name: unknown = getProperty(object, propertyName);
        if (!name) return 0;
        const asset = find(getProject(object), String(name));
        if (!asset) {
            this.assets.report(propertyNotFoundMessage(object, propertyName));
            return 0;
        }
        const position = list.indexOf(asset);
        if (position >= 0) return this.toIndex(position);
        // Only global variables with an id get a number here, counted on from the length that the
        // list has now: 5 listed variables and id 2 give 7.
        if (this.isOfMaster(asset)) return (list as unknown) === this.assets.lists.globalVariables && asset.id ? list.length + asset.id : 0;
        return this.toIndex(list.push(asset) - 1);
    }

    /** Of a font or bitmap, which may also stand in the project that is built. */
    getResourceIndex(list: Asset[], find: Find<Asset>, kind: string, object: QelObject, propertyName: string): number {
        const name: string | undefined = getProperty(object, propertyName);
        // The object's own project goes first, so its asset wins over one of the same name in the
        // built project. Unlike in getIndex, a name that finds nothing isn't reported.
        const asset = find(getProject(object), name) ?? find(this.assets.project, name);
        if (!asset) return 0;
        const position = list.indexOf(asset);
        if (position >= 0) return this.toIndex(position);
        if (!this.isOfMaster(asset)) return this.toIndex(list.push(asset) - 1);
        return this.getMasterId(asset, kind);
    }

    /** With flows the engine computes the data, except for variables that the device itself keeps. */
    getDataItemIndex(widget: Component, propertyName: string): number {
        const { assets } = this;
        const { hasFlowSupport, isFirmware } = assets.project.projectTypeTraits;
        if (!hasFlowSupport) return this.getIndex(assets.lists.globalVariables, findVariable, widget, propertyName);
        const text = getProperty(widget, propertyName);
        if (!text) return 0;
        // The first call for this widget and property adds an item to the flow, and later calls
        // return the same one. This comes before the native check, so a native variable takes up
        // an item number too.
        const index = assets.flowOf(widget).widgetDataItems.getIndex(widget, propertyName);
        const nativeIndex = isFirmware ? assets.lists.nativeGlobalVariables.findIndex(({ fullName }) => fullName === String(text).trim()) : -1;
        // The sign tells the lists apart: the first native variable gives 1, the first data item
        // of the flow -1.
        return nativeIndex >= 0 ? nativeIndex + 1 : -(index + 1);
    }

    getActionIndex(widget: Component, name: string): number {
        const { project, lists } = this.assets;
        if (!project.projectTypeTraits.hasFlowSupport) return this.getIndex(lists.actions, findAction, widget, name);
        const eventName = widget instanceof Widget && name === 'action' ? widget.defaultActionEventName : name;
        if (!(widget instanceof Widget && widget.isFlowEventHander(eventName))) {
            const actionName = widget instanceof Widget ? findActionHandler(widget, eventName)?.action : getProperty(widget, eventName);
            if (!actionName) return 0;
            const action = findAction(getProject(widget), actionName);
            // An action outside the list is named by its id, looked up in the master project if
            // there is one. Without an id it gives 0.
            if (!action || !lists.actions.includes(action)) return findAction(project.masterProject ?? project, actionName)?.id ?? 0;
            const position = this.assets.deviceActions.indexOf(action);
            // A listed action that isn't among the device's actions falls through to the flow's
            // numbers below, just like an event that a flow handles.
            if (position >= 0) return position + 1;
        }
        return -(this.assets.flowOf(widget).widgetActions.getIndex(widget, eventName) + 1);
    }

    /** Own assets are counted down where the ids of a master project are in use. */
    toIndex(position: number): number {
        return this.assets.project.masterProject ? -(position + 1) : position + 1;
    }

    isOfMaster(asset: Asset): boolean {
        const { masterProject } = this.assets.project;
        return masterProject !== undefined && getProject(asset as QelObject) === masterProject;
    }

    getMasterId(asset: Asset, kind: string): number {
        if (asset.id === undefined) this.assets.reportWarning(asset as QelObject, `master project ${kind} without ID can not be used`);
        return asset.id ?? 0;
    }
}

/**
 * The first matching handler wins. Handlers of another type are passed over, and a component that
 * isn't a widget has none.
 */
export function findActionHandler(component: Component, eventName: string): EventHandler | undefined {
    const handlers = component instanceof Widget ? component.eventHandlers : [];
    return handlers.find(handler => handler.eventName === eventName && handler.handlerType === 'action');
}
