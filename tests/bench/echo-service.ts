/*
 * Describes a service with one method, whose schema admits a number.
 */
import * as v from 'valibot';
import { defineService, method } from '../../src/platform/common/messages/contract.ts';

export const echoService = defineService('echo', { echo: method<number>()(v.number()) });
