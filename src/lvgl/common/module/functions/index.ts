import './module-functions.ts';
import './object-functions.ts';
import './style-functions.ts';
import './text-functions.ts';
