// Every panel and editor of projects adds itself when it loads. This comes with the first project that is opened.
import '../../pages/browser/register-views.ts';
import '../../widgets/browser/register-views.ts';
import '../../runtime/browser/remote/provide-instrument-access.ts';
import '../../runtime/common/remote/remote-runtime.ts';
import '../../runtime/common/simulator/wasm-runtime.ts';
import './canvas/register.ts';
import './debugger/register.tsx';
import './grid/register.ts';
import './lists/project-lists.tsx';
import './panels/properties-panel.tsx';
import './output/messages.tsx';
import './output/search-panel.tsx';
import './settings/settings-editor.tsx';
import './styles/styles-panel.tsx';
import './themes/themes-panel.tsx';
import './variables/stored-value-editor.tsx';
import './variables/variables-panel.tsx';
