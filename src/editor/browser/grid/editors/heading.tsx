import { registerNamedPropertyEditor } from '../property-editors.ts';
import './heading.css';

/** Stands above the properties of a list's element that belong together. */
registerNamedPropertyEditor('heading', ({ label }) => <div className="property-grid-heading">{label}</div>);
