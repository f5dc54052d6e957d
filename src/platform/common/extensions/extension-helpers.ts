/*
 * Gives extensions the application's own React and MobX instances.
 */
import * as mobx from 'mobx';
import * as react from 'react';

// A value already set stays untouched.
globalThis.brivonHelpers ??= { react, mobx };
