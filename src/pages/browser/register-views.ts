/* Loading this module lets the page draw what all widgets and all actions share, and ask for what is new about them. */
import './dialogs/user-action-field.tsx';
import '../../assets/browser/fonts/font-engines.ts';
import './views/action-node.tsx';
import './views/widget-connectors.tsx';
