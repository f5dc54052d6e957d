// What dashboards put into a history.
import './plotly-item.tsx';
import './tabulator-item.tsx';
