/*
 * Builds the application for production into `dist`, stopping before the build starts if a
 * required setting is blank.
 */
import { loadEnv } from 'vite';
import { missingSettingMessage } from '../buildSettings';
import { buildSite } from '../buildSite';
import { ROOT } from '../packageProgram';

const missing = missingSettingMessage(loadEnv('production', ROOT));
if (missing) throw new Error(missing);
await buildSite('dist', {});
console.log('The application for the hosted project is in dist/.');
