/*
 * Makes the Home tab known under the id that HomeTab itself has.
 */
import { registerTabDefinition } from '../../../ui/browser/tabs/tab-registry.ts';
import { HomeTab } from './home-tab.tsx';

registerTabDefinition({ id: 'home', title: 'Home', icon: 'material:home', category: 'none', create: () => new HomeTab() });
