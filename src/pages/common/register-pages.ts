/* Loading this module makes pages, user actions, their components and styles known to project documents. */
import './pages/action.ts';
import './pages/page.ts';
import './styles/style.ts';
import './timeline/timeline-keyframe.ts';
import './widget-menu/widget-menu.ts';
import './widgets/widget.ts';
import './widgets/widget-execution.ts';
import './components/action-component.ts';
import './actions/not-found-component.ts';
import './flows/user-property-values.ts';
import '../../assets/common/register-assets.ts';
