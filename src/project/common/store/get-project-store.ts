import { getObjectStore, type QelNode } from '../model/object-tree.ts';
import type { ProjectStore } from './project-store.ts';

/** The store of the object's project. What stands below it knows only the side that it needs: no other kind of store holds projects. */
export const getProjectStore = (object: QelNode): ProjectStore => getObjectStore(object) as ProjectStore;
