import { createContext } from 'react';
import type { ProjectStore } from '../common/store/project-store.ts';

/** The project that a view shows. There is no default: whatever shows project content provides its store. */
export const ProjectContext = createContext<ProjectStore>(undefined as never);
