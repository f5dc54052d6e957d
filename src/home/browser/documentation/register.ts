/*
 * Loads the documentation and lends it its layout through a function, so that a model replaced
 * later is found.
 */
import '../../../documentation/browser/register.ts';
import { provideDocumentationLayout } from '../../../documentation/browser/layout.ts';
import { homeLayoutModels } from '../home-tab/home-layout-models.ts';

provideDocumentationLayout(() => homeLayoutModels.documentationBrowser);
