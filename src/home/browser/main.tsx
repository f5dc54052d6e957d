import { createRoot } from 'react-dom/client';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { mirror } from '../../platform/browser/messages/main-process.ts';
import '../../ui/browser/theme/tokens.css';

function App() {
    return <h1>Brivon {mirror(settingsMirror).locale}</h1>;
}

createRoot(document.getElementById('root')!).render(<App />);
