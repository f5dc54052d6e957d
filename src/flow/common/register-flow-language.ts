/*
 * Loading this module makes the flow language known to project documents: the classes of variables, structures and enumerations,
 * and the answers to what names in expressions mean.
 */
import { provideExpressionServices } from '../../project/common/expression-services.ts';
import { resolveNames } from './expression/resolve-names.ts';
import './variables/project-variables.ts';

provideExpressionServices({ resolveNames });
